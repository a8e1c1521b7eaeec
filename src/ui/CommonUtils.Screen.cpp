/*
 * Turns positions on the screen or in the scene into positions for the interface, above all the
 * scroll position that brings a target into view.
 */
#include <algorithm>

#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UIRect.h"
#include "util/CommonUtils.h"

Vec2 CommonUtils::ScreenToCanvasPos(const SceneObject& rectangle, Vec2 screen) {
    return ScreenToLocal(rectangle, screen);
}

float CommonUtils::CalculateHorizontalNormalizedPosition(ScrollView& view, const SceneObject& target,
                                                         float alignment) {
    const Rect area = target.Rectangle()->Area();
    // Alignment picks the point of the target to centre: 0 its left edge, 0.5 its middle, 1 its
    // right edge.
    const Vec2 point{area.Center().x + (alignment - 0.5f) * area.width, area.Center().y};
    const float x = view.content->ToWorld().ApplyInverse(target.ToWorld().Apply(point)).x;
    const float width = view.View().width;
    // With content 1000 wide and a view of 400, 600 is hidden; x = 500 gives (500 - 200) / 600 =
    // 0.5, and x = 100 is clamped to 0. Content that fits gives 0.
    const float hidden = view.Content().width - width;
    return hidden > 0 ? std::clamp((x - width / 2) / hidden, 0.0f, 1.0f) : 0;
}

void CommonUtils::HorizontallyAlign(ScrollView& view, const SceneObject& target, float alignment) {
    view.SetNormalized({CalculateHorizontalNormalizedPosition(view, target, alignment), view.Normalized().y});
}
