/*
 * Finds a piece's place on screen, and updates a received piece before moving it.
 */
#include "home/rooms/RoomItem.h"

#include "home/rooms/Room.h"

Vec2 RoomItem::ScreenPos() const { return node_.GetRoom().ToScreen(Offset()); }

void RoomItem::PendingReceived() {
    UpdateSpriteAndOffset();
    OnChangeDifferentItem({});
}
