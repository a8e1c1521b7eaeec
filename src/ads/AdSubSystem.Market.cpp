// The video market: six places, each with an offer for one or more videos. A day there begins at three in the
// morning.

#include <algorithm>

#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"
#include "util/TimeUtils.h"

using BiEventRovanti::ITEM_CHANGE_REASON_RVMARKET;

namespace {

constexpr int firstHour = 3;

StorageAdData& Kept() { return StorageManager::Instance().GetStorage<StorageMain>()->AdData; }
const AdDataConfigManager& Table() { return AdDataConfigManager::Instance(); }

// The offers of a place, day by day.
std::vector<std::vector<int>> DaysAt(int place) {
    // Holders of the card have a list of their own. The first row for the place is taken; without
    // one an error is logged and the place has no offers.
    const ControlDataJson& control = Table().GetControlData();
    const bool isMember = PurchaseSubSystem::Instance().IsMasterCardUser();
    for (const int id : isMember ? control.rvmarket_master : control.rvmarket_free) {
        const RVMarketPositionDataJson* row = Table().GetRVMarketPositionData(id);
        if (row && row->pos == place) return row->Bonus();
    }
    DebugUtil::LogError("Can't find pos {0} for rvmarket", place);
    return {};
}

// The offers of today. Tables may have fewer days than the player has seen.
std::vector<int> OffersAt(int place) {
    const auto days = DaysAt(place);
    // With three days in the table and a stored index of 5 this gives 2, the last day. No days
    // give -1, which is why the size becomes an int before 1 is taken off.
    const int today = std::min(Kept().RVMarketPosIndex.Get(place), int(days.size()) - 1);
    return today < 0 ? std::vector<int>() : days[std::size_t(today)];
}

bool IsOver(std::int64_t day) { return CommonUtils::IsTimeOverNextClock(day, firstHour); }

}  // namespace

// The card replaces the level, but opens nothing while advertising or the market itself is
// switched off.
bool AdSubSystem::IsRVMarketOpen() {
    return HasAds() && Table().UseRVMarket() &&
           (InGameLevelSubSystem::Instance().GetPassedLevelCount() >=
                Table().GetControlData().rvmarket_open_level ||
            PurchaseSubSystem::Instance().IsMasterCardUser());
}

// A player who has been to each place once isn't called any more today.
bool AdSubSystem::IsRVMarketFinished() { return Kept().RVMarketClaimData.Count() >= RVMarketPlaces; }

// A yes starts the pause anew, so ask only when the window can really open. A no changes nothing.
bool AdSubSystem::Time2PopUpRVMarket() {
    const std::int64_t pause = std::int64_t(Table().GetControlData().rvmarket_popup_interval) * 1000;
    if (IsRVMarketFinished() || !TimeUtils::HasPassed(Kept().LastRVMarketPopupTime, pause)) return false;
    Kept().LastRVMarketPopupTime = CommonUtils::GetCurTime();
    return true;
}

// ---- Its days ----

// Each place goes on to its next offers; the last ones come every day.
void AdSubSystem::UpdateRVMarket() {
    StorageAdData& saved = Kept();
    // Lets one call through for each market day; the time stored at the end closes the way for the
    // others. While the market is shut the days don't move on.
    if (!IsRVMarketOpen() || !IsOver(saved.RVMarketActivateTime)) return;
    for (int place = 0; place < RVMarketPlaces; ++place) {
        // A stored 0 and nothing stored differ: the first goes on to 1, the second begins at 0.
        const bool isFirstDay = !saved.RVMarketPosIndex.Contains(place);
        // Three days run 0, 1, 2, 2 and so on. A place without any stays at 0 instead of falling
        // to -1.
        const int last = std::max(int(DaysAt(place).size()) - 1, 0);
        saved.RVMarketPosIndex.Set(place,
                                   isFirstDay ? 0 : std::min(saved.RVMarketPosIndex.Get(place) + 1, last));
    }
    saved.RVMarketClaimData.Clear();
    saved.RVMarketAdCount.Clear();
    saved.RVMarketActivateTime = CommonUtils::GetCurTime();
}

// With the day's time at 0 and no indexes left, the next UpdateRVMarket of an open market starts
// each place at its first offers.
void AdSubSystem::ResetRVMarket() {
    StorageAdData& saved = Kept();
    saved.RVMarketActivateTime = 0;
    saved.RVMarketAdCount.Clear();
    saved.RVMarketClaimData.Clear();
    saved.RVMarketPosIndex.Clear();
    saved.LastRVMarketPopupTime = 0;
}

std::string AdSubSystem::GetRVMarketLeftTimeString() {
    const std::int64_t day = Kept().RVMarketActivateTime;
    // The day has ended but UpdateRVMarket hasn't begun the next, so there is no time to count
    // down.
    if (IsOver(day)) return "--:--";
    return TimeSpanExtensions::GetCountdownString(CommonUtils::TimeDiffToNextClock(day, firstHour) / 1000);
}

// ---- Its offers ----

std::optional<AdSubSystem::RVMarketItem> AdSubSystem::GetRVMarketItem(int place) {
    const std::vector<int> offers = OffersAt(place);
    if (offers.empty()) return {};
    const int claimed = Kept().RVMarketClaimData.Get(place);
    // After the last offer has been claimed it stays on show: with three offers and three claims
    // this is index 2, and the item is marked as finished below.
    const std::size_t shown = std::min(std::size_t(claimed), offers.size() - 1);
    const RVMarketBonusDataJson* offer = Table().GetRVMarketBonus(offers[shown]);
    // An offer that the bonus table doesn't know leaves the place empty, just as having no offers
    // does.
    if (!offer) return {};
    return RVMarketItem{place, *offer, Kept().RVMarketAdCount.Get(place), claimed >= int(offers.size())};
}

bool AdSubSystem::RVMarketItemWatched(const RVMarketItem& item) {
    StorageAdData& saved = Kept();
    // For an offer of three videos the first two store 1 and 2 and return false. The third stores
    // 0, so that the next offer starts from none, adds a claim and gives the rewards.
    const int videos = saved.RVMarketAdCount.Get(item.place) + 1;
    const bool isEarned = videos >= item.offer.ad_count;
    saved.RVMarketAdCount.Set(item.place, isEarned ? 0 : videos);
    if (!isEarned) return false;
    // From here on GetRVMarketItem would find the following offer, so the rewards come from the
    // item that was passed in.
    saved.RVMarketClaimData.Set(item.place, saved.RVMarketClaimData.Get(item.place) + 1);
    std::vector<ResData> rewards;
    for (const auto& [id, amount] : item.offer.Rewards()) rewards.push_back(RewardOf(id, amount));
    UserData::Instance().Give(rewards, {ITEM_CHANGE_REASON_RVMARKET});
    return true;
}
