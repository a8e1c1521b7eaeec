// The two shops where the player pays with videos: the video shop, with a list of things for each day, of
// which he takes one after the other, and the market, with six places.

#include <algorithm>

#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "ads/RVMarketRules.h"
#include "ads/RVShopRules.h"
#include "deco/inventory/InventorySubSystem.h"
#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"
#include "util/TimeUtils.h"

using BiEventRovanti::ITEM_CHANGE_REASON_AD_TASK, BiEventRovanti::ITEM_CHANGE_REASON_RVMARKET;

namespace {

// Connects the tables, the save and the clock with two rule objects, and turns their answers into
// items to show and rewards to give. Shop and Market build their rules anew for each call from the
// saved ad data and the current time. The shop's rules learn through UsesOf which places are of
// use to the player, and the market's learn through DaysAt what a place offers. In the shop the
// reward is given first and the rules move on afterwards; in the market the rules must agree
// before anything is given.
StorageMain& Kept() { return *StorageManager::Instance().GetStorage<StorageMain>(); }
const AdDataConfigManager& Table() { return AdDataConfigManager::Instance(); }
int WonLevels() { return InGameLevelSubSystem::Instance().GetPassedLevelCount(); }

// ---- What the player has a use for ----

// The set that can take these tiles: the one that is named, or another of its kind. 0 when all are full.
int TilesFor(const RVShopResDataJson& thing) {
    // The named set wins if it has room, because the second question is asked only after a no.
    // That question may change the variable, which is why the variable is returned and not the
    // number from the table.
    const auto& bag = InventorySubSystem::Instance();
    int tiles = thing.RewardNumber();
    if (bag.CanGiveTileGroup(tiles, thing.amount) || bag.CanOtherTileGroupGive(tiles, tiles, thing.amount))
        return tiles;
    return 0;
}

bool CanGive(const RVShopResDataJson& thing) {
    if (thing.RewardType() == RVShopRewardType::Tile) return TilesFor(thing) != 0;
    // Only tiles and furniture can be of no use; all other kinds pass here without a look at what
    // the player has.
    if (thing.RewardType() != RVShopRewardType::NodeItem) return true;
    const auto [piece, room] = thing.RewardPiece();
    return !Kept().HomeData.GainedNodeItems.Contains(piece) &&
           RoomManager::Instance().CanFurnish(room, piece);
}

const RVShopListDataJson* FindList(int id) { return id > 0 ? Table().GetRVShopList(id) : nullptr; }

// Gives one answer for each place, with false for an id that has no row. Leaving such an id out
// would shift all later answers away from their places in the list.
std::vector<bool> UsesOf(int listId) {
    const RVShopListDataJson* list = FindList(listId);
    std::vector<bool> uses;
    // Both branches give a vector by value, so an unknown list simply means no rounds, and the
    // loop keeps the temporary alive until it ends.
    for (const int id : list ? list->list : std::vector<int>()) {
        const RVShopResDataJson* thing = Table().GetRVShopReward(id);
        uses.push_back(thing && CanGive(*thing));
    }
    return uses;
}

RVShopRules Shop() {
    // UsesOf is passed as a function and not as a finished result, so the rules can also ask about
    // lists other than the saved one.
    return {Table().GetPlayerData().rvshopList, UsesOf, Kept().AdData, CommonUtils::GetCurTime()};
}

}  // namespace

// ---- The video shop ----

bool AdSubSystem::IsRVShopOpen() {
    const StorageAdData& saved = Kept().AdData;
    // Once a list is finished, the record decides: with something taken the shop stays open to
    // look at, with nothing taken it is closed.
    return HasAds() && Table().UseRVShop() && FindList(saved.CurRVShopListID) &&
           (!IsRVShopListFinished() || saved.CurRVShopListGotRecord.Count() > 0);
}

bool AdSubSystem::IsRVShopListFinished() { return Shop().IsFinished(); }

