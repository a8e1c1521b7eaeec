/*
 * Plays the piggy bank through the ad system, the shop and the save together: which bank is
 * offered, what videos or a payment bring, and what is left after the game is killed. The fixture
 * writes its own tables, starts the game and sets the clock; the tests then win chests, move the
 * date, and save or restart. Diamonds, bank and payments share one save, so a restart without
 * saving takes all of them back to the same moment. The last test needs none of this and reads
 * faulty ad tables directly.
 */
#include <gmock/gmock.h>

#include <string>

#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "config/tables/formats/TableReader.h"
#include "shop/IapDataConfigManager.h"
#include "shop/PurchaseSubSystem.h"
#include "shop/iap/PaymentBook.h"
#include "storage/records/StorageM3Game.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/DiamondModel.h"
#include "storage/resources/UserData.h"
#include "support/Day.h"
#include "support/Global.h"
#include "support/Saves.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelChestData.h"
#include "tilegame/progression/LevelWinnings.h"
#include "util/DateTime.h"

using testing::HasSubstr;

namespace {

struct Ads : Global<AdSubSystem> {
    bool HasAds() override { return hasAds; }
    bool hasAds = true;
};
struct Shop : Global<PurchaseSubSystem> {
    bool HasStore() override { return hasStore; }
    bool hasStore = true;
};

// Three banks a day, from 10 to 22 o'clock: up to 20 diamonds for two videos, up to 100 for money, and up to
// 100 for money once more. A chest brings 10, or 30. It is noon, and he has won enough.
class PiggyBankTest : public SaveTest {
protected:
    PiggyBankTest() {
        files["Configs/Home/iapdata"] = R"({"all": [{"id": 5, "product_id": "pig", "price": 0.99}]})";
        files["ActivityConfig/activitydata"] = "{}";
        files["Configs/Home/addata"] =
            R"({"common": [{"userGroup": 101, "platform": 200, "spinStrategy": "1,-1",
                                   "spinJackpotRange": "3", "piggyBankList": [1, 2, 3]}],
                "global": [{"PiggyBank_Exist_Time": "10#22", "PiggyBank_Unlock_Level": 40,
                            "PiggyBank_BackHome_CD": 28800}],
                "spin": [{"id": 1, "rewardPool": "1", "rewardProb": "1"}],
                "spinreward": [{"id": 1, "reward_id": 101, "num": 5}],
                "piggybank": [
                    {"id": 1, "type": 2, "watchTimes": 2, "gem1st": 10, "gem2nd": 20, "levelGem": 10},
                    {"id": 2, "type": 1, "iapID": 5, "gem1st": 60, "gem2nd": 100, "levelGem": 30},
                    {"id": 3, "type": 1, "iapID": 5, "gem1st": 60, "gem2nd": 100, "levelGem": 30}]})";
        AdDataConfigManager::Instance().InitConfigs();
        IapDataConfigManager::Instance().InitConfigs();
        Restart();
        // Restart goes back to what was last saved, so the level count is set after it. It must
        // also stand before the update in At, which chooses the bank: 40 is just what
        // PiggyBank_Unlock_Level asks for.
        Manager().GetStorage<StorageM3Game>()->PlayedLevelCount = 40;
        At({2030, 5, 1, 12});
    }

    void At(const DateTime& time) {
        // The date comes first, because the update chooses the bank by it.
        SetDate(time);
        ads.UpdatePiggyBank();
    }
    int Bank() {
        const PiggyBankDataJson* bank = ads.GetCurPiggyBank();
        return bank ? bank->id : 0;
    }
    // Takes the way of a won level, through LevelWinnings, so the tests also cover that a chest
    // reaches the bank.
    void WinChests(int chests) {
        while (chests-- > 0) LevelWinnings().GiveChest({.type = LevelChestType::RandomChest});
    }
    // Restart alone plays a kill: whatever hasn't been saved is lost.
    void SaveAndRestart() {
        Manager().SaveToLocal();
        Restart();
    }
    static int Diamonds() { return DiamondModel::Instance().DiamondNumber(); }

    // As members these exist before the constructor's body runs, which already updates the bank
    // through `ads`.
    Global<InGameLevelSubSystem> levels;
    Global<UserData> purse;
    Ads ads;
    Shop shop;
};

