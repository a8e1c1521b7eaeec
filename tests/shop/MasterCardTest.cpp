/*
 * Checks the paid card that takes advertising away for some days, the coins it adds to wins, and
 * the shop coupons, by moving the clock. The fixture fills one row of settings and sets noon of 1
 * March 2027; the tests then give a card or coupons, turn the clock forward or back, and ask
 * again. What has ended is dealt with when CheckMasterCard or UpdateShopCoupon runs, so the tests
 * call these after Wait and before they look.
 */
#include <gtest/gtest.h>

#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "engine/time/Clock.h"
#include "shop/IapDataConfigManager.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/CoinModel.h"
#include "storage/resources/UserData.h"
#include "support/Global.h"
#include "support/Saves.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "util/CommonUtils.h"
#include "util/DateTime.h"

namespace {

constexpr std::int64_t second = 1000, hour = 3600 * second, day = 24 * hour;

// A player with the coupons and the card of a store, and a clock that a test turns on.
class MasterCardTest : public SaveTest {
protected:
    MasterCardTest() {
        Start();
        auto& settings = AdDataConfigManager::Instance().table.global.emplace_back();
        settings.ShopCouponExpireTipTimeAtShop = 3600;
        settings.ShopCouponExpireTipTimeAtLobby = 3600;
        settings.ShopCouponExpireTipCDAtLobby = 600;
        settings.LevelCoinAddByMasterCard = 20;
        settings.LevelCoinAddCountPerDay = 3;
        settings.MasterCardExpireTipDay = 2;
        settings.MasterCardExpireTipCD = 600;
        SetHour(1, 12);
    }
    ~MasterCardTest() override { AdDataConfigManager::Instance().table = {}; }

    // That hour of a day, by the player's own clock.
    static void SetHour(int date, int hours) {
        // DateTime counts in the player's local time while the wall clock is set in UTC, so the
        // difference is taken off. For a player two hours ahead of UTC, 12:00 is set as 10:00.
        const std::int64_t away = CommonUtils::GetCurTime() - CommonUtils::GetUTCTime();
        Clock::SetWallTime(DateTime(2027, 3, date).Milliseconds() + hours * hour - away);
    }
    static void Wait(std::int64_t milliseconds) {
        Clock::SetWallTime(CommonUtils::GetUTCTime() + milliseconds);
    }
    static StorageIAP& Record() { return Manager().GetStorage<StorageMain>()->IAPData; }

    Global<PurchaseSubSystem> shop_;

private:
    Global<AdSubSystem> ads_;
    Global<UserData> purse_;
    Global<InGameLevelSubSystem> levels_;
};

TEST_F(MasterCardTest, SaysHowLongItRuns) {
    // Parts of a second are dropped first, and the form changes above a limit, not at it: 3600
    // seconds give "60:00" and 3601 give "01h00m"; 86,400 give "24h00m" and 86,401 give "2D". The
    // days are the whole ones left plus one, so exactly 24 hours count as 2. The tip shows from
    // MasterCardExpireTipDay, 2, downwards, but not once the card has ended.
    const struct {
        std::int64_t left;
        const char* text;
        int days;
        bool endsSoon;
    } cases[] = {{day + 1000 * second, "2D", 2, true},
                 {day + second, "2D", 2, true},
                 {day + second - 1, "24h00m", 2, true},
                 {day, "24h00m", 2, true},
                 {hour + second, "01h00m", 1, true},
                 {hour + second - 1, "60:00", 1, true},
                 {59 * second, "00:59", 1, true},
                 {1, "00:00", 1, true},
                 {-1, "--:--", 0, false},
                 {3 * day, "4D", 4, false}};
    for (const auto& [left, text, days, endsSoon] : cases) {
        Record().MastercardEndTime = CommonUtils::GetUTCTime() + left;
        EXPECT_EQ(shop_.GetMasterCardCountDownTimeString(), text) << left;
        EXPECT_EQ(shop_.GetMasterCardExpireTimeByDay(), days) << left;
        EXPECT_EQ(shop_.ShowMasterCardExpireTip(), endsSoon) << left;
    }
}

TEST_F(MasterCardTest, LastsLongerWhileItRunsAndTakesAdvertisingAwayAsLong) {
    const auto left = [] { return Record().MastercardEndTime - CommonUtils::GetUTCTime(); };
    const auto hasNoAds = [] { return UserData::Instance().GetRes(ResourceId::RemoveAd) == 1; };
    shop_.GiveMasterCard(2, 0, 0);
    shop_.GiveMasterCard(7, 3, 3600);
    // The first card still runs, so the second is added to its end: 2 + 7 days.
    EXPECT_EQ(left(), 9 * day);
    EXPECT_EQ(shop_.ShopCouponCount(), 3);
    Wait(9 * day);
    shop_.CheckMasterCard();
    EXPECT_TRUE(hasNoAds()) << "it ends after this moment";
    Wait(1);
    shop_.CheckMasterCard();
    EXPECT_FALSE(hasNoAds());
    Wait(-day);
    shop_.CheckMasterCard();
    EXPECT_TRUE(hasNoAds()) << "his clock was wrong";
    Wait(day);
    shop_.CheckMasterCard();
    // The old card ended a millisecond ago, so the new one counts from now. Added to the old end,
    // it would fall a millisecond short of 7 days.
    shop_.GiveMasterCard(7, 0, 0);
    EXPECT_EQ(left(), 7 * day);

    files["Configs/Home/iapdata"] = R"({"all": [{"id": 1, "product_id": "calm", "bundleItemList": [700],
                                                 "bundleItemCountList": [1]}]})";
    IapDataConfigManager::Instance().InitConfigs();
    Record().IAPRecords.Add()->ProductID = "calm";
    // The card's 7 days are over by then, so the recorded purchase alone keeps advertising away.
    Wait(8 * day);
    shop_.CheckMasterCard();
    EXPECT_TRUE(hasNoAds()) << "he has bought that for good";
}

