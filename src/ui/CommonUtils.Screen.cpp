#include <algorithm>

#include "engine/draw/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UIRect.h"
#include "ui/UIRoot.h"
#include "util/CommonUtils.h"
#include "util/Device.h"

namespace {

// What counts as 16:10, with a little air for odd windows.
constexpr float squarish = 1.605f;
constexpr float padRatio = 0.62f;

float Ratio() { return Screen::Size().x / Screen::Size().y; }

}  // namespace

bool CommonUtils::IsLE_16_10() { return std::max(Ratio(), 1 / Ratio()) <= squarish; }
bool CommonUtils::IsPad() { return Ratio() > padRatio; }
bool CommonUtils::IsWideScreenDevice() { return Ratio() <= 1.5f; }
float CommonUtils::Px2Dp(float pixels) { return pixels / (Device::Dpi() / 160); }
float CommonUtils::Dp2Px(float units) { return Device::Dpi() / 160 * units; }

Vec2 CommonUtils::ScreenToCanvasPos(const SceneObject& rectangle, Vec2 screen) {
    return ScreenToLocal(rectangle, screen);
}

Vec2 CommonUtils::WorldToCanvasPos(const SceneObject& rectangle, Vec3 world) {
    return ScreenToCanvasPos(rectangle, UIRoot::Instance().mUICamera->ToScreen(world));
}

float CommonUtils::CalculateHorizontalNormalizedPosition(ScrollView& view, const SceneObject& target,
                                                         float alignment) {
    const Rect area = target.Rectangle()->Area();
    const Vec2 point{area.Center().x + (alignment - 0.5f) * area.width, area.Center().y};
    const float x = view.content->ToWorld().ApplyInverse(target.ToWorld().Apply(point)).x;
    const float width = view.View().width;
    const float hidden = view.Content().width - width;
    return hidden > 0 ? std::clamp((x - width / 2) / hidden, 0.0f, 1.0f) : 0;
}

void CommonUtils::HorizontallyAlign(ScrollView& view, const SceneObject& target, float alignment) {
    view.SetNormalized({CalculateHorizontalNormalizedPosition(view, target, alignment), view.Normalized().y});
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
