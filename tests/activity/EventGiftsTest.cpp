/*
 * Tests what the events sell and give away: how many gifts a day allows, whether a pack is worth
 * its crossed-out price, and what happens to a payment that comes late. EventGiftsTest works on
 * the save and the configs with a clock set by the test, and without a home. TwoEventsTest needs
 * the whole home, because there two events are open at once and each window has to find its own.
 */
#include "activity/events/EventGifts.h"

#include <gtest/gtest.h>

#include <string>
#include <utility>
#include <vector>

#include "activity/ActivityDataManager.h"
#include "activity/ActivitySchedule.h"
#include "activity/ActivitySubSystem.h"
#include "activity/events/RoomActivity.h"
#include "ads/AdDataConfigManager.h"
#include "ads/formats/ActivityControlRow.h"
#include "config/tables/MainDataConfigManager.h"
#include "engine/data/Resources.h"
#include "engine/time/Clock.h"
#include "shop/Delivery.h"
#include "shop/IapDataConfigManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/UserData.h"
#include "support/EventHome.h"
#include "support/Global.h"
#include "support/Saves.h"
#include "ui/UIManager.h"

namespace {

class EventGiftsTest : public SaveTest {
protected:
    // The folder has to be set before the tables are loaded from it, and Restart() follows when
    // they are ready.
    EventGiftsTest() {
        Resources::SetFolder("build/pack.assets");
        MainDataConfigManager::Instance().InitConfigs();
        IapDataConfigManager::Instance().InitConfigs();
        AdDataConfigManager::Instance().InitConfigs();
        Restart();
    }
    // "10 23:30": a day of November, and the time.
    static void SetClock(const std::string& moment) {
        // Each stoi stops at the first character that is no digit, so \"10 23:30\" gives 10, 23
        // and 30. The fixed offsets 3 and 6 need two digits for the day and for the hour.
        Clock::SetWallTime(
            DateTime(2026, 11, std::stoi(moment), std::stoi(moment.substr(3)), std::stoi(moment.substr(6)))
                .ToUtc()
                .Milliseconds());
    }
    static StorageActivity& Saved() { return Manager().GetStorage<StorageMain>()->ActivityData; }