TEST_F(PiggyBankTest, WhatCantBePaidForIsLeftOut) {
    ads.hasAds = false;
    // Bank 1 needs videos and is hidden at once, even before an update. The next day's update
    // passes over it and takes 2, which is paid for with money.
    EXPECT_EQ(Bank(), 0);
    At({2030, 5, 2, 12});
    EXPECT_EQ(Bank(), 2);
    shop.hasStore = false;
    At({2030, 5, 3, 12});
    EXPECT_EQ(Bank(), 0);
    shop.hasStore = true;
    Manager().GetStorage<StorageM3Game>()->PlayedLevelCount = 39;
    At({2030, 5, 3, 13});
    EXPECT_EQ(Bank(), 0) << "he hasn't won enough yet";
    Manager().GetStorage<StorageM3Game>()->PlayedLevelCount = 40;
    // The same day had no bank at 12 and 13 o'clock, and still gets one as soon as the level count
    // is reached.
    At({2030, 5, 3, 14});
    EXPECT_EQ(Bank(), 2);
}

TEST_F(PiggyBankTest, OpensWithItsLastVideoWheneverTheGameIsKilled) {
    WinChests(3);
    EXPECT_EQ(ads.GetCurPiggyProgressString(), "20/20");
    EXPECT_EQ(ads.WatchPiggyBank(), 0);
    EXPECT_EQ(ads.GetCurPiggyAdCountString(), "1/2");
    SaveAndRestart();
    // This video pays and moves on to the next bank, but neither is saved. After the kill both are
    // undone together, while the first video still counts as 1/2. So a single further video pays
    // the 20, and they arrive once.
    EXPECT_EQ(ads.WatchPiggyBank(), 20);
    Restart();
    EXPECT_EQ(Bank(), 1) << "killed before it was saved";
    EXPECT_EQ(Diamonds(), 0);
    EXPECT_EQ(ads.WatchPiggyBank(), 20);
    SaveAndRestart();
    EXPECT_EQ(Bank(), 2);
    EXPECT_EQ(Diamonds(), 20);
}

TEST_F(PiggyBankTest, MakersCanBeginItsDayAnew) {
    WinChests(3);
    ads.WatchPiggyBank();
    ads.WatchPiggyBank();
    EXPECT_EQ(Bank(), 2);
    ads.Debug_ResetPiggy();
    EXPECT_EQ(Bank(), 1);
    EXPECT_EQ(ads.GetCurPiggyProgressString(), "0/20");
    EXPECT_EQ(ads.GetCurPiggyLeftTime() + " " + ads.GetCurPiggyLeftDetailTime(), "10h00m 10:00:00");
    // An hour after closing time there is no bank to open, so nothing is paid and an error is
    // logged.
    At({2030, 5, 1, 23});
    EXPECT_EQ(ads.WatchPiggyBank(), 0);
    EXPECT_EQ(Errors(), "Can't fin piggy to Invoke");
}

TEST_F(PiggyBankTest, AnythingPaidForArrivesThoughItsDayIsOver) {
    ads.hasAds = false;
    At({2030, 5, 2, 12});
    WinChests(2);
    EXPECT_EQ(ads.GetPiggyBankPhase(), 1);
    SaveAndRestart();
    // The text that goes with the payment is made while the bank holds 60. It is what lets a
    // payment find its bank again later.
    const UnfulfilledPayment first{
        .ProductId = "pig", .TransactionId = "1", .UserData = ads.PiggyBankDelivery().ToText()};
    shop.Give(first);
    EXPECT_EQ(Diamonds(), 60);
    EXPECT_EQ(Bank(), 3);
    Restart();
    EXPECT_EQ(Diamonds(), 0);
    EXPECT_EQ(Bank(), 2);
    WinChests(1);
    // The restart has also lost the record of transaction 1, so the same payment is accepted
    // again. By now the bank holds 60 + 30 = 90, and that is what he gets.
    shop.Give(first);
    SaveAndRestart();
    EXPECT_EQ(Diamonds(), 90) << "with what has come in since his tap";

    WinChests(4);
    const UnfulfilledPayment second{
        .ProductId = "pig", .TransactionId = "2", .UserData = ads.PiggyBankDelivery().ToText()};
    At({2030, 5, 3, 12});
    WinChests(1);
    // Four chests made 120, cut to 100, in yesterday's bank 3. The payment brings those 100, so 90
    // + 100 = 190, and leaves alone the 30 in today's bank 2.
    shop.Give(second);
    EXPECT_EQ(Diamonds(), 190);
    EXPECT_EQ(ads.GetCurPiggyProgressString(), "30/100") << "the next day's stays as it is";
    // This text is made from the product alone and tells of no bank. He then gets a full 100,
    // although today's bank holds 30: 190 + 100 = 290.
    shop.Give({.ProductId = "pig",
               .TransactionId = "3",
               .UserData = Delivery::Of(*IapDataConfigManager::Instance().GetPurchaseItem("pig")).ToText()});
    EXPECT_EQ(Diamonds(), 290) << "nobody knows any more how much was in it";
}

