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

// How large an object was before a press made it pulse, and the pulse; known by where the object stands.
struct Pulse {
    Vec3 scale;
    Tween tween;
};
std::map<std::string, Pulse>& Pulses() {
    static std::map<std::string, Pulse> pulses;
    return pulses;
}

std::string PulseKey(const SceneObject& object, const std::string& key) {
    const SceneObject* parent = object.Parent();
    const SceneObject* grandparent = parent ? parent->Parent() : nullptr;
    return key + "#" + (grandparent ? grandparent->name : "") + "#" + (parent ? parent->name : "") + "#" +
           object.name;
}

constexpr float padRatio = 0.62f;

float Ratio() { return Screen::Size().x / Screen::Size().y; }

}  // namespace

// ---- How windows and buttons pop ----

void CommonUtils::TweenBuyBoost(SceneObject& object) {
    TweenSequence().Append(Tween::Scale(object, full * 1.2f, 0.1f)).Append(Tween::Scale(object, full, 0.05f));
}

std::vector<SceneObject*> CommonUtils::FindDoScaleChildren(SceneObject& object) {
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
    for (SceneObject* target : targets) {
        const std::string key = PulseKey(*target, doScaleKey);
        // A second press begins anew from the size before the first one.
        if (const auto running = Pulses().find(key); running != Pulses().end()) {
            running->second.tween.Kill();
            target->SetScale(running->second.scale);
        }
        const Vec3 scale = target->Scale();
        TweenSequence pulse;
        pulse.Append(Tween::Scale(*target, scale * 1.1f, 0.08f)).Append(Tween::Scale(*target, scale, 0.08f));
        pulse.OnComplete([key] { Pulses().erase(key); });
        Pulses()[key] = {scale, pulse};
    }
}

void CommonUtils::AotuFlyDiamonds(const SceneObject& start) {
    if (CurrencyUtils::InsUi()) CurrencyUtils::flyRewardItem(ResourceId::Diamond, start);
}

// ---- The window's shape, points, scrolling ----

bool CommonUtils::IsPad() { return Ratio() > padRatio; }
bool CommonUtils::IsWideScreenDevice() { return Ratio() <= 1.5f; }
float CommonUtils::Px2Dp(float pixels) { return pixels / (Device::Dpi() / 160); }
float CommonUtils::Dp2Px(float units) { return Device::Dpi() / 160 * units; }

Vec2 CommonUtils::WorldToCanvasPos(const SceneObject& rectangle, Vec3 world) {
    return ScreenToCanvasPos(rectangle, UIRoot::Instance().mUICamera->ToScreen(world));
}

void CommonUtils::ScrollVertically2Cell(ScrollView& view, const SceneObject& cell, int scrollFrames) {
    Layout::Refresh(*view.content);  // New cells have no places yet.
    const Vec3 top = cell.ToWorld().Apply({0, cell.Rectangle()->Area().Top()});
    const float above = view.content->Rectangle()->Area().Top() - view.content->ToWorld().ApplyInverse(top).y;
    const float hidden = view.Content().height - view.View().height;
    const float place = hidden > 0 ? 1 - std::clamp(above / hidden, 0.0f, 1.0f) : 1;
    const auto scroll = [&view](float y) { view.SetNormalized({view.Normalized().x, y}); };
    view.Stop();
    if (scrollFrames == 0) return scroll(place);
    Tween::Number(view.Normalized().y, place, float(scrollFrames) / 60, scroll, &view);
}
