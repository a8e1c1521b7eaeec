/*
 * Plays the windows that give something away in a real game: the day's gift, the wheel, its
 * jackpot and the piggy bank. Tests press buttons by their path, answer the video that was asked
 * for through Videos, let seconds pass and compare what the player owns. Prizes are made
 * predictable by changing the loaded tables or by fixing the wheel's field with DEBUG_SPIN_RET.
 * The order counts: a table has to be changed before the window that reads it opens, and an
 * animation needs its time before its result can be seen.
 */
#include <gmock/gmock.h>

#include <array>

#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "config/tables/MainDataConfigManager.h"
#include "deco/inventory/InventorySubSystem.h"
#include "engine/draw/Label.h"
#include "engine/ui/Image.h"
#include "levelwindows/LackOfDiamonds.h"
#include "shop/bonus/DailyGift.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/DiamondModel.h"
#include "storage/resources/UserData.h"
#include "support/Drawn.h"
#include "support/Levels.h"
#include "support/Store.h"
#include "support/Videos.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/CommonUtils.h"
#include "util/DebugSwitches.h"

namespace {

// The real home, with a store, and videos that end when a test says so.
class GiftWindowsTest : public LevelTest {
protected:
    // Members are constructed before this body runs, so the videos and the store are in place when
    // the game comes home.
    GiftWindowsTest() { ComeHome(); }

    // Looks the window up again after a second instead of using what OpenWindow returned, so one
    // that has closed itself by then gives null.
    static UIWindow* Open(const char* path) {
        UIManager::Instance().OpenWindow(path);
        Play(1);
        return Opened(path);
    }
    static int Diamonds() { return DiamondModel::Instance().DiamondNumber(); }

