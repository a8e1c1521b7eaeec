#pragma once

#include "engine/draw/Camera.h"
#include "engine/objects/Geometry.h"
#include "framework/Singleton.h"

// Which part of the window shows the room: all of it, as long as nothing else stands beside the room.
class RoomView : public Singleton<RoomView> {
public:
    float RoomViewHeight = 1;  // Its share of the window, from the upper edge.

    // In whole pixels.
    Vec2 GetViewportRectSize() const;
    Vec2 GetViewportPosition() const { return {}; }
    // In shares of the window. Plans of a room always take all of it.
    Rect GetNormalizedViewportRect() const;
    Rect GetBluePrintNormalizedViewportRect() const { return {0, 0, 1, 1}; }
    // Where a pixel of the window lies in the room's part, from 0 to 1.
    Vec2 GetNormalizedPosition(float screenX, float screenY) const;
    // What the panel with the furniture takes away from below: it lies over the room.
    int CalculateDecorationBottomScreenHeight() const { return 0; }

private:
    friend class Singleton<RoomView>;
    RoomView() = default;
};