TEST_F(PiggyBankTest, SaysOnceInAWhileThatItIsFull) {
    EXPECT_FALSE(ads.CanShowBackMainPiggyBank());
    WinChests(2);
    // A yes starts the waiting time itself: 28800 seconds from noon end at 20:00, so 19:59 is
    // still too early.
    EXPECT_TRUE(ads.CanShowBackMainPiggyBank());
    At({2030, 5, 1, 19, 59});
    EXPECT_FALSE(ads.CanShowBackMainPiggyBank());
    At({2030, 5, 1, 20});
    EXPECT_TRUE(ads.CanShowBackMainPiggyBank());
    At({2030, 5, 1, 11});
    // A last time that lies in the future doesn't hold the window back; the waiting begins again
    // at 11. At 21 ten hours would have passed, enough for another yes, if he hadn't looked at 19.
    EXPECT_TRUE(ads.CanShowBackMainPiggyBank()) << "the clock had been wrong";
    At({2030, 5, 1, 19});
    ads.NotePiggyBankSeen();
    At({2030, 5, 1, 21});
    EXPECT_FALSE(ads.CanShowBackMainPiggyBank()) << "he has just looked at it himself";
}

TEST(AdTableTest, RefusesPiggyBanksThatNeverOpen) {
    // Returns the first fault found, or an empty text. A case must therefore have the fault it is
    // meant for reported before any other.
    const auto faults = [](const std::string& bank, const std::string& hours = "6#23") {
        const auto found = Tables::Faults<AdTable>(R"({"global": [{"PiggyBank_Exist_Time": ")" + hours +
                                                       R"("}], "piggybank": [{"id": 1, )" + bank + "}]}",
                                                   {});
        return found.empty() ? "" : found[0];
    };
    // Nothing in this text says what product 3 is, and the bank still passes: the ad table alone
    // doesn't check that.
    const std::string good = R"("type": 1, "iapID": 3, "gem1st": 5, "gem2nd": 9, "levelGem": 1)";
    EXPECT_EQ(faults(good), "");
    const std::pair<std::string, const char*> cases[] = {
        {R"("type": 3, "gem1st": 5, "gem2nd": 9, "levelGem": 1)", "type"},
        {R"("type": 2, "gem1st": 5, "gem2nd": 9, "levelGem": 1)", "watchTimes"},
        {R"("type": 1, "iapID": 3, "gem1st": 0, "gem2nd": 0, "levelGem": 1)", "gem1st: 0"},
        {R"("type": 1, "iapID": 3, "gem1st": 5, "gem2nd": 4, "levelGem": 1)", "gem1st, gem2nd"},
        {R"("type": 1, "iapID": 3, "gem1st": 5, "gem2nd": 9)", "levelGem"},
    };
    for (const auto& [bank, fault] : cases) EXPECT_THAT(faults(bank), HasSubstr(fault)) << bank;
    // In turn: an hour past 23, a missing second hour, a span of no length, and an hour below 0.
    for (const char* hours : {"6#24", "6", "9#9", "-1#5"})
        EXPECT_THAT(faults(good, hours), HasSubstr("PiggyBank_Exist_Time")) << hours;
}

}  // namespace
