// The video shop: a list of things for each day. The player takes one after the other, for a video or for
// diamonds.

#include <algorithm>

#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "deco/inventory/InventorySubSystem.h"
#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"
#include "util/TimeUtils.h"

using BiEventRovanti::ITEM_CHANGE_REASON_AD_TASK;

namespace {

// Leads the player through a list of rewards, one place after the other, with a new list each day.
// The save holds the list's id, the index of the place that is next, and a record of the places
// really taken; the index also jumps over places that are of no use to him. UpdateRVShopState
// should run before the items are read, because it changes the list on a new day and moves the
// index past what has become useless. A purchase ends in RVShopFinishItem, which gives the reward
// and moves the index on.
StorageMain& Kept() { return *StorageManager::Instance().GetStorage<StorageMain>(); }
const AdDataConfigManager& Table() { return AdDataConfigManager::Instance(); }

// The result is a reference, so the empty list has to be static to outlive the call. Ids of 0 or
// less aren't looked up. An unknown list has size 0 and therefore counts as finished at index 0.
const std::vector<int>& Things(int listId) {
    static const std::vector<int> none;
    const RVShopListDataJson* list = listId > 0 ? Table().GetRVShopList(listId) : nullptr;
    return list ? list->list : none;
}

// The set that can take these tiles: the one that is named, or another of its kind. 0 when all are full.
int TilesFor(const RVShopResDataJson& thing) {
    const auto& bag = InventorySubSystem::Instance();
    // The named set is asked first and so is preferred. The variable isn't const because the
    // second question can put the id of another set into it.
    int tiles = thing.RewardNumber();
    if (bag.CanGiveTileGroup(tiles, thing.amount) || bag.CanOtherTileGroupGive(tiles, tiles, thing.amount))
        return tiles;
    return 0;
}

bool CanGive(const RVShopResDataJson& thing) {
    switch (thing.RewardType()) {
        case RVShopRewardType::Tile:
            return TilesFor(thing) != 0;
        case RVShopRewardType::NodeItem: {
            // A piece of furniture is of use only once, and only while its room can take it. A
            // piece already gained fails here, which is how the index passes over it.
            const auto [piece, room] = thing.RewardPiece();
            return !Kept().HomeData.GainedNodeItems.Contains(piece) &&
                   RoomManager::Instance().CanFurnish(room, piece);
        }
        default:
            return true;
    }
}

// The first place from this one on that has something for him; the end of the list when there is none.
int NextPlace(int listId, int place) {
    // An id without a row is passed over like a useless thing. With four things, of which only the
    // one at place 1 is useless, a search from 1 gives 2. If those at 2 and 3 are useless too, it
    // gives 4, the size of the list, which means finished.
    const std::vector<int>& things = Things(listId);
    for (; place < int(things.size()); ++place) {
        const RVShopResDataJson* thing = Table().GetRVShopReward(things[std::size_t(place)]);
        if (thing && CanGive(*thing)) break;
    }
    return place;
}

}  // namespace

// ---- The day's list ----

bool AdSubSystem::IsRVShopOpen() {
    const StorageAdData& saved = Kept().AdData;
    // A finished list keeps the shop open as long as something was taken from it, so the player
    // can still see what he got. If the list had nothing for him from the start, the record is
    // empty and the shop is closed.
    return HasAds() && Table().UseRVShop() && !Things(saved.CurRVShopListID).empty() &&
           (!IsRVShopListFinished() || saved.CurRVShopListGotRecord.Count() > 0);
}

bool AdSubSystem::IsRVShopListFinished() {
    const StorageAdData& saved = Kept().AdData;
    // The index can lie beyond the end if a newer table has made the list shorter, so this
    // compares with >= and not with ==.
    return saved.CurRVShopListIndex >= int(Things(saved.CurRVShopListID).size());
}