void AdSubSystem::UpdateRVShopState() {
    // Until the player has won enough levels the saved state isn't touched, so his first list is
    // chosen only when the shop really opens for him.
    if (!HasAds() || !Table().UseRVShop() || WonLevels() < Table().GetPlayerData().rvshopParameter) return;
    // Asked before Update, which may put a list id in place of the 0.
    if (Kept().AdData.CurRVShopListID == 0)
        DebugUtil::Log("First Open RVShop at passed level count {0}", WonLevels());
    Shop().Update();
}

bool AdSubSystem::Time2PopUpRVShop() {
    // TakeTurn comes second so that a finished list doesn't use up a turn.
    return !IsRVShopListFinished() &&
           TimeUtils::TakeTurn(Kept().AdData.LastRVShopPopupTime, Table().GetPlayerData().rvshopCD);
}

std::string AdSubSystem::GetCurRVShopListRestTimeString() {
    // A time that has already run out is shown as zero and not as a negative time.
    return CommonUtils::FormatLongToTimeStr(
        std::max<std::int64_t>(CommonUtils::TimeDiffToNextClock(Kept().AdData.RVShopListOpenTime, 0), 0));
}

std::vector<AdSubSystem::RVShopItem> AdSubSystem::GetCurRVShopItems() {
    const StorageAdData& saved = Kept().AdData;
    const RVShopListDataJson* list = FindList(saved.CurRVShopListID);
    std::vector<RVShopItem> items;
    // Rows that are missing or useless leave gaps, but the place still counts the positions in the
    // table. RVShopFinishItem hands this number to the rules, so it must not be replaced by the
    // position in the result.
    for (int place = 0; list && place < int(list->list.size()); ++place) {
        const RVShopResDataJson* thing = Table().GetRVShopReward(list->list[std::size_t(place)]);
        if (!thing) continue;
        using enum RVShopItem::State;
        const auto state = place < saved.CurRVShopListIndex    ? AlreadyGot
                           : place == saved.CurRVShopListIndex ? CanGet
                                                               : Locked;
        // Places before the index show up only if they are in the record. The current one and the
        // later ones must still be of use, so one that has just become useless disappears even
        // before the next update.
        if (state == AlreadyGot ? saved.CurRVShopListGotRecord.Contains(place) : CanGive(*thing))
            items.push_back(
                {*thing, saved.CurRVShopListID, place, state, list->colorlist[std::size_t(place)] == 1});
    }
    return items;
}

std::optional<AdSubSystem::RVShopItem> AdSubSystem::GetCurRVShopItem() {
    for (const RVShopItem& item : GetCurRVShopItems())
        if (item.state == RVShopItem::State::CanGet) return item;
    return {};
}

SpriteName AdSubSystem::RVShopItem::Picture() const {
    // The picture is taken from the reward itself, so a tile reward that goes to another set also
    // shows that set.
    const ResData reward = Reward();
    if (reward.kind == ResData::Kind::Furniture)
        return RoomManager::Instance().GetItemIcon4Chest(reward.room, reward.sid);
    const bool isSet = reward.kind == ResData::Kind::Tiles;
    // For resources, and for a set without a row, this stays null and the icon named by the shop's
    // own row is used.
    const TileDataJson* set = isSet ? HomeDataConfigManager::Instance().GetTileGroupData(reward.id) : nullptr;
    return "UICommonAtlas/" + (set ? set->iconID : thing.icon);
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
    // The set is looked for each time the reward is asked for, so it can differ from the one shown
    // earlier if that one has filled up since. If all are full, the id from the table remains.
    if (const int tiles = TilesFor(thing)) reward.id = tiles;
    return reward;
}

bool AdSubSystem::BuyRVShopItem(const RVShopItem& item) {
    // The order protects his diamonds: Pay isn't reached for a thing that he has no use for.
    if (!CanGive(item.thing) ||
        !UserData::Instance().Pay(ResourceId::Diamond, item.thing.consumeAmount, ITEM_CHANGE_REASON_AD_TASK,
                                  std::to_string(item.thing.id)))
        return false;
    RVShopFinishItem(item);
    return true;
}

// The player has paid, with a video or with diamonds, so it is his even if a new day has another list.
void AdSubSystem::RVShopFinishItem(const RVShopItem& item) {
    UserData::Instance().Give({item.Reward()}, {ITEM_CHANGE_REASON_AD_TASK, std::to_string(item.thing.id)});
    // This comes after Give, so that UsesOf, when the rules ask it, sees what he has just
    // received. List and place are those of the item, because the saved ones may belong to another
    // day by now.
    Shop().Take(item.list, item.place);
}

