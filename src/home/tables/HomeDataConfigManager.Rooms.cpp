/*
 * Answers questions about chapters, rooms, nodes, prices and letters from the new home's tables
 * and, for some players, the old home's. Lookups through Sets() take the old tables first while
 * they are in use, and the first match mostly decides; others name the tables they need, such as
 * prices, which come from the new ones alone. The rows returned are pointers into these tables,
 * not copies. How a room looks comes from separate files, which GetRawRoomData reads on demand and
 * keeps in views_.
 */
#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <set>

#include "ads/AdSubSystem.h"
#include "engine/data/Json.h"
#include "engine/data/Resources.h"
#include "home/tables/HomeDataConfigManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "util/DebugUtil.h"
#include "util/PathManager.h"
#include "util/formats/FindRow.h"

namespace {

constexpr int coinResource = 201;

// The look of highest priority among the rows of a room; the first of equals.
const RoomDataJson* Highest(const HomeTable& tables, int roomId) {
    const auto rows = FindRows(tables.room, &RoomDataJson::roomID, roomId);
    const auto highest = std::ranges::max_element(rows, {}, &RoomDataJson::priority);
    // A room without rows gives end(), which must not be read.
    return highest == rows.end() ? nullptr : *highest;
}

// A room can have several rows, one for each look, so the room's id alone doesn't identify a row.
const RoomDataJson* LookOf(const HomeTable& tables, int roomId, int resId) {
    for (const RoomDataJson* row : FindRows(tables.room, &RoomDataJson::roomID, roomId))
        if (row->prefabPath_ID == resId) return row;
    return nullptr;
}

// Where one of the four files may lie that say how a room looks.
std::array<std::string, 2> PathsOf(int resId, const char* name) {
    const std::string path = PathManager::RoomConfig(resId) + "/" + name;
    // The order matters: the "_tile2" file wins where both exist.
    return {path + "_tile2", path};
}

// Reads it. False when it isn't there; a broken one is a JsonError.
template <class Part>
bool ReadPart(int resId, const char* name, Part& part) {
    for (const std::string& file : PathsOf(resId, name)) {
        const auto text = Resources::Read(file, ResourceKind::Table);
        if (!text) continue;
        // Reached only with a file in hand, so a missing one leaves `part` at its defaults. A
        // broken first file throws and the second isn't tried.
        part = Json::Read<Part>(*text);
        return true;
    }
    return false;
}

}  // namespace

std::vector<const HomeTable*> HomeDataConfigManager::Sets() const {
    // The old tables come first, so on the same id their row hides the new one.
    if (AdSubSystem::UseOldHomeData()) return {&oldTables_, &tables_};
    return {&tables_};
}

// ---- Chapters and rooms ----

const WorldDataJson* HomeDataConfigManager::GetFirstWorld() const {
    if (!tables_.world.empty()) return &tables_.world.front();
    DebugUtil::LogError("No World has been Loaded");
    return nullptr;
}

int HomeDataConfigManager::GetWorldIdByRoomId(int roomId) const {
    for (const HomeTable* tables : Sets())
        for (const WorldDataJson& world : tables->world)
            if (std::ranges::count(world.roomID, roomId)) return world.worldID;
    return -1;
}

int HomeDataConfigManager::GetNextRoomID(int roomId) const {
    // unlock_Type holds the id of the room that comes before: a row for room 5 with unlock_Type 4
    // makes 5 the answer for 4. Only a room's first row counts, so its further looks can't name
    // another predecessor.
    for (const RoomDataJson& room : tables_.room)
        if (room.unlock_Type == roomId && FindRow(tables_.room, &RoomDataJson::roomID, room.roomID) == &room)
            return room.roomID;
    return -1;
}

const RoomDataJson* HomeDataConfigManager::GetRoomData(int roomId, int resId) const {
    for (const HomeTable* tables : Sets())
        if (const RoomDataJson* found = LookOf(*tables, roomId, resId)) return found;
    // Writes one error line either way: FindRow reports a room that the new tables don't know, and
    // the line below a known room without this look.
    if (FindRow(tables_.room, &RoomDataJson::roomID, roomId, "Can't find data for room {0}"))
        DebugUtil::LogError("Can't find room id {0} with res {1}", roomId, resId);
    return nullptr;
}

bool HomeDataConfigManager::HasLook(int roomId, int resId) const {
    // Asks both tables whichever home the player has, unlike the lookups through Sets().
    return LookOf(oldTables_, roomId, resId) || LookOf(tables_, roomId, resId);
}