    // Keeps an answer function for each video asked for. Calling it with true means watched to the
    // end, with false broken off.
    Videos videos;
    Store store;
};

TEST_F(GiftWindowsTest, TheDaysGiftIsForWhoeverWatchesItsVideoToTheEnd) {
    const int before = Diamonds();
    UIWindow* gift = Open(UINameConst::UIDailyBonus);
    // The second tap comes while the first video is still running and must not ask for another.
    for (int taps = 0; taps < 2; ++taps) gift->SimulateButtonClick("Root/ClaimButton");
    EXPECT_EQ(videos.asked.size(), 1u);
    videos.asked.back()(false);
    Play(1);
    EXPECT_EQ(Diamonds(), before);
    ASSERT_TRUE(Opened(UINameConst::UIDailyBonus)) << "he may try again";
    gift->SimulateButtonClick("Root/ClaimButton");
    videos.asked.back()(true);
    // Checked before any time passes: the diamonds are his as soon as the video ends, not when the
    // reward window opens.
    EXPECT_GT(Diamonds(), before);
    Play(3);
    ASSERT_TRUE(Opened(UINameConst::UIGetReward));
    Opened(UINameConst::UIGetReward)->SimulateButtonClick("");
    Play(1);
    EXPECT_FALSE(Opened(UINameConst::UIDailyBonus));

    // Taken before the card is given, as Today works out the gift anew at each call.
    const int usual = DailyGift::Today().at(0).num.Num();
    store.GiveMasterCard(7, 0, 0);
    EXPECT_GT(DailyGift::Today().at(0).num.Num(), usual) << "members get more";

    // With no row left there is no gift, so the window doesn't stay open and the loss is logged.
    AdDataConfigManager::Instance().table.bonus.clear();
    EXPECT_FALSE(Open(UINameConst::UIDailyBonus)) << "an empty one keeps nobody";
    Forgive(testing::StartsWith("Can't find bonus for"));
}

// Whatever the makers put there: a magnet, coins, tiles of a set, half an hour without a thought of energy.
TEST_F(GiftWindowsTest, BesideEachAmountStandsThePictureOfWhatComes) {
    const std::string watch = "/ButtonGroup/ButtonWatch/EneryCount/";
    // Each row is a window, the path of its picture and the path of its amount.
    const std::array<std::string, 3> places[] = {
        {UINameConst::UIDailyBonus, "Root/DiaminGroup/Image", "Root/DiaminGroup/Text"},
        {UINameConst::UIBuyEnergy, "Root/UI" + watch + "Energy", "Root/UI" + watch + "Text2"},
        {UINameConst::UIRetry, "Root/UI/DontHaveEnergyGroup" + watch + "Energy",
         "Root/UI/DontHaveEnergyGroup" + watch + "Text"},
        {UINameConst::UIFREEPROPS, "Root/UI" + watch + "icon_energy", "Root/UI" + watch + "Text2"}};
    const struct {
        // The last one is a time in seconds: 1800 / 60 = 30 minutes, shown as "30m".
        int id, amount;
        const char* shown;
    } goods[] = {{2, 1, "1"}, {3, 2, "2"}, {201, 40, "40"}, {100104, 5, "5"}, {302, 1800, "30m"}};
    for (const auto& [id, amount, shown] : goods) {
        // All rows get the same goods, so it doesn't matter which one a window picks.
        for (BonusConfig& row : AdDataConfigManager::Instance().table.bonus) {
            row.rewardid = {id};
            row.num = amount;
        }
        // Ids from FirstTiles on are tiles, whose pictures come from the inventory.
        const Sprite* picture = id < ResData::FirstTiles ? UserData::GetResourceIcon(id)
                                                         : InventorySubSystem::Instance().GetTileIcon(id);
        for (const auto& [path, image, text] : places) {
            SCOPED_TRACE(path + " with " + std::to_string(id));
            // One call serves all four windows, so each is given a boost. Nothing is played before
            // the checks: picture and amount must be right as soon as the window opens.
            const UIWindow* window =
                UIManager::Instance().OpenWindow(path, {*MainDataConfigManager::Instance().GetBoost(2)});
            EXPECT_TRUE(Draws(window->Owner().GetAt<Image>(image), picture));
            // Only the end is compared, as a window may put something before the amount.
            EXPECT_THAT(window->Owner().GetAt<Label>(text)->text, testing::EndsWith(shown));
            UIManager::Instance().CloseWindow(path, true);
        }
    }
}

// The card adds ten of them: magnets would be worth far more.
TEST_F(GiftWindowsTest, OwnersOfACardGetMoreDiamondsAndNoMoreOfAnythingElse) {
    store.GiveMasterCard(7, 0, 0);
    // Each row gives 1, so diamonds (101) come to 1 + 10 = 11, while a magnet (2) stays at 1.
    for (const auto& [id, amount] : {std::pair(101, 11), std::pair(2, 1)}) {
        for (BonusConfig& row : AdDataConfigManager::Instance().table.bonus) row = {row.id, {id}, 1};
        EXPECT_EQ(DailyGift::Today().front().num.Num(), amount) << id;
    }
}

// A dead button would promise something.
TEST_F(GiftWindowsTest, WhereAVideoHasGoneAWordStandsUntilItIsBack) {
    const std::array<std::string, 3> places[] = {
        {UINameConst::UIDailyBonus, "Root/ClaimButton", "Root/ADSLoadButton"},
        {UINameConst::UISpin, "Root/ButtonGroup/ButtonWatch", "Root/ButtonGroup/ButtonLoadADS"}};
    for (const auto& [window, button, word] : places) {
        const SceneObject& root = Open(window.c_str())->Owner();
        // Goes there and back while the window is open, so it is not enough to look once at the
        // opening.
        for (const bool isReady : {true, false, true}) {
            videos.isReady = isReady;
            Play(1);
            EXPECT_EQ(root.Find(button)->IsActive(), isReady) << window;
            EXPECT_EQ(root.Find(word)->IsActive(), !isReady) << window;
        }
        UIManager::Instance().CloseWindow(window, true);
    }
}

// All tiles of a set, which he can use at once. Whoever has them gets diamonds.
TEST_F(GiftWindowsTest, TheWheelsJackpotComesOnceAndThenSomethingElse) {
    // Fixes the wheel on field 0, whose reward is the front of the list below.
    DebugSwitches::DEBUG_SPIN_RET = 0;
    auto& bag = InventorySubSystem::Instance();
    const int first = AdSubSystem::Instance().GetCurSpin()->Rewards().front();
    const SpinRewardDataJson& jackpot = *AdDataConfigManager::Instance().GetSpinReward(first);
    UIWindow* wheel = Open(UINameConst::UISpin);
    DiamondModel::Instance().SetDiamondNumber(100);
    // The video is asked for first, so the button for buying must do nothing while it is awaited,
    // and no diamonds are spent.
    for (const char* turn : {"Watch", "Buy"})
        wheel->SimulateButtonClick(std::string("Root/ButtonGroup/Button") + turn);
    EXPECT_EQ(Diamonds(), 100) << "one turn at a time";
    videos.asked.back()(false);
    // Time enough for a whole turn with its prize, had there been one.
    Play(15);
    EXPECT_FALSE(Opened(UINameConst::UIJackPot)) << "he hasn't watched it to the end";
    // The first pass brings the tiles, and that is what makes the second one different.
    for (const bool hasIt : {false, true}) {
        EXPECT_EQ(bag.IsTileDone(jackpot.reward_id), hasIt);
        // Exactly the price of one turn. After the first pass 0 is left, and after the second only
        // fallback_num, so the sum shows both the payment and the compensation.
        DiamondModel::Instance().SetDiamondNumber(
            AdDataConfigManager::Instance().GlobalData().Spin_Once_Diamond);
        wheel->SimulateButtonClick("Root/ButtonGroup/ButtonBuy");
        Play(15);
        UIWindow* prize = Opened(UINameConst::UIJackPot);
        ASSERT_TRUE(prize);
        EXPECT_EQ(Diamonds(), hasIt ? jackpot.fallback_num : 0);
        EXPECT_EQ(prize->Owner().Find("Root/RewardGroup")->IsActive(), hasIt);
        prize->SimulateButtonClick("Root/ButtonPreview");
        Play(1);
        EXPECT_EQ(bag.CurTileID(), jackpot.reward_id);
        EXPECT_TRUE(wheel->Owner().Find("Root")->IsActive()) << "he can turn it again";
    }
}

// He has given up on it, and turns the wheel for diamonds when it comes after all.
TEST_F(GiftWindowsTest, ALateVideoTurnsTheWheelWhenHeHasSeenWhatHeBought) {
    constexpr int coins = 3, diamonds = 5;  // The fields.
    // Presses the reward window away and returns the amount in its last cell, or "nothing" if no
    // such window is open.
    const auto takePrize = [] {
        UIWindow* window = Opened(UINameConst::UIGetReward);
        if (!window) return std::string("nothing");
        const SceneObject& cell = *window->Owner().Find("Root/RewardGroup")->Children().back();
        window->SimulateButtonClick("");
        return cell.GetAt<Label>("Root/BG/PropsCount")->text;
    };
    for (const float late : {5.0f, 14.0f}) {  // While it turns, and when its prize is there.
        SCOPED_TRACE(late);
        // Both passes start a new round, as each of them turns the wheel twice.
        StorageManager::Instance().GetStorage<StorageMain>()->Spin.CurRoundSpinCount = 0;
        UIWindow* wheel = Open(UINameConst::UISpin);
        wheel->SimulateButtonClick("Root/ButtonGroup/ButtonWatch");
        // The same answer function is called a second time below: first the video counts as
        // failed, then it comes after all.
        videos.asked.back()(false);
        DiamondModel::Instance().SetDiamondNumber(100);
        DebugSwitches::DEBUG_SPIN_RET = coins;
        wheel->SimulateButtonClick("Root/ButtonGroup/ButtonBuy");
        Play(late);
        // Switched only after the purchase. The bought turn must keep its coins, so its prize has
        // to be settled at the press of the button; diamonds can only come from the late video.
        DebugSwitches::DEBUG_SPIN_RET = diamonds;
        videos.asked.back()(true);
        // Fills up to 15 seconds from the purchase in both passes: 5 + 10 or 14 + 1.
        Play(15 - late);
        EXPECT_EQ(takePrize(), "×100");
        Play(15);
        EXPECT_EQ(takePrize(), "×10");
        Play(1);
        UIManager::Instance().CloseWindow(UINameConst::UISpin, true);
    }
}

// Where a video turns it once more, he sees first what he would give up for that.
TEST_F(GiftWindowsTest, WhatTheWheelBroughtIsHisWhenHeTakesIt) {
    auto& table = AdDataConfigManager::Instance().table;
    table.global.front().Spin_RV_For_Reroll = 1;
    // A single tile then counts as one, as the magnet does, so both can be checked with before +
    // 1.
    for (SpinRewardDataJson& row : table.spinreward)
        if (row.Own().type == SpinRewardType::SingleTile) row.num = 1;
    UIWindow* wheel = Open(UINameConst::UISpin);
    for (const int field : {1, 2}) {  // A magnet, and a single tile.
        SCOPED_TRACE(field);
        DebugSwitches::DEBUG_SPIN_RET = field;
        const auto& row = *AdDataConfigManager::Instance().GetSpinReward(
            AdSubSystem::Instance().GetCurSpin()->Rewards()[field]);
        // Progress is a fraction of a set, reckoned here with twenty tiles. Three tiles give 0.15
        // * 20 + 0.5 = 3.5, cut off to 3; the half keeps a slightly low fraction from losing a
        // tile.
        const auto owned = [&] {
            return row.Own().type == SpinRewardType::SingleTile
                       ? int(InventorySubSystem::Instance().GetTileProgress(row.reward_id) * 20 + 0.5f)
                       : UserData::Instance().GetRes(ResourceId(row.reward_id));
        };
        const int before = owned();
        DiamondModel::Instance().SetDiamondNumber(table.global.front().Spin_Once_Diamond);
        wheel->SimulateButtonClick("Root/ButtonGroup/ButtonBuy");
        Play(15);
        UIWindow* prize = Opened(UINameConst::UISpinAdReward);
        ASSERT_TRUE(prize);
        EXPECT_TRUE(
            prize->Owner().GetAt<Image>("Root/RewardGroup/PropsReward/Root/BG/PropsIcon")->IsEnabled());
        // While the offer is open the prize is only shown. It is handed over by ButtonClaim.
        EXPECT_EQ(owned(), before);
        prize->SimulateButtonClick("Root/ButtonGroup/ButtonClaim");
        Play(1);
        EXPECT_EQ(owned(), before + 1);
    }
}

// A level stands still meanwhile, and goes on when he comes back.
TEST_F(GiftWindowsTest, AFullPiggyBankComesBeforeTheShopOnceInAWhile) {
    StorageAdData& saved = StorageManager::Instance().GetStorage<StorageMain>()->AdData;
    saved.CurPiggyID = AdDataConfigManager::Instance().table.piggybank.front().id;
    saved.CurPiggyBankOpenTime = CommonUtils::GetCurTime();
    // Fills the bank by the game's own updates instead of writing an amount into the record.
    for (int chests = 0; chests < 100; ++chests) AdSubSystem::Instance().PiggyBankUpdate();
    int returns = 0;
    const auto lead = [&] { return LackOfDiamonds::LeadOut("0", [&] { ++returns; }); };
    EXPECT_EQ(lead(), LackOfDiamonds::Way::PiggyBank);
    Play(1);
    ASSERT_TRUE(Opened(UINameConst::UISafeBox));
    // The callback lets the level go on, so it must wait until the window is closed.
    EXPECT_EQ(returns, 0);
    Opened(UINameConst::UISafeBox)->SimulateButtonClick("Root/CloseButton");
    Play(1);
    EXPECT_EQ(returns, 1);
    // Nothing was bought, so the bank is as full as before, yet asking again so soon leads to the
    // shop.
    EXPECT_EQ(lead(), LackOfDiamonds::Way::Shop);
}

}  // namespace
