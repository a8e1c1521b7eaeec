/*
 * Checks when an offer, a group of packs sold one after another, opens, moves to its next pack, is
 * shown and closes. The tests write a small shop table with Sell, let an occasion happen through
 * Try and read the outcome through Pack. The state lies in the player's record: OpeningPackGroup
 * holds what is open, OpenedPackgroup what has been, with its end and its purchases. Forget
 * empties both, so that many cases can start afresh within one test. Shop and Ads answer whether
 * he can pay or watch videos, and a test may change that while an offer is open.
 */
#include <gtest/gtest.h>

#include <utility>
#include <vector>

#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "shop/IapDataConfigManager.h"
#include "shop/PurchaseSubSystem.h"
#include "shop/packs/PackGroupSubSystem.h"
#include "storage/records/StorageM3Game.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/UserData.h"
#include "support/Day.h"
#include "support/Global.h"
#include "support/Saves.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "util/CommonUtils.h"
#include "util/DateTime.h"

using enum PackGroupOpenCond;

namespace {

constexpr std::int64_t hour = 3'600'000, day = 24 * hour;

class Shop : public Global<PurchaseSubSystem> {
public:
    bool HasStore() override { return hasStore; }
    bool hasStore = true;
};
class Ads : public Global<AdSubSystem> {
public:
    bool HasAds() override { return hasAds; }
    bool CanPlayRV(const std::string&) override { return hasAds; }
    bool hasAds = true;
};

// Pack 1 sells coins, 2 a life without advertising, 3 a week of it. The player's clock stands on a Thursday.
class PackGroupTest : public SaveTest {
protected:
    PackGroupTest() {
        Start();
        AdDataConfigManager::Instance().table.control = {{.platform = 200, .packGroupOpen = std::vector{1}}};
        SetDate({2027, 3, 4, 12});
    }

    ~PackGroupTest() override { AdDataConfigManager::Instance().table = {}; }

    // The text is pasted into group 1 before its closing brace, so it is a list of columns, and it
    // may also close the group and begin another. Packs 1 and 4 sell the same item, so the step
    // from one to the other shows in the pack's id and not in the product.
    static void Sell(const std::string& offer) {
        files["Configs/Home/iapdata"] =
            R"({"all": [{"id": 1, "product_id": "coins", "bundleItemList": [201], "bundleItemCountList": [5]},
                               {"id": 2, "product_id": "calm", "bundleItemList": [700], "bundleItemCountList": [1]},
                               {"id": 3, "product_id": "week", "bundleItemList": [701], "bundleItemCountList": [9]},
                               {"id": 4, "product_id": "air"}],
                       "pack": [{"id": 1, "shopItemId": 1}, {"id": 2, "shopItemId": 2}, {"id": 3, "shopItemId": 3},
                                {"id": 4, "shopItemId": 1}, {"id": 5, "shopItemId": 4}],
                       "packgroup": [{"id": 1, "buttonName": "ButtonGift", "existenceTime": 3600, )" +
            offer + "}]}";
        IapDataConfigManager::Instance().InitConfigs();
    }
    static const PackGroup& Offer() { return *IapDataConfigManager::Instance().GetPackGroup(1); }
    static void Wait(std::int64_t milliseconds) { SetDate(DateTime::Now().AddMilliseconds(milliseconds)); }
    static StorageShopPack& Kept() { return Manager().GetStorage<StorageMain>()->ShopPack; }
    static void Forget() {
        Kept().OpeningPackGroup.Clear();
        Kept().OpenedPackgroup.Clear();
    }

    // Whether the occasion opens the offer or moves it on.
    bool Try(PackGroupOpenCond occasion, int levels = 0) {
        // The count goes into the record as well as into the call, so the two agree whichever of
        // them a rule reads.
        Manager().GetStorage<StorageM3Game>()->PlayedLevelCount = levels;
        return offers.TryOpenPackGroup(occasion, levels);
    }
    // The pack on offer; 0 when there is none.
    int Pack() const { return offers.IsPackGroupIsOpening(1) ? offers.GetCurrentPack(1)->id : 0; }

