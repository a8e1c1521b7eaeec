/*
 * Keeps three saved counts for each place: its day, the offers taken that day, and the videos
 * watched towards the next one. Update moves the day on and clears the other two, Watch turns
 * enough videos into a taken offer, and OfferAt reads from day and taken offers what is there now.
 */
#include "ads/RVMarketRules.h"

#include <algorithm>

#include "ads/formats/VideoShopRows.h"
#include "storage/records/StorageAdData.h"
#include "util/CommonUtils.h"

std::int64_t RVMarketRules::TimeLeft() const {
    constexpr int firstHour = 3;
    const auto begin = DateTime::FromMilliseconds(saved_.RVMarketActivateTime);
    // A start that lies ahead of now means the clock was set back: 0 lets Update begin a new day
    // at once.
    return begin.Milliseconds() > now_ ? 0 : CommonUtils::TimeOnNextClock(begin, firstHour) - now_;
}

void RVMarketRules::Update() {
    if (TimeLeft() > 0) return;
    for (int place = 0; place < int(RVMarketPos::End); ++place) {
        // A new place goes from -1 to day 0. With three days, day 2 stays 2; with none, last is -1
        // and the outer max gives 0.
        const int next = saved_.RVMarketPosIndex.Get(place, -1) + 1, last = int(daysAt_(place).size()) - 1;
        saved_.RVMarketPosIndex.Set(place, std::max(std::min(next, last), 0));
    }
    saved_.RVMarketClaimData.Clear();
    saved_.RVMarketAdCount.Clear();
    saved_.RVMarketActivateTime = now_;
}

// Tables may have fewer days than the player has seen.
std::optional<RVMarketRules::Offer> RVMarketRules::OfferAt(int place) const {
    const auto days = daysAt_(place);
    if (days.empty()) return {};
    const auto& today = days[std::min(std::size_t(saved_.RVMarketPosIndex.Get(place)), days.size() - 1)];
    if (today.empty()) return {};
    const auto taken = std::size_t(saved_.RVMarketClaimData.Get(place));
    // Of three offers, 2 taken shows index 2, still open; 3 taken shows index 2 again, as taken.
    return Offer{today[std::min(taken, today.size() - 1)], taken >= today.size()};
}

bool RVMarketRules::Watch(int place, int price) {
    const int watched = saved_.RVMarketAdCount.Get(place) + 1;
    const bool isEarned = watched >= price;
    // At a price of 3 the counts go 1, 2, then back to 0, and the claim added below moves OfferAt
    // on.
    saved_.RVMarketAdCount.Set(place, isEarned ? 0 : watched);
    if (isEarned) saved_.RVMarketClaimData.Set(place, saved_.RVMarketClaimData.Get(place) + 1);
    return isEarned;
}