const RoomDataJson* HomeDataConfigManager::GetHighestPriorityRoom(int roomId) const {
    const RoomDataJson* highest = nullptr;
    for (const HomeTable* tables : Sets()) {
        const RoomDataJson* row = Highest(*tables, roomId);
        // Only a higher priority replaces the one found, so at 3 against 3 the old tables' row
        // stays.
        if (row && (!highest || row->priority > highest->priority)) highest = row;
    }
    if (!highest) DebugUtil::LogError("Can't find highest room for {0}", roomId);
    return highest;
}

std::vector<const RoomDataJson*> HomeDataConfigManager::GetAllRoomData() const {
    // A set, because a room with several looks has several rows; it also puts the ids in ascending
    // order. One row with an unlock_Type other than -2 is enough to list the room.
    std::set<int> listed;
    for (const RoomDataJson& row : tables_.room)
        if (row.unlock_Type != -2) listed.insert(row.roomID);

    const auto saved = StorageManager::Instance().GetStorage<StorageMain>();
    std::vector<const RoomDataJson*> rooms;
    for (const int id : listed) {
        const auto room = saved ? saved->HomeData.Rooms.Get(id) : nullptr;
        const RoomDataJson* look = nullptr;
        // An unlocked room keeps the look that was saved for it. Any other room, or one whose
        // saved look is in no table, gets the look of highest priority. That one is found for
        // sure, since the id comes from tables_, which Sets() always includes; so no entry is
        // null.
        for (const HomeTable* tables : Sets())
            if (room && room->Unlocked && !look) look = LookOf(*tables, id, room->RoomResID);
        rooms.push_back(look ? look : GetHighestPriorityRoom(id));
    }
    return rooms;
}

bool HomeDataConfigManager::IsToBeContinuedRoom(int roomId) const {
    const RoomDataJson* first = FindRow(tables_.room, &RoomDataJson::roomID, roomId);
    // A room without a row counts as still to come, just like one marked -1.
    return !first || first->unlock_Type == -1;
}

// ---- Nodes ----

std::vector<const TableRoom_Node*> HomeDataConfigManager::GetRoomNodesByRes(int resId) const {
    // The first tables with any node for the resource give the whole list; nodes of old and new
    // are never mixed.
    for (const HomeTable* tables : Sets())
        if (auto nodes = FindRows(tables->room_node, &TableRoom_Node::roomResID, resId); !nodes.empty())
            return nodes;
    DebugUtil::LogError("Can't find nodes for room {0}", resId);
    return {};
}

const TableRoom_Node* HomeDataConfigManager::GetRoomNode(int nodeId) const {
    return FindRow(Sets(), &HomeTable::room_node, &TableRoom_Node::id, nodeId, "Can't find node {0}");
}

std::vector<int> HomeDataConfigManager::GetFirstNodes(int resId) const {
    const auto nodesIn = [resId](const HomeTable& tables) {
        return FindRows(tables.room_node, &TableRoom_Node::roomResID, resId);
    };
    const bool hasOldHome = AdSubSystem::UseOldHomeData();
    if (hasOldHome)
        if (auto first = FirstOf(resId, nodesIn(oldTables_)); !first.empty()) return first;
    auto nodes = nodesIn(tables_);
    // A player who has the new home by now may still own a room that only the old one knows.
    if (nodes.empty() && !hasOldHome) nodes = nodesIn(oldTables_);
    // Needed here because FirstOf reports only nodes that it was given.
    if (nodes.empty()) DebugUtil::LogError("Can't find nodes for room {0}", resId);
    return FirstOf(resId, nodes);
}

std::vector<int> HomeDataConfigManager::FirstOf(int resId, const std::vector<const TableRoom_Node*>& nodes) {
    std::vector<int> first;
    for (const TableRoom_Node* node : nodes) {
        // A first node has exactly {0} as its constraint. {0, 12} or an empty list doesn't count,
        // and a missing one is reported and skipped.
        if (!node->node_Constraint)
            DebugUtil::LogError("room {0} node {1} has null node constraint", resId, node->id);
        else if (*node->node_Constraint == std::vector{0})
            first.push_back(node->id);
    }
    // In a room of an event all places may be won.
    if (first.empty() && !std::ranges::all_of(nodes, &TableRoom_Node::IsActivityNode))
        DebugUtil::LogError("room {0} has no first nodes", resId);
    return first;
}

const TableRoom_ItemType* HomeDataConfigManager::GetTableItemType(int id) const {
    return FindRow(Sets(), &HomeTable::room_itemtype, &TableRoom_ItemType::id, id,
                   "Can't find item type {0}");
}

