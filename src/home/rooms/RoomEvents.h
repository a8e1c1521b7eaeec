#pragma once

#include "core/events/BaseEvent.h"

// The player has gone into a sub-room of his room, or back.
class RoomLayerChangeEvent : public BaseEvent {
public:
    RoomLayerChangeEvent() : BaseEvent("HOME_LAYER_CHANGE") {}

    int room_id = 0, res_id = 0;
    int layer_from = 0, layer_to = 0;
};

// The player has bought a place. The blank belongs to the key.
class BuyDecoItemEvent : public BaseEvent {
public:
    BuyDecoItemEvent() : BaseEvent("BUY_DECO_ITEM ") {}
};

// All files of a room are here.
class RoomResDownloadFinishEvent : public BaseEvent {
public:
    explicit RoomResDownloadFinishEvent(int roomId)
        : BaseEvent("ROOM_RES_DOWNLOAD_FINISHED"), room_id(roomId) {}

    int room_id;
};