TEST_F(MasterCardTest, CoinsComeForSomeWinsOfADayThatEndsAtNight) {
    // The number returned is how many paid wins the day still had, this one included; 0 means that
    // no coins were given.
    const auto win = [this] {
        return shop_.ShouldGiveMasterCardCoin() ? shop_.GiveMasterCardLevelCoin() : 0;
    };
    EXPECT_EQ(win(), 0) << "without a card";
    shop_.GiveMasterCard(7, 0, 0);
    // The count of 3 starts afresh between 2:00 and 3:00: the win at 2:00 on the 2nd takes the
    // last one of the day before, and the win at 3:00 is again the first of three. Setting the
    // clock back from the 6th to the 4th starts a new count too.
    const struct {
        int date, hour, left;
    } wins[] = {{1, 23, 3}, {1, 23, 2}, {2, 2, 1}, {2, 2, 0}, {2, 3, 3}, {2, 12, 2}, {3, 2, 1},
                {3, 4, 3},  {6, 9, 3},  {6, 9, 2}, {6, 9, 1}, {6, 9, 0}, {4, 9, 3}};  // The clock was ahead.
    const int before = CoinModel::Instance().CoinNumber();
    for (const auto& [date, hours, expected] : wins) {
        SetHour(date, hours);
        EXPECT_EQ(win(), expected) << date << ". at " << hours;
    }
    // Of the 13 wins two find the count used up; the other 11 pay LevelCoinAddByMasterCard, 20
    // coins.
    EXPECT_EQ(CoinModel::Instance().CoinNumber() - before, 11 * 20);
}

TEST_F(MasterCardTest, TheCouponThatEndsFirstIsSpentFirst) {
    EXPECT_EQ(shop_.GetShopCouponMinExpireTime(), "--:--");
    EXPECT_FALSE(shop_.ShouldShowLobbyCouponNearExpired());
    shop_.AddShopCoupon(1, 10'000);
    shop_.AddShopCoupon(2, 3000);
    EXPECT_EQ(shop_.GetShopCouponMinExpireTime(), "50:00");
    EXPECT_TRUE(shop_.IsShopCouponNearExpired());
    shop_.CostShopCoupon();
    EXPECT_EQ(shop_.GetShopCouponMinExpireTime(), "50:00") << "there were two of them";

    EXPECT_TRUE(shop_.ShouldShowLobbyCouponNearExpired());
    // A yes starts the pause of 600 seconds by itself, so the same question at the same moment now
    // gets a no.
    EXPECT_FALSE(shop_.ShouldShowLobbyCouponNearExpired()) << "only once in a while";
    Wait(600 * second);
    EXPECT_TRUE(shop_.ShouldShowLobbyCouponNearExpired());

    // With the 600 seconds before, this is a millisecond past 3000. The ended coupon is still
    // counted until UpdateShopCoupon runs; the other has nearly 7000 seconds left, more than the
    // 3600 of the tip.
    Wait(2400 * second + 1);
    EXPECT_EQ(shop_.ShopCouponCount(), 2);
    shop_.UpdateShopCoupon();
    EXPECT_EQ(shop_.ShopCouponCount(), 1);
    EXPECT_FALSE(shop_.IsShopCouponNearExpired());

    Wait(365 * day);
    shop_.UpdateShopCoupon();
    EXPECT_FALSE(shop_.HasShopCoupon());
    // The coupon has to stay in the record after its end, or it couldn't come back with the right
    // time.
    Wait(-365 * day);
    shop_.UpdateShopCoupon();
    EXPECT_EQ(shop_.ShopCouponCount(), 1) << "his clock was wrong";
}

}  // namespace
