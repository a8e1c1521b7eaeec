/*
 * Helpers for windows: short pulses in size, the screen's shape, conversion of units and points,
 * and scrolling to a cell. DoScale alone keeps something between calls, a list of running pulses,
 * in which a second press finds the size from before the first.
 */
#include "util/CommonUtils.h"

#include <algorithm>

#include "engine/draw/Camera.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UIRect.h"
#include "ui/UIRoot.h"
#include "ui/currency/CurrencyUtils.h"
#include "util/Device.h"
#include "util/spare/Tags.h"

namespace {

constexpr Vec3 full{1, 1, 1};

// An object that pulses since it was pressed, and how large it was before.
struct Pulse {
    Ref<SceneObject> object;
    std::string key;
    Vec3 scale;
    Tween tween;
};
std::vector<Pulse>& Pulses() {
    static std::vector<Pulse> pulses;
    return pulses;
}

constexpr float padRatio = 0.62f;

// Width over height: 768 by 1024 gives 0.75, 1024 by 768 gives 1.33.
float Ratio() { return Screen::Size().x / Screen::Size().y; }

}  // namespace

// Starts from scale 1 whatever it was before, swells to 1.1 and settles at 1 after 0.25 seconds.
// It closes nothing itself; that is up to the callback.
void CommonUtils::TweenClose(SceneObject& object, std::function<void()> callback) {
    object.SetScale(1);
    TweenSequence()
        .Append(Tween::Scale(object, full * 1.1f, 0.15f))
        .Append(Tween::Scale(object, full, 0.1f))
        .OnComplete(std::move(callback));
}

// ---- How windows and buttons pop ----

void CommonUtils::TweenBuyBoost(SceneObject& object) {
    // Starts from the present scale, but ends at 1 in any case.
    TweenSequence().Append(Tween::Scale(object, full * 1.2f, 0.1f)).Append(Tween::Scale(object, full, 0.05f));
}

std::vector<SceneObject*> CommonUtils::FindDoScaleChildren(SceneObject& object) {
    // An inactive object ends the search for all that lies below it, tagged or not.
    if (!object.IsActiveSelf()) return {};
    std::vector<SceneObject*> found;
    if (Tags::Has(object, Tags::DoScale)) found.push_back(&object);
    for (std::size_t i = 0; i < object.ChildCount(); ++i) {
        const auto below = FindDoScaleChildren(object.Child(i));
        found.insert(found.end(), below.begin(), below.end());
    }
    return found;
}

void CommonUtils::DoScale(SceneObject& object, const std::string& doScaleKey, bool checkTag) {
    const auto targets = checkTag ? FindDoScaleChildren(object) : std::vector{&object};
    // Pulses whose object has gone are swept out here, so the list doesn't gather them.
    std::erase_if(Pulses(), [](const Pulse& pulse) { return !pulse.object; });
    for (const Ref<SceneObject> target : targets) {
        // Object and key must both match, so pulses under different keys don't stop each other. It
        // captures copies, because OnComplete uses it after this call has returned.
        const auto isIts = [=](const Pulse& pulse) {
            return pulse.object == target && pulse.key == doScaleKey;
        };
        // A second press begins anew from the size before the first one.
        if (const auto running = std::ranges::find_if(Pulses(), isIts); running != Pulses().end()) {
            running->tween.Kill();
            // Pressed again at 1.05 on the way from 1 to 1.1, the object would otherwise take 1.05
            // for its own size and grow with every quick tap.
            target->SetScale(running->scale);
            Pulses().erase(running);
        }
        const Vec3 scale = target->Scale();
        TweenSequence pulse;
        pulse.Append(Tween::Scale(*target, scale * 1.1f, 0.08f)).Append(Tween::Scale(*target, scale, 0.08f));
        pulse.OnComplete([=] { std::erase_if(Pulses(), isIts); });
        Pulses().push_back({target, doScaleKey, scale, pulse});
    }
}

void CommonUtils::AotuFlyDiamonds(const SceneObject& start) {
    if (CurrencyUtils::InsUi()) CurrencyUtils::flyRewardItem(ResourceId::Diamond, start);
}

// ---- The window's shape, points, scrolling ----

bool CommonUtils::IsPad() { return Ratio() > padRatio; }
// True up to 1.5: 1024 by 768 gives 1.33 and passes, 1334 by 750 gives 1.78 and doesn't.
bool CommonUtils::IsWideScreenDevice() { return Ratio() <= 1.5f; }
// At 160 dots per inch a unit is one pixel; at 320 it is two, so 100 pixels make 50 units.
float CommonUtils::Px2Dp(float pixels) { return pixels / (Device::Dpi() / 160); }
float CommonUtils::Dp2Px(float units) { return Device::Dpi() / 160 * units; }

Vec2 CommonUtils::WorldToCanvasPos(const SceneObject& rectangle, Vec3 world) {
    return ScreenToCanvasPos(rectangle, UIRoot::Instance().mUICamera->ToScreen(world));
}

void CommonUtils::ScrollVertically2Cell(ScrollView& view, const SceneObject& cell, int scrollFrames) {
    Layout::Refresh(*view.content);  // New cells have no places yet.
    // The cell's upper edge goes through world space into the content's, so the cell needn't be a
    // direct child of the content.
    const Vec3 top = cell.ToWorld().Apply({0, cell.Rectangle()->Area().Top()});
    const float above = view.content->Rectangle()->Area().Top() - view.content->ToWorld().ApplyInverse(top).y;
    const float hidden = view.Content().height - view.View().height;
    // 1 is the top, 0 the bottom. With content 1000 high in a view of 400, 600 are hidden: a cell
    // 150 below the top gives 0.75, one 900 below is clamped to 0. Content that fits stays at 1,
    // which also avoids dividing by zero.
    const float place = hidden > 0 ? 1 - std::clamp(above / hidden, 0.0f, 1.0f) : 1;
    const auto scroll = [&view](float y) { view.SetNormalized({view.Normalized().x, y}); };
    view.Stop();
    if (scrollFrames == 0) return scroll(place);
    // Frames count as sixtieths of a second, whatever the real frame rate: 30 take half a second.
    Tween::Number(view.Normalized().y, place, float(scrollFrames) / 60, scroll, &view);
}
