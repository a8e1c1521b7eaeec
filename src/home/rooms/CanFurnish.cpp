/*
 * Answers from the room's data whether a place could be furnished, without changing anything; a
 * locked room, an unknown place and a place without a constraint list all give false.
 */
#include "home/rooms/CanFurnish.h"

#include <algorithm>
#include <cstdlib>

#include "home/formats/RoomRows.h"
#include "home/rooms/RoomManager.h"

bool CanFurnish(int roomId, int nodeId) {
    auto& rooms = RoomManager::Instance();
    const Room* room = rooms.IsRoomUnlocked(roomId) ? rooms.GetRoom(roomId) : nullptr;
    if (!room) return false;
    // The look that the room has for him may lack the place.
    const auto& places = room->Data().GetAllNode();
    const auto place = std::ranges::find(places, nodeId, &TableRoom_Node::id);
    return place != places.end() && (*place)->node_Constraint &&
           std::ranges::all_of(*(*place)->node_Constraint, [room](int needed) {
               // Zero and negative entries count as met here: {-1, 400112} asks only for 400112.
               return needed <= 0 || room->Data().IsNodeOwned(needed);
           });
}

bool CanFurnish(int roomId, const std::string& itemId) {
    // atoi stops at the underscore, so "400113_red" gives 400113.
    return CanFurnish(roomId, std::atoi(itemId.c_str()));
}
