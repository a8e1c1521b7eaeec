/*
 * Keeps the player's tiles, effects, letters and won rooms in the saved progress and reads their
 * looks from the home tables. The class has no fields of its own: reads and changes go through
 * Saved(), so a replaced progress counts at once. The tiles of a group are a list of numbers,
 * filled from the lowest free one, and its length gives the progress, the room for more and the
 * next picture. A group without room can be swapped for a later one or for diamonds, and the
 * caller has to do so before adding, since adding drops the rest.
 */
#include "deco/inventory/InventorySubSystem.h"

#include <fmt/format.h>

#include <algorithm>

#include "activity/ActivitySubSystem.h"
#include "assets/ResourcesManager.h"
#include "config/tables/MainDataConfigManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "network/MirelBI.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/ItemData.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "util/DebugUtil.h"

namespace {

HomeDataConfigManager& Tables() { return HomeDataConfigManager::Instance(); }

const Sprite* Picture(const std::string& atlas, const std::string& name) {
    return ResourcesManager::Instance().GetSpriteVariant(atlas, name);
}

}  // namespace

// Asked for each time: the whole progress may be replaced.
StorageInventory& InventorySubSystem::Saved() {
    return StorageManager::Instance().GetStorage<StorageMain>()->InventoryData;
}

void InventorySubSystem::Init() {
    // 0 stands for no choice yet, so a saved one stays. Going through SetCurTile sets the look of
    // the levels as well.
    if (CurTileID() != 0) return;
    if (const TileDataJson* first = Tables().GetDefaultTileGroup()) SetCurTile(first->id);
}

// ---- The tiles in use ----

int InventorySubSystem::CurTileID() const { return Saved().CurTileID; }

std::string InventorySubSystem::CurTileAtlasName() const {
    const int id = CurTileID();
    const TileDataJson* group = id ? Tables().GetTileGroupData(id) : nullptr;
    // A level without faces can't be played. The pictures may still be on their way to this device; the
    // player's choice stays.
    if (!group || !ResourcesManager::Instance().IsAtlasHere(group->styleID))
        group = Tables().GetDefaultTileGroup();
    return group ? group->styleID : std::string();
}

void InventorySubSystem::SetCurTile(int groupId) {
    const TileDataJson* group = Tables().GetTileGroupData(groupId);
    if (!group) return;
    Saved().CurTileID = groupId;
    // This change counts, and both are saved with it.
    StorageManager::Instance().GetStorage<StorageM3Game>()->IngameSkinID = std::max(group->skinID, 0);
}

const SkinDataJson* InventorySubSystem::CurSkin() const {
    // SetCurTile stores 0 for a group whose row has no look, even when the row says -1, so only
    // numbers above 0 are looked up.
    const int id = StorageManager::Instance().GetStorage<StorageM3Game>()->IngameSkinID;
    return id > 0 ? Tables().GetSkin(id) : nullptr;
}

bool InventorySubSystem::IsTileInUse(const TileDataJson* group) const {
    return group && group->id == CurTileID();
}

// ---- Collecting them ----

int InventorySubSystem::TilesGot(int groupId) {
    // A group gets its entry with its first tiles, so a missing one counts as 0.
    const auto group = Saved().TileGroupInBag.Get(groupId);
    return group ? group->TilesAlreadyGot.Count() : 0;
}

float InventorySubSystem::GetTileProgress(int groupId) const {
    return float(TilesGot(groupId)) / FullTileCount;
}

std::string InventorySubSystem::GetTileProgressText(int groupId) const {
    return fmt::format("{}/{}", TilesGot(groupId), FullTileCount);
}

// Counts saved tiles alone. A group of type 0 may have none saved and then fails here, so ask with
// its row where such groups can turn up.
bool InventorySubSystem::IsTileDone(int groupId) const { return TilesGot(groupId) == FullTileCount; }

bool InventorySubSystem::IsTileDone(const TileDataJson* group) const {
    return group && (group->type == 0 || IsTileDone(group->id));
}