    // Members are built in this order and destroyed in reverse, so the subsystems above are there
    // as long as offers is.
    Ads ads;
    Global<UserData> purse;
    Global<InGameLevelSubSystem> levels;
    Shop shop;
    Global<PackGroupSubSystem> offers;
};

TEST_F(PackGroupTest, OpensOnItsOccasion) {
    const DateTime thursday(2027, 3, 4, 12);
    // LevelPassCount wants a level from the list: 60 opens and 61 doesn't. LoopPassedCount wants a
    // multiple: with 50, the levels 100 and 0 open and 120 doesn't. OverLevelCountButNeverOpened
    // wants at least the number, and no earlier opening, however long ago.
    const struct {
        PackGroupOpenCond occasion;
        // Columns added to the offer. An unlockTime of 10 is an hour of the day: an offer that
        // ended eleven hours ago, late on the day before, opens at 10:00 and not at 9:59. One that
        // hasn't been open before stays shut on that occasion.
        const char* row;
        int levels;
        // A triggerLevel of [5, 8] means Friday at 8. On Friday 5 March, five days back is Sunday
        // 28 February, in the week before, and the offer opens; four days back is Monday 1 March,
        // in the same week, and it doesn't. On Friday 1 January one day is enough, because 31
        // December lies in another year.
        DateTime now;
        // The rest in repeatCD is in seconds and may be met exactly: an end one hour ago is enough
        // for 3600 and not for 3601. A negative value puts the end in the future, as after a clock
        // set back; such an offer opens rather than wait for that time to come round.
        std::int64_t ended;  // So long ago; 0 for never. It had been open for an hour.
        bool opens;
    } cases[] = {
        {LevelPassCount, R"("triggerLevel": [40, 60])", 60, thursday, 0, true},
        {LevelPassCount, R"("triggerLevel": [40, 60])", 61, thursday, 0, false},
        {LevelPassCount, R"("triggerLevel": [40], "repeatCD": 3600)", 40, thursday, hour, true},
        {LevelPassCount, R"("triggerLevel": [40], "repeatCD": 3601)", 40, thursday, hour, false},
        {LevelPassCount, R"("triggerLevel": [40], "repeatCD": 3601)", 40, thursday, -day, true},
        {LoopPassedCount, R"("triggerLevel": [50])", 100, thursday, 0, true},
        {LoopPassedCount, R"("triggerLevel": [50])", 120, thursday, 0, false},
        {LoopPassedCount, R"("triggerLevel": [50])", 0, thursday, 0, true},
        {FirstFail, "", 3, thursday, 0, true},
        {UnlockSinceLastOpenTime, R"("unlockTime": 10)", 3, thursday, 0, false},
        {UnlockSinceLastOpenTime, R"("unlockTime": 10)", 3, {2027, 3, 4, 9, 59}, 11 * hour, false},
        {UnlockSinceLastOpenTime, R"("unlockTime": 10)", 3, {2027, 3, 4, 10}, 11 * hour, true},
        {UnlockSinceLastOpenTime, R"("unlockTime": 10)", 3, {2027, 3, 4, 8}, -day, true},
        {OverLevelCountButNeverOpened, R"("triggerLevel": [40])", 40, thursday, 0, true},
        {OverLevelCountButNeverOpened, R"("triggerLevel": [40])", 39, thursday, 0, false},
        {OverLevelCountButNeverOpened, R"("triggerLevel": [40])", 50, thursday, 300 * day, false},
        {WeeklyTimeAfterUnlocked, R"("triggerLevel": [5, 8])", 3, {2027, 3, 5, 8}, 0, false},
        {WeeklyTimeAfterUnlocked, R"("triggerLevel": [5, 8])", 3, {2027, 3, 5, 8}, 5 * day, true},
        {WeeklyTimeAfterUnlocked, R"("triggerLevel": [5, 8])", 3, {2027, 3, 5, 8}, 4 * day, false},
        {WeeklyTimeAfterUnlocked, R"("triggerLevel": [5, 8])", 3, {2027, 3, 5, 7}, 5 * day, false},
        {WeeklyTimeAfterUnlocked, R"("triggerLevel": [5, 8])", 3, {2027, 3, 4, 8}, 5 * day, false},
        {WeeklyTimeAfterUnlocked, R"("triggerLevel": [5, 8])", 3, {2027, 1, 1, 8}, day, true},
        {WeeklyTimeAfterUnlocked, R"("triggerLevel": [5, 8])", 3, {2027, 3, 5, 8}, -day, true},
        {BuyPackGroup, "", 3, thursday, 0, false},  // That is looked for when one is bought.
        {LackOfDiamondAndNeverUnlocked, "", 3, thursday, 0, true},
        {LackOfDiamondAndNeverUnlocked, "", 3, thursday, 300 * day, false},
    };
    for (const auto& [occasion, row, levelsWon, now, ended, opens] : cases) {
        SCOPED_TRACE(std::string(row) + " " + std::to_string(levelsWon) + " " + now.Text("MM-dd HH:mm"));
        Forget();
        SetDate(now);
        // An empty row must not leave a comma behind, or the table would hold two in a row and not
        // be valid JSON.
        const std::string columns = std::string(row) + (*row ? ", " : "");
        Sell(columns + R"("content": [1], "openType": [)" + std::to_string(int(occasion)) + "]");
        // The earlier opening is written by hand, in the player's local time as GetCurTime gives
        // it.
        if (ended != 0) {
            const auto before = Kept().OpenedPackgroup.Add(1);
            before->EndTime = CommonUtils::GetCurTime() - ended;
            before->LastOpenTime = before->EndTime - hour;
        }
        EXPECT_EQ(Try(occasion, levelsWon), opens);
        EXPECT_EQ(Pack(), opens ? 1 : 0);
        EXPECT_EQ(offers.HasOpeningPackGroup(), opens);
    }
}

TEST_F(PackGroupTest, GoesOnWithAPurchaseOrAnotherLevelAndNotWithALook) {
    // The packs are walked by index from 0, so pack 1 stands at both ends of the list. Two things
    // move the group on here: a purchase, and a win that reaches 175.
    Sell(R"("content": [1, 4, 1], "openType": [1, 6], "triggerLevel": [100, 175], "repeatCD": 60)");
    EXPECT_TRUE(Try(LevelPassCount, 100));
    EXPECT_FALSE(Try(LevelPassCount, 100)) << "another look at the home";
    EXPECT_EQ(Pack(), 1);
    Wait(hour / 2);
    offers.PackGroupBought(1, 1);
    EXPECT_EQ(Pack(), 4);
    // The offer lasts 3600 seconds and half of them are gone; moving to pack 4 doesn't start them
    // again.
    EXPECT_EQ(offers.GetPackLeftTimeString(Offer()), "30:00") << "its time goes on";
    EXPECT_FALSE(Try(LevelPassCount, 100));
    EXPECT_TRUE(Try(LevelPassCount, 175));
    // Pack 1 is on offer again, so its id wouldn't tell the third place from the first; the index
    // does.
    EXPECT_EQ(Kept().OpeningPackGroup.Get(1)->CurPackIndex, 2);
    // Nothing follows the third pack, so buying it closes the group, and the record of past offers
    // holds both purchases.
    offers.PackGroupBought(1, 1);
    EXPECT_EQ(Pack(), 0);
    EXPECT_EQ(Kept().OpenedPackgroup.Get(1)->BoughtCount, 2);
    // The level fits, but repeatCD asks for 60 seconds and none has passed since the group closed.
    EXPECT_FALSE(Try(LevelPassCount, 175)) << "it rests";
}

TEST_F(PackGroupTest, WhatIsPaidLateCountsAndLeavesTheNextPackAlone) {
    Sell(R"("content": [1, 4], "openType": [1, 2], "triggerLevel": [7, 8], "maxBuy": 2)");
    Try(FirstFail);
    Wait(hour);
    offers.UpdateOpeningPackGroup();
    EXPECT_EQ(Pack(), 0);
    // The payment arrives when the offer's hour is over. It is counted, and the group doesn't open
    // again for it.
    offers.PackGroupBought(1, 1);
    EXPECT_TRUE(offers.IsPackGroupBought(1));
    EXPECT_EQ(Pack(), 0);
    // The offer comes back with level 7, and level 8 moves it from pack 1 to pack 4.
    Try(LevelPassCount, 7);
    Try(LevelPassCount, 8);
    // Pack 1 is paid again while pack 4 is on offer. The call names the pack that was bought, so
    // the group isn't moved past one that he hasn't bought.
    offers.PackGroupBought(1, 1);
    EXPECT_EQ(Pack(), 4);
    offers.ClosePackGroup(1);
    // Both late payments count, which makes two of a maxBuy of 2, so the occasion opens nothing
    // more.
    EXPECT_FALSE(Try(FirstFail)) << "he may buy two";
}

TEST_F(PackGroupTest, SaysHowLongItIsOpen) {
    // The group now has existenceTime twice, once from Sell; the later one, 26 hours, is what
    // counts.
    Sell(R"("content": [1], "openType": [2], "existenceTime": 93600)");
    EXPECT_EQ(offers.GetPackLeftTimeString(Offer()), "--:--");
    Try(FirstFail);
    // Above an hour the text is in hours and minutes, also beyond a day; from exactly an hour down
    // it is in minutes and seconds. 25 hours and 55 seconds after the opening leave 59:05. The
    // very end still reads "00:00", and a millisecond later there is no time to show.
    const std::pair<std::int64_t, const char*> moments[] = {
        {0, "26h00m"},        {24 * hour + hour / 2, "01h30m"},
        {25 * hour, "60:00"}, {25 * hour + 55'000, "59:05"},
        {26 * hour, "00:00"}, {26 * hour + 1, "--:--"}};
    for (const auto& [later, text] : moments) {
        // Counted from the opening and not from the row before, so the moments don't add up.
        SetDate(DateTime(2027, 3, 4, 12).AddMilliseconds(later));
        EXPECT_EQ(offers.GetPackLeftTimeString(Offer()), text) << later;
    }
}

// A server's table may have forgotten what its product brings.
TEST_F(PackGroupTest, WhatBringsNothingIsNoOffer) {
    // Pack 5 leads to item 4, which has no bundle lists.
    Sell(R"("content": [5], "openType": [2])");
    EXPECT_FALSE(Try(FirstFail));
}

// What can't be paid here doesn't exist, nor does a way out of advertising where there is none.
TEST_F(PackGroupTest, IsThereForThoseWhoCanUseIt) {
    // Coins need a store, or videos if the offer has an adCount. Packs 2 and 3 take advertising
    // away, so they also need a player who still has it.
    const struct {
        const char* row;
        bool hasStore, hasAds, hasCard, isThere;
    } cases[] = {
        {R"("content": [1])", true, false, true, true},
        {R"("content": [1])", false, true, false, false},
        {R"("content": [1], "adCount": 3)", false, true, false, true},
        {R"("content": [1], "adCount": 3)", false, false, false, false},
        {R"("content": [2])", true, true, false, true},
        {R"("content": [2])", true, false, false, false},
        {R"("content": [2])", true, true, true, false},
        {R"("content": [3])", true, true, true, false},
    };
    for (const auto& [row, hasStore, hasAds, hasCard, isThere] : cases) {
        SCOPED_TRACE(std::string(row) + (hasStore ? " store" : "") + (hasAds ? " ads" : ""));
        Forget();
        Sell(std::string(row) + R"(, "openType": [2], "showInterval": 60)");
        // One value sets both freedoms from advertising, the lasting one and that of the card.
        const auto setPlayer = [&](bool store, bool advertising, bool card) {
            shop.hasStore = store;
            ads.hasAds = advertising;
            Manager().GetStorage<StorageMain>()->RemoveAd = card;
            Manager().GetStorage<StorageMain>()->IAPData.LastMasterCardState = card;
        };
        setPlayer(hasStore, hasAds, hasCard);
        EXPECT_EQ(Try(FirstFail), isThere);
        EXPECT_FALSE(offers.IsPackGroupBought(1));
        // The same for one that had begun before.
        setPlayer(true, true, false);
        // For a player with a store, advertising and no card these offers can open, so one that
        // was refused above opens now. Then the row's player returns, and an offer he can't use
        // has to hide although nobody has closed it.
        if (!isThere) Try(FirstFail);
        EXPECT_TRUE(offers.IsOpeningPackGroupShouldShow(Offer()));
        setPlayer(hasStore, hasAds, hasCard);
        EXPECT_EQ(offers.GetCanOpenPackGroup().size(), isThere ? 1u : 0u);
        EXPECT_EQ(offers.IsOpeningPackGroupShouldShow(Offer()), isThere);
    }
}

TEST_F(PackGroupTest, AQuietWeekIsntOfferedWhileOneRuns) {
    Sell(R"("content": [3], "openType": [2])");
    // The first call puts him in a time without advertising, the second ends it. The refusal in
    // between uses nothing up: the same occasion opens the offer afterwards.
    ads.DebugSetNoAddTime(60);
    EXPECT_FALSE(Try(FirstFail));
    ads.DebugSetNoAddTime(-60);
    EXPECT_TRUE(Try(FirstFail));
}

TEST_F(PackGroupTest, WhoeverIsFreeOfAdvertisingForGoodHasThatPackAlready) {
    Sell(R"("content": [2, 1], "openType": [2, 6], "maxBuy": 2)");
    Manager().GetStorage<StorageMain>()->RemoveAd = true;
    // Pack 2 is passed over as the group opens, so it starts with the second place in its list.
    EXPECT_TRUE(Try(FirstFail));
    EXPECT_EQ(Pack(), 1);

    Forget();
    Manager().GetStorage<StorageMain>()->RemoveAd = false;
    Try(FirstFail);
    EXPECT_EQ(Pack(), 2);
    // A restored product moves the group on if it is that of the pack on offer. "coins" belongs to
    // another pack and changes nothing; "calm" is pack 2's own.
    offers.RemoveAdItemRestored("coins");
    EXPECT_EQ(Pack(), 2);
    offers.RemoveAdItemRestored("calm");
    EXPECT_EQ(Pack(), 1);
}

// There is one place for it on the main screen, and whoever came first has it.
TEST_F(PackGroupTest, TwoOffersWithOneButtonAreNamed) {
    // This closes group 1 and begins group 2, whose closing brace comes from Sell.
    Sell(R"("content": [1], "openType": [2]},
            {"id": 2, "buttonName": "ButtonGift", "existenceTime": 3600, "content": [4], "openType": [2])");
    EXPECT_FALSE(offers.GetCurrentPack(2));
    // Reading the errors also empties them, so the check at the end sees the later message alone.
    EXPECT_EQ(Errors(), "PackGroup 2 is not opening now");
    // Opened against the order of the table, so that group 2 can't owe the button to its place
    // there.
    for (const int id : {2, 1}) offers.OpenPackGroup(*IapDataConfigManager::Instance().GetPackGroup(id));
    const auto buttons = offers.GetCanOpenPackGroup();
    ASSERT_EQ(buttons.size(), 1u);
    EXPECT_EQ(buttons.at("ButtonGift")->id(), 2);
    EXPECT_EQ(Errors(), "packgroup 1 and 2 are opening same time share same button");
}

}  // namespace
