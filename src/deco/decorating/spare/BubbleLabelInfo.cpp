/*
 * Works out where a label goes for a place measured from the middle of the screen, and where a
 * flag goes beside a panel.
 */
#include "deco/decorating/spare/BubbleLabelInfo.h"

#include <cmath>

BubbleLabelInfo::BubbleLabelInfo(Vec2 place, Vec2 screen) {
    // A place on either axis, with x or y at 0, counts as right bottom.
    const bool isLeft = place.x < 0 && place.y != 0, isTop = place.x != 0 && place.y > 0;
    const Vec2 outwards{isLeft ? -1.0f : 1.0f, isTop ? 1.0f : -1.0f};
    BubbleArea = isTop ? (isLeft ? LeftTop : RightTop) : (isLeft ? LeftBottom : RightBottom);
    CornerPos = {outwards.x * screen.x / 2, outwards.y * screen.y / 2};

    const Vec2 way = place - CornerPos;
    const float distance = way.Length();
    const float steepness = std::acos(-outwards.y * way.y / distance) * 57.29578f;
    const float turn[] = {steepness, 360 - steepness, 180 - steepness, 180 + steepness};
    Angle = turn[BubbleArea - 1];
    const Vec2 free{screen.x / 2 - std::abs(place.x), screen.y / 2 - std::abs(place.y)};
    LabelPos = {-outwards.x * free.x * L / distance, -outwards.y * free.y * L / distance};
    DragOrgPos = {-outwards.x * L, -outwards.y * L};
    Angle45 = outwards.x * (isTop ? 45.0f : 135.0f);
}

Vec2 GetSelectUIFlagPos(Vec2 panel) {
    // A panel at (0.1, 0.8) gives (215, -220); one at (0.3, 0.2) gives (0, 250).
    const float side = panel.x < 0.2f ? 215 : panel.x > 0.5f ? -215 : 0;
    const float up = side == 0 ? 250 : 220;
    return {side, panel.y > 0.5f ? -up : up};
}