    Global<UserData> purse;
};

TEST_F(EventGiftsTest, SomeADayUntilAnHourOfTheNextOne) {
    using enum DailyLimit::Begins;
    const struct {
        DailyLimit::Begins begins;
        // From the first, the limit ends at the next day's five o'clock: one taken on the 10th at
        // 03:00 still counts at 05:30. From the last, nothing ends until the third is taken: two
        // from the 10th still count on the 14th, and all three come back on the 15th at 05:00.
        std::vector<std::pair<const char*, int>> takes;  // When he takes one, and how many there are then.
    } cases[] = {
        {WithFirst, {{"10 23:00", 3}, {"10 23:30", 2}, {"11 04:58", 1}, {"11 04:59", 0}, {"11 05:00", 3}}},
        {WithFirst, {{"10 03:00", 3}, {"10 05:30", 2}, {"11 05:00", 3}}},
        {WithLast, {{"10 12:00", 3}, {"10 13:00", 2}, {"14 12:00", 1}, {"15 04:59", 0}, {"15 05:00", 3}}},
        // The clock was ahead, and is right again.
        {WithFirst, {{"25 12:00", 3}, {"10 12:00", 3}}},
        {WithLast, {{"25 12:00", 3}, {"25 12:00", 2}, {"25 12:00", 1}, {"10 12:00", 3}}},
    };
    for (const auto& [begins, takes] : cases) {
        StorageActivityEaster2022& saved = Saved().Easter2022;
        // The limit keeps its moment and its count in the save, so each case has to start from an
        // empty record.
        saved.Clear();
        // Three at a time, with the day beginning at five.
        DailyLimit limit{saved.LastWatchRightGift, saved.CurDayWatchCount, 3, 5, begins};
        for (const auto& [moment, left] : takes) {
            SCOPED_TRACE(std::string(moment) +
                         (begins == WithFirst ? ", from the first" : ", from the last"));
            SetClock(moment);
            EXPECT_EQ(limit.Left(), left);
            // He takes one only while there is one; the looks at 04:59 find none and change
            // nothing.
            if (left > 0) limit.Count();
        }
    }
}

// At Thanksgiving twice the price is crossed out beside what the cart costs.
TEST_F(EventGiftsTest, TheCartHoldsWhatTheCrossedOutPriceWouldBuy) {
    const EventGifts gifts(ActivityType::ThanksGiving2021);
    ActivityDataManager::Instance().InitConfigs();
    const auto priceOf = [](int product) {
        return IapDataConfigManager::Instance().GetPurchaseItem(product)->priceInUSD;
    };
    constexpr int diamonds = 1;
    ResData pack = IapDataConfigManager::Instance().GetPurchaseItem(diamonds)->rewards.front();
    // The price of one diamond, from the pack that sells them: 100 for 2 dollars, say, would make
    // it 0.02.
    const double diamond = priceOf(diamonds) / pack.num.Num();
    // The event's own coin has its price from the left offer, which is taken to be worth what it
    // costs.
    const double pumpkin =
        priceOf(gifts.Product(EventGifts::Left)) / gifts.Goods(EventGifts::Left).front().num.Num();
    double worth = 0;
    for (ResData& each : gifts.Goods(EventGifts::Center)) {
        const auto id = ResourceId(each.id);
        // A prop is worth the diamonds it costs in the game. Whatever is neither the event's coin
        // nor a prop counts as one diamond apiece.
        const double one = id == ResourceId::ThanksGivingCoin ? pumpkin
                           : IsProp(id)
                               ? MainDataConfigManager::Instance().GetBoost(each.id)->costAmount * diamond
                               : diamond;
        worth += each.num.Num() * one;
    }
    EXPECT_GE(worth, 2 * priceOf(gifts.Product(EventGifts::Center)));
}

// He has paid, and the payment arrives when all is over: he gets what was on offer then, and two days for it.
TEST_F(EventGiftsTest, APaymentThatComesTooLateOpensTheEventOnceMore) {
    constexpr int product = 42;
    const EventGifts gifts(ActivityType::ThanksGiving2021);
    SetClock("20 12:00");
    const PurchaseItem& offer = *IapDataConfigManager::Instance().GetPurchaseItem(product);
    // Sent through text and back, as a delivery has to be when it waits in the save for its
    // payment.
    Delivery delivery = Delivery::Parse(Delivery::Of(offer).ToText());
    const auto opening = Saved().ActivityOpenStates.GetOrAdd(int(ActivityType::ThanksGiving2021));
    opening->OpenDate = "2026-11-5";
    opening->EndDate = "2026-11-29";

    // One day after the event has ended.
    SetClock("30 12:00");
    delivery.Give(offer);
    for (ResData each : gifts.Goods(EventGifts::Center))
        EXPECT_GE(purse.GetRes(ResourceId(each.id)), each.num.Num()) << each.id;
    // Two days from the 30th of November, not from the old end on the 29th.
    EXPECT_EQ(opening->EndDate.Get(), "2026-12-2");
    EXPECT_EQ(gifts.Limit(EventGifts::Center).Left(), 1);
    // The moved end has to reach the schedule as well: by the saved dates exactly one event is to
    // be opened now.
    EXPECT_EQ(EventsToOpen(AdDataConfigManager::Instance().table.activitycontrol, Saved().ActivityOpenStates,
                           DateTime::Now(), 30)
                  .size(),
              1u);

    // One that was paid before the last update of the game still has its older form.
    const int coins = purse.GetRes(ResourceId::Coin);
    // Goods and amounts are lists side by side: the first of the goods comes with the first
    // amount, here 70 coins.
    const std::string older = "{\"event\":" + std::to_string(int(ActivityType::ThanksGiving2021)) +
                              ",\"place\":0,\"goods\":[201],\"amounts\":[70]}";
    Delivery{"EventGift", older}.Give(offer);
    EXPECT_EQ(purse.GetRes(ResourceId::Coin), coins + 70);
}

// Then Thanksgiving can be open beside Christmas, and comes first in the schedule.
class TwoEventsTest : public EventTest {
protected:
    // The base has already started the events for this date. The saved dates keep Thanksgiving
    // open until the 12th, and take effect when the subsystem is started once more.
    TwoEventsTest() : EventTest({2026, 12, 10, 12}) {
        const auto opening =
            StorageManager::Instance().GetStorage<StorageMain>()->ActivityData.ActivityOpenStates.GetOrAdd(
                int(ActivityType::ThanksGiving2021));
        opening->OpenDate = "2026-11-5";
        opening->EndDate = "2026-12-12";
        ActivitySubSystem::Instance().Init();
    }
    // Null both when the event is not open and when it has no room, so callers have to check.
    static RoomActivity* Find(ActivityType type) {
        return dynamic_cast<RoomActivity*>(ActivitySubSystem::Instance().GetActivity(type));
    }
    static bool IsReady(ActivityType type) { return Find(type) && Find(type)->IsRoomReady(); }
};

TEST_F(TwoEventsTest, EachWindowLeadsToItsOwn) {
    using enum ActivityType;
    const char *gifts = "Christmas/UIChristmasGift", *invitation = "Christmas/UIChristmasBegin";
    // Both have to be ready first, or the right window could open merely because the other event
    // was not there yet.
    ASSERT_TRUE(Comes([] { return IsReady(ThanksGiving2021) && IsReady(Christmas2021); }));
    // The resource decides here, not the schedule: Christmas bells have to lead to the Christmas
    // gifts.
    RoomActivity::OfferMore(ResourceId::ChristmastBell);
    EXPECT_TRUE(UIManager::Instance().GetOpenedWindowByPath(gifts));
    UIManager::Instance().CloseWindow(gifts, true);
    UIManager::Instance().OpenActivityWindow(invitation);
    Play(1);
    ASSERT_TRUE(Press(invitation, "Root/OKButton"));
    // The button, too, has to enter the room of the event whose invitation it stands on.
    EXPECT_TRUE(Comes([] { return Find(Christmas2021)->CurrentRoom() != nullptr; }));
}

}  // namespace
