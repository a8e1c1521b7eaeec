/*
 * Keeps the player's coupons and his card as end times in the saved StorageIAP record, and
 * registers the rules by which a card is sold and a coupon is used. A purchase or enough watched
 * videos leads to GiveMasterCard, which lengthens the card, adds coupons and sets RemoveAd.
 * UpdateShopCoupon and CheckMasterCard compare the saved times with the clock and carry out what
 * has changed. ShouldGiveMasterCardCoin has to be asked before GiveMasterCardLevelCoin, since it
 * is what begins a new day's count.
 */
#include <algorithm>
#include <functional>
#include <iterator>
#include <limits>

#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "shop/IapDataConfigManager.h"
#include "shop/PurchaseSubSystem.h"
#include "shop/windows/UIGetRewardMasterController.h"
#include "shop/windows/UIMasterCardRewardController.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "util/CommonUtils.h"
#include "util/TimeUtils.h"

namespace {

// Times are in milliseconds. The 64-bit type also matters for products: 30 * day is 2,592,000,000,
// more than a 32-bit int holds.
constexpr std::int64_t second = 1000, day = 86'400 * second;

StorageIAP& Record() { return StorageManager::Instance().GetStorage<StorageMain>()->IAPData; }
const AdGlobalDataJson& Settings() { return AdDataConfigManager::Instance().GlobalData(); }
std::int64_t Now() { return CommonUtils::GetUTCTime(); }

// A product that the table doesn't know counts as not bought.
bool HasBought(int item) {
    const PurchaseItem* card = IapDataConfigManager::Instance().GetPurchaseItem(item);
    return card && PurchaseSubSystem::Instance().HasBoughtProduct(card->product_id);
}

// Whether the player has paid to be free of advertising for good, on this device or on another one.
bool HasBoughtNoAds() {
    return std::ranges::any_of(IapDataConfigManager::Instance().GetAllPurchaseItem(), [](const auto& item) {
        const auto& shop = PurchaseSubSystem::Instance();
        return item.ContainsReward(int(ResourceId::RemoveAd)) &&
               (shop.HasBoughtProduct(item.product_id) || shop.HoldsForGood(item));
    });
}

// Copies the entries before removing them, as they would be lost otherwise. The condition is asked
// twice for the same entry and must answer alike both times, or entries would be doubled or lost.
template <class F>
void Move(StorageList<std::int64_t>& from, StorageList<std::int64_t>& to, F isMoved) {
    std::vector<std::int64_t> moved;
    std::ranges::copy_if(from, std::back_inserter(moved), isMoved);
    if (moved.empty()) return;
    from.RemoveAll(isMoved);
    to.AddRange(moved);
}

// ---- What is sold with them ----

// A card, as the player buys it: its days.
struct Card {
    int days, coupons, couponTime;
};
// Whatever isn't "30" is read as the card of 7 days.
Card CardOf(const std::string& values) {
    const AdGlobalDataJson& settings = Settings();
    return values == "30" ? Card{30, settings.ShopCouponCount_30, settings.ShopCouponTime_30}
                          : Card{7, settings.ShopCouponCount_7, settings.ShopCouponTime_7};
}

const DeliveryRule cards{
    "Card",
    {.give =
         [](const PurchaseItem&, const std::string& values) {
             const Card card = CardOf(values);
             PurchaseSubSystem::Instance().GiveMasterCard(card.days, card.coupons, card.couponTime);
             // A card is no resource, so it adds nothing to the list of what was given.
             return std::vector<ResData>();
         },
     .show =
         [](const PurchaseItem&, const Delivery& delivery, Callback<> seen) {
             const Card card = CardOf(delivery.values);
             UIMasterCardRewardController::Show(card.days, card.coupons, std::move(seen));
         },
     .recognise = [](const PurchaseItem& product) -> std::optional<std::string> {
         const AdGlobalDataJson& settings = Settings();
         // Two products lead to each card, so what is passed on is the number of days, not the
         // product.
         if (product.id == settings.MasterCard_7_Days_PurchaseItem ||
             product.id == settings.MasterCard_7_Days_First)
             return "7";
         if (product.id == settings.MasterCard_30_Days_PurchaseItem ||
             product.id == settings.MasterCard_30_Days_First)
             return "30";
         return std::nullopt;
     }}};

// Diamonds bought with a coupon. It was good when the player paid, so it counts even if it has ended.
const DeliveryRule coupons{
    "Coupon",
    {.give =
         [](const PurchaseItem& product, const std::string&) {
             // Does nothing when no coupon is left; the diamonds below don't depend on it.
             PurchaseSubSystem::Instance().CostShopCoupon();
             return UserData::Instance().Give(
                 {RewardOf(ResourceId::Diamond, product.shopCouponDiamond)},
                 {BiEventRovanti::ITEM_CHANGE_REASON_IAP, product.product_id, "ShopCoupon"});
         },
     .show =
         [](const PurchaseItem& product, const Delivery&, Callback<> seen) {
             // The first reward is taken for the diamonds, so a product with several has to name
             // them first.
             const ResData diamonds = product.rewards.empty() ? ResData() : product.rewards.front();
             UIGetRewardMasterController::Show(diamonds.num.Num(), product.shopCouponDiamond,
                                               std::move(seen));
         }}};

}  // namespace