// ---- The market ----

// Holders of the card have offers of their own.
static std::vector<std::vector<int>> DaysAt(int place) {
    const ControlDataJson& control = Table().GetControlData();
    const bool isMember = PurchaseSubSystem::Instance().IsMasterCardUser();
    // The first row with the right position wins. If the ids 11 and 12 stand for positions 0 and
    // 1, a question about 1 passes over 11 and returns the offers of 12. An id without a row is
    // skipped.
    for (const int id : isMember ? control.rvmarket_master : control.rvmarket_free) {
        const RVMarketPositionDataJson* row = Table().GetRVMarketPositionData(id);
        if (row && row->pos == place) return row->Bonus();
    }
    DebugUtil::LogError("Can't find pos {0} for rvmarket", place);
    return {};
}

static RVMarketRules Market() { return {DaysAt, Kept().AdData, CommonUtils::GetCurTime()}; }

bool AdSubSystem::IsRVMarketOpen() {
    // The card replaces only the level that is needed; without advertising, or with the market
    // switched off in the table, its holders find it closed too.
    return HasAds() && Table().UseRVMarket() &&
           (WonLevels() >= Table().GetControlData().rvmarket_open_level ||
            PurchaseSubSystem::Instance().IsMasterCardUser());
}

// A player who has been to each place once isn't called any more today.
bool AdSubSystem::IsRVMarketFinished() { return Kept().AdData.RVMarketClaimData.Count() >= RVMarketPlaces; }

bool AdSubSystem::Time2PopUpRVMarket() {
    // Asked in this order, a player who is done with all places doesn't use up a turn.
    return !IsRVMarketFinished() && TimeUtils::TakeTurn(Kept().AdData.LastRVMarketPopupTime,
                                                        Table().GetControlData().rvmarket_popup_interval);
}

void AdSubSystem::UpdateRVMarket() {
    // While the market is closed, its saved state stays as it was.
    if (IsRVMarketOpen()) Market().Update();
}

void AdSubSystem::ResetRVMarket() {
    // These fields belong together and are cleared together. A count left behind, for example,
    // would show up in GetRVMarketItem as videos already watched for a new offer.
    StorageAdData& saved = Kept().AdData;
    saved.RVMarketActivateTime = 0;
    saved.RVMarketAdCount.Clear();
    saved.RVMarketClaimData.Clear();
    saved.RVMarketPosIndex.Clear();
    saved.LastRVMarketPopupTime = 0;
}

std::string AdSubSystem::GetRVMarketLeftTimeString() {
    // The time left is in milliseconds and the countdown takes whole seconds: 90500 becomes 90. At
    // zero or below, dashes are shown instead.
    const std::int64_t left = Market().TimeLeft();
    return left > 0 ? TimeSpanExtensions::GetCountdownString(left / 1000) : "--:--";
}

std::optional<AdSubSystem::RVMarketItem> AdSubSystem::GetRVMarketItem(int place) {
    const auto offer = Market().OfferAt(place);
    // A place comes back empty both when the rules have no offer for it and when the offer's id
    // has no row.
    const RVMarketBonusDataJson* row = offer ? Table().GetRVMarketBonus(offer->id) : nullptr;
    if (!row) return {};
    return RVMarketItem{place, *row, Kept().AdData.RVMarketAdCount.Get(place), offer->isTaken};
}

bool AdSubSystem::RVMarketItemWatched(const RVMarketItem& item) {
    // A no from the rules ends it here without a reward. The number of videos needed and the
    // rewards below both come from the item, so he gets what he was shown.
    if (!Market().Watch(item.place, item.offer.ad_count)) return false;
    std::vector<ResData> rewards;
    for (const auto& [id, amount] : item.offer.Rewards()) rewards.push_back(RewardOf(id, amount));
    UserData::Instance().Give(rewards, {ITEM_CHANGE_REASON_RVMARKET});
    return true;
}
