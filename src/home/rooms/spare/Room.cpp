/*
 * Finds a node's first piece, or an empty id with an error line, and buys the main nodes that
 * aren't owned yet.
 */
#include "home/rooms/Room.h"

#include "home/formats/RoomRows.h"
#include "util/DebugUtil.h"

std::string Room::GetNodeFirstItem(std::int64_t nodeId) const {
    const auto items = data_.ItemIds(nodeId);
    if (!items.empty()) return items.front();
    DebugUtil::LogError("Can't find node {0} item", nodeId);
    return {};
}

void Room::DebugFinish() {
    for (const TableRoom_Node* node : data_.GetAllNode())
        if (node->IsMainNode() && !data_.IsNodeOwned(node->id)) BuyNode(node->id, {});
}