bool InventorySubSystem::HasTile(const TileDataJson& group, int tile) const {
    const auto collected = Saved().TileGroupInBag.Get(group.id);
    return group.type == 0 || (collected && collected->TilesAlreadyGot.Contains(tile));
}

// A wish for less than 1 counts as 1, so a full group has no room even for 0. With 17 tiles, 3
// more still fit (17 <= 17) but 4 don't (17 <= 16).
bool InventorySubSystem::CanGiveTileGroup(int groupId, int wanted) const {
    return !Saved().TileGroupInBag.Contains(groupId) ||
           TilesGot(groupId) <= FullTileCount - std::max(wanted, 1);
}

// With 18 tiles saved, 5 on offer come down to 2.
int InventorySubSystem::GiveTileNumber(int groupId, int count) const {
    return Saved().TileGroupInBag.Contains(groupId) ? std::min(count, FullTileCount - TilesGot(groupId))
                                                    : count;
}

bool InventorySubSystem::CanOtherTileGroupGive(int groupId, int& other, int wanted) const {
    // Picks the lowest id above the given one, whatever the order of the table: after group 3,
    // with 7 and 5 both open, it is 5. Lower ids aren't tried, and `other` stays untouched when
    // nothing is found.
    const TileDataJson *full = Tables().GetTileGroupData(groupId), *next = nullptr;
    if (!full) return false;
    for (const TileDataJson& group : Tables().GetAllTiles())
        if (group.id > full->id && group.type == full->type && (!next || group.id < next->id) &&
            CanGiveTileGroup(group.id, wanted))
            next = &group;
    if (next) other = next->id;
    return next != nullptr;
}

ItemData InventorySubSystem::TransferTile2Other(int count) const {
    const int diamonds = MainDataConfigManager::Instance().GlobalConfig().Tile_To_Gem;
    return {ResourceId::Diamond, std::max(count, 0) * diamonds};
}

void InventorySubSystem::AddTileByTileGroup(int count, int groupId, int chestId,
                                            BiEventRovanti::ItemChangeReason reason) {
    // 18 tiles and a count of 5 give 2 added. A full group or a count below 1 ends here, before
    // anything is saved or reported.
    const int before = TilesGot(groupId), added = std::min(count, FullTileCount - before);
    if (added < 1) return;
    StorageManager::Instance().NotePlay();
    StorageInventory& saved = Saved();
    // Asked before GetOrAdd below, which makes the entry: afterwards the group would look known
    // and its first tiles would not be marked as new.
    if (!saved.TileGroupInBag.Contains(groupId)) saved.NewTileList.Add(groupId);
    auto& tiles = saved.TileGroupInBag.GetOrAdd(groupId)->TilesAlreadyGot;
    // Takes the lowest numbers that are still free, so 7 tiles in a row are followed by 100008.
    // The cap above ends the loop within the twenty numbers as long as the saved ones lie there
    // too.
    for (int tile = TileIDStart; tiles.Count() < before + added; ++tile)
        if (!tiles.Contains(tile)) tiles.Add(tile);

    const std::string group = std::to_string(groupId);
    // Reached once per group, since a full one returns early above.
    if (before + added == FullTileCount) {
        saved.FullTileList.Add(groupId);
        MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_TILE_UNLOCK, group);
    }
    const int levels = InGameLevelSubSystem::Instance().GetPassedLevelCount();
    MirelBI::ItemChangeBI(int(ResourceId::Tile), before + added, added, reason, std::to_string(chestId),
                          std::to_string(levels), group);
}

// ---- Their pictures ----

const Sprite* InventorySubSystem::GetTileIcon(int groupId) const {
    const TileDataJson* group = Tables().GetTileGroupData(groupId);
    return group ? Picture("UICommonAtlas", group->iconID) : nullptr;
}

const Sprite* InventorySubSystem::GetTilePic(int groupId) const {
    const TileDataJson* group = Tables().GetTileGroupData(groupId);
    return group ? Picture("UIDecorationMainAtlas", group->picID) : nullptr;
}

