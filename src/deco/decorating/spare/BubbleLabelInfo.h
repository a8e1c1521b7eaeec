#pragma once

#include "engine/objects/Geometry.h"

// Where something belongs that goes with a bubble, so that it lies towards the middle of the screen: a label
// on the line from the nearest corner, and the place from which furniture could be dragged to it.
struct BubbleLabelInfo {
    enum BubbleAreaType { LeftTop = 1, RightTop = 2, LeftBottom = 3, RightBottom = 4 };

    // For a bubble at this point, from the middle of a screen of this size.
    BubbleLabelInfo(Vec2 place, Vec2 screen);

    BubbleAreaType BubbleArea = RightBottom;
    Vec2 CornerPos;
    float Angle = 0;  // Of that line, in degrees.
    Vec2 LabelPos;
    float L = 220;  // How far both are away.
    Vec2 DragOrgPos;
    float Angle45 = 0;  // Of an arrow from there to the bubble.
};

// Where a pointing finger lies beside the purchase panel: it points inwards. The panel's place counts from 0
// to 1, from the lower left.
Vec2 GetSelectUIFlagPos(Vec2 panel);
