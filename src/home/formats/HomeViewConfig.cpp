/*
 * Joins the four parts of a room's looks into one list. Base alone decides which nodes and pieces
 * exist and in which order; the other parts are then matched to them by id.
 */
#include "home/formats/HomeViewConfig.h"

#include <algorithm>

namespace {

// Gives a pointer into the list itself, or null. It holds only as long as the list isn't changed;
// of equal ids the first counts.
template <class List, class Id>
auto* ById(List& list, const Id& id) {
    const auto found = std::ranges::find_if(list, [&](const auto& entry) { return entry.id == id; });
    return found == list.end() ? nullptr : &*found;
}

// Hands what one part says to the pieces that it says it of.
template <class Part, class Item>
void Join(const Part& part, std::vector<RoomNodeCfg>& nodes, Item RoomItemCfg::*member) {
    for (const auto& from : part.nodes) {
        RoomNodeCfg* node = ById(nodes, from.id);
        if (!node) continue;
        // Goes through the known pieces, so a piece that the part leaves out keeps its defaults.
        for (RoomItemCfg& item : node->ItemCfgs)
            if (const Item* said = ById(from.items, item.id)) item.*member = *said;
    }
}

}  // namespace

HomeViewConfig::HomeViewConfig(const BaseCfg& base, const OffsetCfg& offset, const OldFurCfg& oldFur,
                               const AnimCfg& anim) {
    // This has to come before the joins, which fill in pieces but never add any.
    for (const BaseNodeCfg& node : base.nodes) {
        RoomNodeCfg& joined = roomNodes.emplace_back();
        joined.id = node.id;
        joined.renderQueue = node.renderQueue;
        for (const BaseItemCfg& item : node.items) joined.ItemCfgs.emplace_back().id = item.id;
    }
    Join(offset, roomNodes, &RoomItemCfg::offsetItemCfg);
    Join(oldFur, roomNodes, &RoomItemCfg::oldFurItemCfg);
    Join(anim, roomNodes, &RoomItemCfg::animItemCfg);
}

const RoomNodeCfg* HomeViewConfig::Find(std::int64_t id) const { return ById(roomNodes, id); }