// ---- Coupons ----

void PurchaseSubSystem::AddShopCoupon(int count, int seconds) {
    // Coupons of one call share their end: 3 coupons for 3600 seconds add Now() + 3,600,000 three
    // times. A negative count becomes 0, as the cast to an unsigned size would turn it into a huge
    // one.
    Record().ShopCoupons.AddRange(std::vector(std::size_t(std::max(count, 0)), Now() + seconds * second));
}

// The player has paid for his coupons: by a clock that is wrong now, or was, none of them is lost.
void PurchaseSubSystem::UpdateShopCoupon() {
    constexpr int mostEnded = 50;
    auto &good = Record().ShopCoupons, &ended = Record().EndedShopCoupons;
    // The clock is read once, so both moves judge by the same moment. A coupon that ends exactly
    // now is still good.
    const auto hasEnded = [now = Now()](std::int64_t end) { return end < now; };
    Move(good, ended, hasEnded);
    // Brings back coupons that the present clock finds good again. At 100, good {90, 150} and
    // ended {120, 80} become good {150, 120} and ended {80, 90}.
    Move(ended, good, std::not_fn(hasEnded));
    // Drops from the front, where the entries stand that were moved here first: of 53, the first 3
    // go.
    if (ended.Count() > mostEnded) ended.RemoveRange(0, ended.Count() - mostEnded);
}

void PurchaseSubSystem::CostShopCoupon() {
    // The coupon that ends first is used up first.
    if (HasShopCoupon()) Record().ShopCoupons.Remove(GetMinShopCouponTime());
}

int PurchaseSubSystem::ShopCouponCount() const { return Record().ShopCoupons.Count(); }

std::int64_t PurchaseSubSystem::GetMinShopCouponTime() const {
    // This is also the answer when there are no coupons, so callers have to ask HasShopCoupon as
    // well.
    std::int64_t first = std::numeric_limits<std::int64_t>::max();
    for (const std::int64_t end : Record().ShopCoupons) first = std::min(first, end);
    return first;
}

std::string PurchaseSubSystem::GetShopCouponMinExpireTime() const {
    const std::int64_t left = GetMinShopCouponTime() - Now();
    // A coupon that has ended but hasn't been moved away yet gives a negative rest, which is shown
    // as dashes.
    return HasShopCoupon() && left >= 0 ? CommonUtils::ConvertMSDiff2Time(left) : "--:--";
}

bool PurchaseSubSystem::IsShopCouponNearExpired() const {
    return HasShopCoupon() &&
           GetMinShopCouponTime() - Now() <= Settings().ShopCouponExpireTipTimeAtShop * second;
}

bool PurchaseSubSystem::ShouldShowLobbyCouponNearExpired() {
    // TakeTurn stands last, so the saved time of the last tip comes into play only when a coupon
    // is near its end.
    return HasShopCoupon() &&
           GetMinShopCouponTime() - Now() <= Settings().ShopCouponExpireTipTimeAtLobby * second &&
           TimeUtils::TakeTurn(Record().LastTipCouponExpireInLobby, Settings().ShopCouponExpireTipCDAtLobby);
}

// ---- The card ----

bool PurchaseSubSystem::HasMasterCard() const {
    return AdDataConfigManager::Instance().GetControlData().has_mastercard == 1;
}
bool PurchaseSubSystem::IsGlobalShowMasterCardAtLobby() const { return Settings().ShowMasterCardFunc == 1; }

bool PurchaseSubSystem::IsMasterCardUser() { return Record().MastercardEndTime >= Now(); }

// The card sets RemoveAd too, so while the saved state says that a card runs, the resource alone
// proves nothing and a lasting purchase has to be found.
bool PurchaseSubSystem::IsFreeOfAdsForGood() const {
    return UserData::Instance().GetRes(ResourceId::RemoveAd) > 0 &&
           (!Record().LastMasterCardState || HasBoughtNoAds());
}

void PurchaseSubSystem::GiveMasterCard(int days, int coupon_count, int coupon_time) {
    ExtendMasterCardTime(days);
    AddShopCoupon(coupon_count, coupon_time);
    // Set and not added: a second card leaves it at 1, and one 0 in CheckMasterCard takes it away.
    UserData::Instance().SetRes(ResourceId::RemoveAd, 1);
}

void PurchaseSubSystem::ExtendMasterCardTime(int days) {
    StorageIAP& saved = Record();
    // A running card is lengthened from its end, so no paid time is lost: 2 days left and 7 new
    // ones make 9. An ended one begins again from now.
    if (IsMasterCardUser()) {
        saved.MastercardEndTime = saved.MastercardEndTime + days * day;
        return;
    }
    saved.MastercardEndTime = Now() + days * day;
    // Noted here, so that the next CheckMasterCard doesn't take the new card for a change.
    saved.LastMasterCardState = true;
    AdSubSystem::Instance().ResetRVMarket();
}

