#pragma once

#include <string>
#include <vector>

#include "framework/SubSystem.h"
#include "protocol/BiEventNames.h"

class StorageInventory;
struct ItemData;
struct RoomRewardJson;
struct SkinDataJson;
struct Sprite;
struct TileDataJson;
struct TileEffectDataJson;
enum class TileEffectType;

// What the player collects besides money and furniture. Looks of the tiles come in groups of twenty, tile by
// tile, and one group at a time is in use; so is one effect of each kind. Besides, it keeps the letters that
// his rooms have sent him.
class InventorySubSystem : public GlobalSystem<InventorySubSystem> {
public:
    static constexpr int TileIDStart = 100001, TileIDEnd = 100020;  // The tiles of every group.
    static constexpr int FullTileCount = 20;
    static constexpr int TileVerticalAdd = 20000;  // Leads to the upright picture of a tile.

    // Gives a new player his first tiles. The tables of the home have been read.
    void Init();

    // ---- The tiles in use ----

    int CurTileID() const;
    // The atlas of their faces; empty when there are no tiles at all.
    std::string CurTileAtlasName() const;
    // Uses a group from now on, with the look of the levels that comes with it. An unknown one changes
    // nothing.
    void SetCurTile(int groupId);
    // The look of the levels that comes with them; none for most.
    const SkinDataJson* CurSkin() const;
    bool IsTileInUse(const TileDataJson* group) const;

    // ---- Collecting them ----

    // How much of a group the player has: from 0 to 1, and as "7/20".
    float GetTileProgress(int groupId) const;
    std::string GetTileProgressText(int groupId) const;
    // Whether the player has collected all of a group. By its row, the tiles that everybody begins with are
    // complete as well.
    bool IsTileDone(int groupId) const;
    bool IsTileDone(const TileDataJson* group) const;
    // Whether the player has this tile of a group.
    bool HasTile(const TileDataJson& group, int tile) const;

    // Whether a group has room for so many more, and how many of them it can take.
    bool CanGiveTileGroup(int groupId, int wanted) const;
    int GiveTileNumber(int groupId, int count) const;
    // Finds the next group of the same kind that has room for them; false when there is none.
    bool CanOtherTileGroupGive(int groupId, int& other, int wanted) const;
    // What the player gets for tiles that no group can take.
    ItemData TransferTile2Other(int count) const;
    // Adds tiles to a group; what no longer fits is lost. `chestId` is -1 when they come from no chest.
    void AddTileByTileGroup(int count, int groupId, int chestId, BiEventRovanti::ItemChangeReason reason);

    // ---- Their pictures, or none ----

    const Sprite* GetTileIcon(int groupId) const;
    const Sprite* GetTilePic(int groupId) const;
    // The face of one tile, lying or upright.
    const Sprite* GetTileItemSprite(int groupId, int itemId, bool vertical = false) const;
    // The tile that the player got last, and the last one of so many that come next.
    const Sprite* GetTileGroupLastTile(int groupId) const;
    const Sprite* GetTileGroupNextTile(int groupId, int count = 1) const;

    // ---- Effects of the tiles ----

    // The one in use of each kind; 0: none.
    int CurTileTailEffectID() const;
    int CurTileClickEffectID() const;
    int CurTileCrashEffectID() const;
    std::vector<const TileEffectDataJson*> GetTileEffectsInBag(TileEffectType type) const;
    bool IsTileEffectOwned(int effectId) const;
    bool HasOwnedAnyTileEffect() const;
    // Gives an effect and uses it at once.
    void GiveTileEffect(int effectId);

    // ---- Letters and won furniture ----

    void ReceiveRoomLetter(int letterId);
    // In the order in which the player got them. Those that the tables no longer know are left out.
    std::vector<const RoomRewardJson*> GetAllLetters() const;
    // Rooms of events that are over.
    std::vector<int> GetGainedActivityRooms() const;

    // ---- Spare: the game does without these ----

    const Sprite* GetCurTileItemSprite(int itemId, bool vertical = false) const;
    struct DecorInInventory {
        std::string id;  // Of the piece of furniture.
        int room_id;
    };
    std::vector<DecorInInventory> GetAllDecorNodes() const;

private:
    static StorageInventory& Saved();
    static int TilesGot(int groupId);
};