void AdSubSystem::UpdateRVShopState() {
    const AdCommonDataJson& player = Table().GetPlayerData();
    StorageAdData& saved = Kept().AdData;
    const int wins = InGameLevelSubSystem::Instance().GetPassedLevelCount();
    if (!HasAds() || !Table().UseRVShop() || wins < player.rvshopParameter) return;
    // A saved list that the player's row no longer names is replaced at once, even in the middle
    // of the day.
    const bool isKnown = std::ranges::count(player.rvshopList, saved.CurRVShopListID.Get()) > 0;
    if (!isKnown || !CommonUtils::IsToday(saved.RVShopListOpenTime)) return RefreshRVShopList();
    // The player may have got what was next elsewhere.
    const int next = NextPlace(saved.CurRVShopListID, saved.CurRVShopListIndex);
    // Written only when it changes, because writing to the stored record makes it be saved again.
    if (next != saved.CurRVShopListIndex) saved.CurRVShopListIndex = next;
}

// The list after the last one, or the next that has something for the player. When none has, the shop stays
// closed until tomorrow.
void AdSubSystem::RefreshRVShopList() {
    const std::vector<int>& lists = Table().GetPlayerData().rvshopList;
    // Without lists nothing is stamped, so the next update tries again instead of waiting for
    // tomorrow.
    if (lists.empty()) return;
    StorageAdData& saved = Kept().AdData;
    const auto last = std::ranges::find(lists, saved.CurRVShopListID.Get());
    if (saved.CurRVShopListID == 0)
        DebugUtil::Log("First Open RVShop at passed level count {0}",
                       InGameLevelSubSystem::Instance().GetPassedLevelCount());
    // With the lists 3, 5 and 8 and 5 saved, the search goes 8, 3, 5, since the remainder below
    // wraps it round; the saved list itself comes last. An id that isn't among them starts the
    // search at the first list.
    std::size_t next = last == lists.end() ? 0 : std::size_t(last - lists.begin()) + 1;
    for (std::size_t tries = 0; tries < lists.size(); ++tries, ++next) {
        // The id has to be written before the index and the check, because IsRVShopListFinished
        // reads both from the save.
        saved.CurRVShopListID = lists[next % lists.size()];
        saved.CurRVShopListIndex = NextPlace(saved.CurRVShopListID, 0);
        if (!IsRVShopListFinished()) break;
    }
    // Stamped even when no list had anything, so that UpdateRVShopState doesn't search again
    // today. The index at the end and the cleared record then keep the shop closed.
    saved.RVShopListOpenTime = CommonUtils::GetCurTime();
    saved.CurRVShopListGotRecord.Clear();
    // The pause that began with a pop-up for the old list must not hold back the first one for the
    // new list.
    saved.LastRVShopPopupTime = 0;
    DebugUtil::Log("Refresh Cur RVShop List id to {0}", saved.CurRVShopListID.Get());
}

// A yes uses up the turn: the time is written here, so whoever asks should also show the shop.
bool AdSubSystem::Time2PopUpRVShop() {
    StorageAdData& saved = Kept().AdData;
    // The table has seconds and the clock milliseconds: 1800 becomes 1800000. The product is taken
    // in 64 bits because an int would overflow from 2147484 seconds on.
    const std::int64_t pause = std::int64_t(Table().GetPlayerData().rvshopCD) * 1000;
    if (IsRVShopListFinished() || !TimeUtils::HasPassed(saved.LastRVShopPopupTime, pause)) return false;
    saved.LastRVShopPopupTime = CommonUtils::GetCurTime();
    return true;
}

std::string AdSubSystem::GetCurRVShopListRestTimeString() {
    return CommonUtils::FormatLongToTimeStr(
        std::max<std::int64_t>(CommonUtils::TimeDiffToNextClock(Kept().AdData.RVShopListOpenTime, 0), 0));
}

// ---- What is in it ----