const HomeViewConfig* HomeDataConfigManager::GetRawRoomData(int resId) const {
    // Only a complete room is kept, so one that failed is read again on the next call.
    if (const auto known = views_.find(resId); known != views_.end()) return &known->second;
    BaseCfg base;
    OffsetCfg offset;
    OldFurCfg oldFur;
    AnimCfg anim;
    try {
        // Only "Base" is required. The other three may be missing and then keep their defaults,
        // but a broken one among the four leaves the whole room without a look.
        if (!ReadPart(resId, "Base", base)) {
            DebugUtil::LogError("room {0} has no nodes to show", resId);
            return nullptr;
        }
        ReadPart(resId, "Offset", offset);
        ReadPart(resId, "OldFur", oldFur);
        ReadPart(resId, "Anim", anim);
    } catch (const JsonError& error) {
        DebugUtil::LogError("room {0} can't be shown: {1}", resId, error.what());
        return nullptr;
    }
    return &(views_[resId] = HomeViewConfig(base, offset, oldFur, anim));
}

bool HomeDataConfigManager::HasRawRoomData(int resId) {
    // Looks for "Base" alone, the one part a room can't do without. It isn't read, so a broken
    // file still counts as present.
    return std::ranges::any_of(PathsOf(resId, "Base"), [](const std::string& file) {
        return Resources::Exists(file, ResourceKind::Table);
    });
}

const RoomNodeCfg* HomeDataConfigManager::GetNodeRawData(int resId, std::int64_t nodeId) const {
    const HomeViewConfig* room = GetRawRoomData(resId);
    return room ? room->Find(nodeId) : nullptr;
}

// ---- Prices ----

bool HomeDataConfigManager::IsCompoundNodePrice(int id) const {
    return FindRow<NodePriceJson>(tables_.nodeprice, &NodePriceJson::id, id) != nullptr;
}

ItemPrice HomeDataConfigManager::GetNodePrice(int id) const {
    const auto* row = FindRow(tables_.nodeprice, id, "Can't find node price data {0}");
    return row ? row->CurPrice() : ItemPrice();
}

ItemPrice NodePriceJson::CurPrice() const {
    // The price for the player's group comes first, then that of group 0, which serves as the
    // default. If group 3 has no entry, group 0's price is taken; without either the price is
    // empty.
    for (const int group : {AdSubSystem::Instance().GetCurPlatformUserGroup(), 0})
        if (const auto price = m_Prices.find(group); price != m_Prices.end()) return price->second;
    return {};
}

ItemPrice TableRoom_Node::GetCost() const {
    // openResource is read in three ways: as coins, as the id of a row in nodeprice, or as the
    // type of the price itself. In the second case the row brings its own amount and the node's
    // `price` isn't used.
    if (openResource == coinResource) return {ItemPriceType::Coin, price};
    const auto& tables = HomeDataConfigManager::Instance();
    if (tables.IsCompoundNodePrice(openResource)) return tables.GetNodePrice(openResource);
    return {ItemPriceType(openResource), price};
}

int TableRoom_Node::CoinPrice() const {
    const ItemPrice cost = GetCost();
    // A price in anything but coins counts as 1 here, whatever its amount.
    return cost.type == ItemPriceType::Coin ? cost.cost : 1;
}

// ---- Letters ----

std::vector<const RoomRewardJson*> HomeDataConfigManager::GetRoomNodesRewards(int resId) const {
    for (const HomeTable* tables : Sets()) {
        // The sort isn't stable by itself, so equal amounts are ordered by the row's address,
        // which grows along the table.
        auto rewards = FindRows(tables->room_reward, &RoomRewardJson::roomResID, resId);
        // Of equals the first in the table stays first.
        std::ranges::sort(rewards, {}, [](auto* row) { return std::pair(row->nodeAmount, row); });
        if (!rewards.empty()) return rewards;
    }
    DebugUtil::LogError("Can't find RoomNodeRewards for room {0}", resId);
    return {};
}

const RoomRewardJson* HomeDataConfigManager::GetRoomNodeReward(int id) const {
    // Unlike the lookups with an error text, an unknown id is answered with null and no error
    // line.
    for (const HomeTable* tables : Sets())
        if (const auto* letter = FindRow(tables->room_reward, id)) return letter;
    return nullptr;
}

// ---- Atlases ----

bool HomeDataConfigManager::IsHomeSpriteAtlas(const std::string& atlasName) const {
    // "UI4001" and "Icon4001" hold the resource's number, as does every other atlas of the room.
    return std::ranges::any_of(GetAllRoomData(), [&](const RoomDataJson* room) {
        // A resource of 0 must be left out: "0" is found in names like "Icon4001", and foreign
        // atlases would pass as the home's.
        return room->prefabPath_ID && atlasName.find(std::to_string(room->prefabPath_ID)) != atlasName.npos;
    });
}