void PurchaseSubSystem::CountMasterCardVideo() {
    auto& watched = StorageManager::Instance().GetStorage<StorageMain>()->AdData.MasterCardRVWatchCount;
    watched += 1;
    if (watched < Settings().RVMasterCardCount) return;
    // Subtracted and not set to 0, so videos beyond the needed number count towards the next day:
    // 5 watched with 3 needed leave 2.
    watched -= Settings().RVMasterCardCount;
    GiveMasterCard(1, Settings().ShopCouponCount_RV, Settings().ShopCouponTime_RV);
}

void PurchaseSubSystem::CheckMasterCard() {
    const bool runs = IsMasterCardUser();
    // Acts only when the card has begun or ended since the last look, so it can be called often.
    if (Record().LastMasterCardState == runs) return;
    // Saved before the calls below, so that IsFreeOfAdsForGood already goes by the new state in
    // them.
    Record().LastMasterCardState = runs;
    if (runs) return UserData::Instance().SetRes(ResourceId::RemoveAd, 1);  // The player's clock was wrong.
    AdSubSystem::Instance().ResetRVMarket();
    // Ads come back with the card's end, except for a player who has paid to be free of them for
    // good.
    if (!HasBoughtNoAds()) UserData::Instance().SetRes(ResourceId::RemoveAd, 0);
    RestorePurchaseItems(false);  // The store may know of a purchase that this device doesn't.
}

// Asks for the product MasterCard_7_Days_First alone; the same card bought as the other product
// doesn't count. The method for 30 days does likewise.
bool PurchaseSubSystem::HasBought7DaysMasterCard() const {
    return HasBought(Settings().MasterCard_7_Days_First);
}
bool PurchaseSubSystem::HasBought30DaysMasterCard() const {
    return HasBought(Settings().MasterCard_30_Days_First);
}

std::string PurchaseSubSystem::GetMasterCardCountDownTimeString() {
    return IsMasterCardUser() ? CommonUtils::ConvertMSDiff2Time(Record().MastercardEndTime - Now()) : "--:--";
}

int PurchaseSubSystem::GetMasterCardExpireTimeByDay() {
    // A day that has begun counts as whole: 1 hour left gives 1, and 25 hours give 2.
    return IsMasterCardUser() ? int((Record().MastercardEndTime - Now()) / day + 1) : 0;
}

bool PurchaseSubSystem::ShowMasterCardExpireTip() {
    return IsMasterCardUser() &&
           Record().MastercardEndTime - Now() <= Settings().MasterCardExpireTipDay * day;
}

// Answers true when the pause is over, and by that begins the next one. So it should be asked only
// when the tip will really be shown.
bool PurchaseSubSystem::IsInMasterCardExpireTipCD() {
    const std::int64_t pause = Settings().MasterCardExpireTipCD * second;
    auto& next = Record().LastMastercardExpireTipAtLobbyTime;
    // The record holds when the next tip is due, so the pause began at next - pause: due at 5000
    // with a pause of 1000, it began at 4000.
    if (!TimeUtils::HasPassed(next - pause, pause, Now())) return false;
    next = Now() + pause;
    return true;
}

// The card's day begins with the first coins, and ends at three in the next night.
bool PurchaseSubSystem::ShouldGiveMasterCardCoin() {
    constexpr int night = 3;
    if (!IsMasterCardUser()) return false;
    StorageIAP& saved = Record();
    // The question itself clears the count once the night has passed; nothing else here does.
    if (CommonUtils::IsTimeOverNextClock(saved.LastBeginMasterCardLevelCoinTime, night))
        saved.MasterCardLevelCoinCount = 0;
    return saved.MasterCardLevelCoinCount < Settings().LevelCoinAddCountPerDay;
}

int PurchaseSubSystem::GiveMasterCardLevelCoin() {
    StorageIAP& saved = Record();
    const int before = saved.MasterCardLevelCoinCount;
    // Only a count of 0 marks the start of a day, so later coins don't push its end back.
    if (before == 0) saved.LastBeginMasterCardLevelCoinTime = CommonUtils::GetCurTime();
    saved.MasterCardLevelCoinCount = before + 1;
    UserData::Instance().Give({RewardOf(ResourceId::Coin, Settings().LevelCoinAddByMasterCard)},
                              {BiEventRovanti::ITEM_CHANGE__REASON_MASTERCARD,
                               std::to_string(InGameLevelSubSystem::Instance().GetPassedLevelCount())});
    // What was left for the day, with the coins just given included: of 10 a day, the first call
    // answers 10 and the tenth 1. The limit isn't checked here.
    return Settings().LevelCoinAddCountPerDay - before;
}