const Sprite* InventorySubSystem::GetTileItemSprite(int groupId, int itemId, bool vertical) const {
    const TileDataJson* group = Tables().GetTileGroupData(groupId);
    if (!group) return nullptr;
    // Upright pictures share the atlas under a shifted number: 100003 becomes 120003.
    return Picture(group->styleID, std::to_string(itemId + (vertical ? TileVerticalAdd : 0)));
}

const Sprite* InventorySubSystem::GetTileGroupLastTile(int groupId) const {
    const auto group = Saved().TileGroupInBag.Get(groupId);
    if (!group || group->TilesAlreadyGot.Count() == 0) return nullptr;
    // Tiles are added at the end, so the last entry is the newest.
    return GetTileItemSprite(groupId, group->TilesAlreadyGot[group->TilesAlreadyGot.Count() - 1]);
}

const Sprite* InventorySubSystem::GetTileGroupNextTile(int groupId, int count) const {
    // Rests on tiles being handed out in order: with 7 saved, a count of 3 ends at 100001 + 7 + 3
    // - 1 = 100010. What would pass the end shows the last tile, 100020.
    return GetTileItemSprite(groupId, std::min(TileIDStart + TilesGot(groupId) + count - 1, TileIDEnd));
}

// ---- Effects of the tiles ----

int InventorySubSystem::CurTileTailEffectID() const { return Saved().CurTileTailEffect; }
int InventorySubSystem::CurTileClickEffectID() const { return Saved().CurTileClickEffect; }
int InventorySubSystem::CurTileCrashEffectID() const { return Saved().CurTileCrashEffect; }

std::vector<const TileEffectDataJson*> InventorySubSystem::GetTileEffectsInBag(TileEffectType type) const {
    std::vector<const TileEffectDataJson*> effects;
    for (const int id : Saved().TileEffectInBag)
        if (const auto* effect = Tables().GetTileEffectData(id); effect && effect->type == int(type))
            effects.push_back(effect);
    return effects;
}

bool InventorySubSystem::IsTileEffectOwned(int effectId) const {
    return Saved().TileEffectInBag.Contains(effectId);
}

bool InventorySubSystem::HasOwnedAnyTileEffect() const { return Saved().TileEffectInBag.Count() > 0; }

void InventorySubSystem::GiveTileEffect(int effectId) {
    const TileEffectDataJson* effect = Tables().GetTileEffectData(effectId);
    if (!effect) return;
    // An effect owned already is only logged and isn't put in use again.
    if (IsTileEffectOwned(effectId)) return DebugUtil::LogError("Give exist tile effect {0}", effectId);
    StorageManager::Instance().NotePlay();
    StorageInventory& saved = Saved();
    saved.TileEffectInBag.Add(effectId);
    switch (TileEffectType(effect->type)) {
        case TileEffectType::ClickEffect:
            saved.CurTileClickEffect = effectId;
            break;
        case TileEffectType::TailEffect:
            saved.CurTileTailEffect = effectId;
            break;
        default:
            saved.CurTileCrashEffect = effectId;
    }
}

// ---- Letters and won furniture ----

void InventorySubSystem::ReceiveRoomLetter(int letterId) {
    auto& letters = Saved().ReceivedRoomLetter;
    if (letters.Contains(letterId)) return DebugUtil::LogError("Already received room letter {0}", letterId);
    letters.Add(letterId);
}

std::vector<const RoomRewardJson*> InventorySubSystem::GetAllLetters() const {
    std::vector<const RoomRewardJson*> letters;
    for (const int id : Saved().ReceivedRoomLetter)
        if (const RoomRewardJson* letter = Tables().GetRoomNodeReward(id)) letters.push_back(letter);
    return letters;
}

std::vector<int> InventorySubSystem::GetGainedActivityRooms() const {
    std::vector<int> rooms;
    // A room whose event still runs is held back until the event is over.
    for (const int room : StorageManager::Instance().GetStorage<StorageMain>()->HomeData.ActivityRoomList)
        if (!ActivitySubSystem::Instance().IsRoomInActivity(room)) rooms.push_back(room);
    return rooms;
}
