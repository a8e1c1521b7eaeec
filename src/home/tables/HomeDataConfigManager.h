#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "framework/Singleton.h"
#include "home/formats/HomeTable.h"
#include "home/formats/HomeViewConfig.h"
#include "tilegame/progression/LevelChestData.h"

// The tables behind the home: rooms, furniture, prices, and what goes from there into the levels: chests,
// faces of the tiles, their effects. Players who still have the old rooms are answered from the old tables
// where those know an answer. Lookups that name something unknown leave an error line and give none.
// Pointers to rows are good until the tables are read again.
class HomeDataConfigManager : public Singleton<HomeDataConfigManager> {
public:
    // False when the table is missing or of no use; the game can't go on without it. Then the old one stays.
    bool InitConfigs();

    // ---- Chapters and rooms (HomeDataConfigManager.Rooms.cpp) ----

    const WorldDataJson* GetFirstWorld() const;
    // -1 where there is none; so with both.
    int GetWorldIdByRoomId(int roomId) const;
    // The room that opens when this one is finished.
    int GetNextRoomID(int roomId) const;
    // One look of a room, by its resource.
    const RoomDataJson* GetRoomData(int roomId, int resId) const;
    // Whether there is still such a look, for new players or for old ones.
    bool HasLook(int roomId, int resId) const;
    // The look that a room has when it opens now.
    const RoomDataJson* GetHighestPriorityRoom(int roomId) const;
    // Every room of the list, in the look that the player has or would get. Those of events aren't in it.
    std::vector<const RoomDataJson*> GetAllRoomData() const;
    // Whether a room can't be opened yet, however far the player is.
    bool IsToBeContinuedRoom(int roomId) const;

    // ---- Nodes, by the resource of their room ----

    std::vector<const TableRoom_Node*> GetRoomNodesByRes(int resId) const;
    const TableRoom_Node* GetRoomNode(int nodeId) const;
    // Those that are open from the start.
    std::vector<int> GetFirstNodes(int resId) const;
    const TableRoom_ItemType* GetTableItemType(int id) const;
    // How a room and its nodes look. Kept once it was read, until it is forgotten.
    const HomeViewConfig* GetRawRoomData(int resId) const;
    void ForgetRawRoomData() { views_.clear(); }
    // Whether the player has the file that tells it.
    static bool HasRawRoomData(int resId);
    const RoomNodeCfg* GetNodeRawData(int resId, std::int64_t nodeId) const;

    bool IsCompoundNodePrice(int id) const;
    // Nothing at all for an unknown one.
    ItemPrice GetNodePrice(int id) const;

    // The letters of a room, from the first that is earned to the last.
    std::vector<const RoomRewardJson*> GetRoomNodesRewards(int resId) const;
    // The player keeps letters that a later table may not have any more; that is no error.
    const RoomRewardJson* GetRoomNodeReward(int id) const;

    // ---- Levels ----

    // None for 0, without an error.
    const LevelChestData* GetLevelChest(int id) const;
    // The row of the player's first level, second level ...; none where no chest can be won.
    const LevelCount2ChestJson* GetLevelCount2Chest(int levelCount) const;
    const SkinDataJson* GetSkin(int id) const;
    const std::vector<TileDataJson>& GetAllTiles() const { return tables_.tile; }
    const TileDataJson* GetTileGroupData(int id) const;
    const TileDataJson* GetDefaultTileGroup() const;
    const TileEffectDataJson* GetTileEffectData(int id) const;

    // Whether an atlas belongs to the rooms, or holds faces of tiles.
    bool IsHomeSpriteAtlas(const std::string& atlasName) const;
    bool IsTileSpriteAtlas(const std::string& atlasName) const;

    // ---- Spare: the game does without these ----

    const WorldDataJson* GetWorld(int worldId) const;
    // -1 where there is none.
    int GetLastRoomId(int worldId) const;
    std::vector<const TileEffectDataJson*> GetTileEffects(TileEffectType type) const;

private:
    friend class Singleton<HomeDataConfigManager>;
    using Chests = std::map<int, LevelChestData>;

    // The tables that answer this player, in the order in which they are asked.
    std::vector<const HomeTable*> Sets() const;
    static std::vector<int> FirstOf(int resId, const std::vector<const TableRoom_Node*>& nodes);

    HomeTable tables_, oldTables_;
    Chests chests_, oldChests_;
    mutable std::map<int, HomeViewConfig> views_;  // By resource.
};
