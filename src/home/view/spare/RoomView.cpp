/*
 * Works out the room's part of the window from the screen's size and RoomViewHeight.
 */
#include "home/view/spare/RoomView.h"

#include <cmath>

Vec2 RoomView::GetViewportRectSize() const {
    const Vec2 screen = Screen::Size();
    // Fractions are cut off: half of 1001 pixels gives 500.
    return {screen.x, std::trunc(screen.y * RoomViewHeight)};
}

Rect RoomView::GetNormalizedViewportRect() const {
    const Vec2 screen = Screen::Size(), size = GetViewportRectSize();
    const Vec2 share{size.x / screen.x, size.y / screen.y};
    return {1 - share.x, 1 - share.y, share.x, share.y};
}

Vec2 RoomView::GetNormalizedPosition(float screenX, float screenY) const {
    const Vec2 size = GetViewportRectSize();
    // In a window 1000 high with a share of 0.75, a screenY of 625 gives (625 - 250) / 750 = 0.5.
    return {screenX / size.x, (screenY - (Screen::Size().y - size.y)) / size.y};
}