std::vector<AdSubSystem::RVShopItem> AdSubSystem::GetCurRVShopItems() {
    const StorageAdData& saved = Kept().AdData;
    const RVShopListDataJson* list =
        saved.CurRVShopListID > 0 ? Table().GetRVShopList(saved.CurRVShopListID) : nullptr;
    std::vector<RVShopItem> items;
    // The place stays the index in the table's list even when things before it are left out,
    // because RVShopFinishItem compares it with the saved index. The color list is read at the
    // same index, so it must be as long as the list.
    for (int place = 0; list && place < int(list->list.size()); ++place) {
        const RVShopResDataJson* thing = Table().GetRVShopReward(list->list[std::size_t(place)]);
        if (!thing) continue;
        using enum RVShopItem::State;
        const auto state = place < saved.CurRVShopListIndex    ? AlreadyGot
                           : place == saved.CurRVShopListIndex ? CanGet
                                                               : Locked;
        // What was taken is judged by the record, since furniture he now owns would fail CanGive.
        // With index 3 and places 0 and 2 in the record, place 1 was jumped over and isn't shown.
        if (state == AlreadyGot ? saved.CurRVShopListGotRecord.Contains(place) : CanGive(*thing))
            items.push_back(
                {*thing, saved.CurRVShopListID, place, state, list->colorlist[std::size_t(place)] == 1});
    }
    return items;
}

std::optional<AdSubSystem::RVShopItem> AdSubSystem::GetCurRVShopItem() {
    // There is none when the list is finished, or when the thing at the index has become useless
    // since the last update.
    for (const RVShopItem& item : GetCurRVShopItems())
        if (item.state == RVShopItem::State::CanGet) return item;
    return {};
}

SpriteName AdSubSystem::RVShopItem::Picture() const {
    if (thing.RewardType() == RVShopRewardType::NodeItem) {
        const auto [piece, room] = thing.RewardPiece();
        return RoomManager::Instance().GetItemIcon4Chest(room, piece);
    }
    if (thing.RewardType() == RVShopRewardType::Resource) return "UICommonAtlas/" + thing.icon;
    // When all sets are full this is 0, and the picture falls back to the set named in the table.
    const int tiles = TilesFor(thing);
    const TileDataJson* row =
        HomeDataConfigManager::Instance().GetTileGroupData(tiles ? tiles : thing.RewardNumber());
    return row ? SpriteName("UICommonAtlas/" + row->iconID) : SpriteName();
}

// Furniture looks as it does in its room; there is too little place for that on a button.
SpriteName AdSubSystem::RVShopItem::SmallPicture() const {
    const bool isPiece = thing.RewardType() == RVShopRewardType::NodeItem;
    return isPiece ? SpriteName("UICommonAtlas/" + thing.icon) : Picture();
}

ResData AdSubSystem::RVShopItem::Reward() const {
    if (thing.RewardType() == RVShopRewardType::NodeItem) {
        const auto [piece, room] = thing.RewardPiece();
        return {.sid = piece, .kind = ResData::Kind::Furniture, .room = room};
    }
    ResData reward = RewardOf(thing.RewardNumber(), thing.amount);
    if (thing.RewardType() != RVShopRewardType::Tile) return reward;
    reward.kind = ResData::Kind::Tiles;
    // When no set has room, the id from the table stays, so a reward already paid for still names
    // a set.
    if (const int tiles = TilesFor(thing)) reward.id = tiles;
    return reward;
}

// ---- Taking it ----

bool AdSubSystem::BuyRVShopItem(const RVShopItem& item) {
    // CanGive must come before Pay: the condition stops at the first failure, so no diamonds are
    // taken for something he can't use.
    if (!CanGive(item.thing) ||
        !UserData::Instance().Pay(ResourceId::Diamond, item.thing.consumeAmount, ITEM_CHANGE_REASON_AD_TASK,
                                  std::to_string(item.thing.id)))
        return false;
    RVShopFinishItem(item);
    return true;
}

// The player has paid, with a video or with diamonds, so it is his even if a new day has another list.
void AdSubSystem::RVShopFinishItem(const RVShopItem& item) {
    // Given before the index moves, so that NextPlace judges the rest of the list by what he owns
    // now.
    UserData::Instance().Give({item.Reward()}, {ITEM_CHANGE_REASON_AD_TASK, std::to_string(item.thing.id)});
    StorageAdData& saved = Kept().AdData;
    // If the list has changed in the meantime, the new one keeps its index and its record.
    if (saved.CurRVShopListID != item.list || saved.CurRVShopListIndex != item.place) return;
    saved.CurRVShopListGotRecord.Add(item.place);
    saved.CurRVShopListIndex = NextPlace(item.list, item.place + 1);
}
