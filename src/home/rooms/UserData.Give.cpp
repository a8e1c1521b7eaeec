// The one door through which everything reaches the player that he wins, buys or is given.

#include <algorithm>
#include <iterator>

#include "deco/inventory/InventorySubSystem.h"
#include "home/rooms/RoomData.h"
#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/EnergyAsTime.h"
#include "storage/resources/EnergyModel.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelChestData.h"
#include "util/DebugUtil.h"

namespace {

using Goods = std::vector<ResData>;
using Cause = UserData::Cause;

InventorySubSystem& Bag() { return InventorySubSystem::Instance(); }

Goods GiveResource(ResData resource, const Cause& cause) {
    if (ResourceId(resource.id) == ResourceId::Energy) {  // Nobody has more of it than fits.
        const auto& energy = EnergyModel::Instance();
        // With 27 of 30, a gift of 5 becomes 3. At the maximum 0 is left and above it a negative
        // number, and the check below then gives nothing. Paid energy ignores the limit: it
        // becomes infinity_energy, as much as EnergyAsTime makes of the amount.
        const int amount = resource.num.Num(), missing = energy.MaxEnergy() - energy.EnergyNumber();
        resource = cause.isPaid ? RewardOf(ResourceId::infinity_energy, EnergyAsTime(amount))
                                : RewardOf(ResourceId::Energy, std::min(amount, missing));
        if (resource.num.Num() < 1) return {};
    }
    UserData::Instance().AddRes(ResourceId(resource.id), resource.num.Num(), cause.reason, cause.data1,
                                cause.data2, cause.data3, cause.data4);
    return {resource};
}

// Payments and notes may be older than the tables, and name a set that has gone.
Goods GiveTiles(const ResData& tiles, const Cause& cause) {
    const int wanted = tiles.num.Num();
    int set = tiles.id;
    // The tables must know the set, and the bag must take it or another in its place. The second
    // question may put that other set into `set`, which is why it is compared with tiles.id
    // further down.
    const bool hasRoom = HomeDataConfigManager::Instance().GetTileGroupData(set) &&
                         (Bag().CanGiveTileGroup(set, 1) || Bag().CanOtherTileGroupGive(set, set, 1));
    const int fitting =
        hasRoom ? std::min(Bag().GiveTileNumber(set, wanted), InventorySubSystem::FullTileCount) : 0;
    Goods given;
    if (hasRoom) {
        Bag().AddTileByTileGroup(fitting, set, cause.chest, cause.reason);
        // The present itself goes back only if it arrived unchanged; otherwise the answer names
        // the set and number that were really added.
        given.push_back(set == tiles.id && fitting == wanted ? tiles : RewardOf(set, fitting));
    }
    // Of 12 tiles with room for 9, the other 3 are exchanged. Without room fitting is 0, so all 12
    // are. The exchange is paid out for a purchase or when there was no room at all; a free gift
    // that fits in part ends with the part that fits.
    const ItemData diamonds = Bag().TransferTile2Other(wanted - fitting);
    if (diamonds.count > 0 && (cause.isPaid || !hasRoom))
        std::ranges::move(GiveResource(RewardOf(diamonds.id, diamonds.count), cause),
                          std::back_inserter(given));
    return given;
}

Goods GiveEffect(const ResData& effect) {
    // Asked before giving, because afterwards a new effect and an old one look the same. The
    // second question below leaves out an effect that didn't arrive.
    const bool isNew = !Bag().IsTileEffectOwned(effect.id);
    Bag().GiveTileEffect(effect.id);
    return isNew && Bag().IsTileEffectOwned(effect.id) ? Goods{effect} : Goods();
}

// What was paid for waits in a room that is still to come: other progress may have taken the place of the
// player's.
Goods GivePlace(const ResData& place, const Cause& cause) {
    if (!cause.isPaid && !RoomManager::Instance().IsRoomUnlocked(place.room)) {
        DebugUtil::LogError("place {0} is in room {1}, which isn't open", place.id, place.room);
        return {};
    }
    // Makes the room's record if there is none yet, as can be the case for a paid place in a
    // locked room, and fills in its Id before the place is unlocked.
    StorageManager::Instance().GetStorage<StorageMain>()->HomeData.Rooms.GetOrAdd(place.room)->Id =
        place.room;
    RoomData(place.room).unlockNode(place.id);
    return {place};
}

Goods GiveFurniture(const ResData& piece, const Cause& cause) {
    const auto& owned = StorageManager::Instance().GetStorage<StorageMain>()->HomeData.GainedNodeItems;
    // Must be read before the piece is given, which adds it to this very list. For a repeat
    // GiveNodeItemDirectly writes the error line and the answer is empty.
    const bool isNew = !owned.Contains(piece.sid);
    UserData::Instance().GiveNodeItemDirectly(piece.sid, piece.room, cause.reason, cause.data1, cause.data2,
                                              cause.data3, cause.data4);
    return isNew ? Goods{piece} : Goods();
}

Goods GiveOne(const ResData& present, const Cause& cause) {
    // Stops zero and negative numbers for every counted kind, so that a present can't take
    // anything away.
    if (present.IsCounted() && present.num.Num() < 1) {
        DebugUtil::LogError("{0} of {1} is no present", present.num.Num(), present.id);
        return {};
    }
    switch (present.kind) {
        case ResData::Kind::Resource:
            return GiveResource(present, cause);
        case ResData::Kind::Tiles:
            return GiveTiles(present, cause);
        case ResData::Kind::Effect:
            return GiveEffect(present);
        case ResData::Kind::Place:
            return GivePlace(present, cause);
        case ResData::Kind::Furniture:
            return GiveFurniture(present, cause);
    }
    return {};
}

}  // namespace

// Returns what really arrived, for showing to the player: it can be less than `goods`, or of
// another kind, such as diamonds for tiles. GiveOne chooses the way by the kind of present.
std::vector<ResData> UserData::Give(const std::vector<ResData>& goods, const Cause& cause) {
    Goods given;
    for (const ResData& present : goods) {
        if (cause.isPlayed) StorageManager::Instance().NotePlay();
        try {
            // Each present has its own try, so one that throws is missing from the answer while
            // the next ones are still given.
            std::ranges::move(GiveOne(present, cause), std::back_inserter(given));
        } catch (...) {  // The others are his all the same.
            LogCaught("a present");
        }
    }
    return given;
}

std::vector<ResData> UserData::Give(const LevelChestData& chest) {
    const Goods content = chest.GenReward();
    // Only this type goes through the list above and returns what arrived. The other types are
    // recorded by chest and return their content whole, repeats included.
    if (chest.type == LevelChestType::RandomChest)
        return Give(content, {.reason = Reason::ITEM_CHANGE_REASON_LEVEL_WIN_CHEST,
                              .data1 = std::to_string(chest.id),
                              .data2 = std::to_string(InGameLevelSubSystem::Instance().GetPassedLevelCount()),
                              .chest = chest.id});
    if (chest.type == LevelChestType::DecoChest)
        GainDecoChest(chest);
    else
        GainItemChest(chest);
    return content;
}
