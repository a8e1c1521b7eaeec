/*
 * Tests the Easter event from the eggs that levels bring to the prizes found in them. Most of it
 * runs in EasterTest, on a home with a set date, where eggs come from won or lost levels or
 * straight from GiveEggs, and are then smashed through the event or its windows. What was found is
 * read back from the room, the inventory and the purse, which are shared state that the event
 * writes to. EggKillTest does without the home and checks that eggs, finds and coins still agree
 * in the save after the game was killed.
 */
#include <gtest/gtest.h>

#include <chrono>
#include <regex>
#include <string>

#include "activity/ActivityDataManager.h"
#include "activity/ActivitySubSystem.h"
#include "activity/easter/ActivityEaster2022.h"
#include "activity/pass/BattlePassSubSystem.h"
#include "ads/formats/ActivityControlRow.h"
#include "deco/guide/GuideSubSystem.h"
#include "deco/inventory/InventorySubSystem.h"
#include "engine/data/Resources.h"
#include "engine/draw/Label.h"
#include "home/formats/RoomRows.h"
#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "levelwindows/revive/SecondChance.h"
#include "scenes/Attention.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/UserData.h"
#include "support/Day.h"
#include "support/Drawn.h"
#include "support/EventHome.h"
#include "support/Global.h"
#include "support/Kills.h"
#include "support/Saves.h"
#include "support/Store.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/CommonUtils.h"
#include "util/PathManager.h"

namespace {

// Together 8 + 9 + 163 = 180 prizes. Places and effects are found once; the little things come
// back when all is gone.
constexpr int room = 904, places = 8, effects = 9, littleThings = 163;
constexpr int prizes = places + effects + littleThings;

// Eight days before Easter.
class EasterTest : public EventTest {
protected:
    // The base sets the date first, so the event is looked up when it should already be open. The
    // result may still be null, which is why the tests that use it begin with an assertion.
    EasterTest() : EventTest({2027, 3, 20, 12}) {
        event = ActivitySubSystem::Instance().GetActivity<ActivityEaster2022>();
    }

    // Replaces the number of eggs instead of adding to it.
    static void GiveEggs(int eggs) { UserData::Instance().SetRes(ResourceId::EasterEgg, eggs); }
    // Counts the unlocked places in the data of the room, so one that was bought counts like one
    // that was found.
    static int Found() {
        const RoomData& data = RoomManager::Instance().GetRoom(room)->Data();
        int found = 0;
        for (const TableRoom_Node* node : data.GetAllNode()) found += data.IsNodeUnlocked(node->id) ? 1 : 0;
        return found;
    }
    static int Effects() {
        int owned = 0;
        for (int id = 1; id <= effects; ++id)
            owned += InventorySubSystem::Instance().IsTileEffectOwned(id) ? 1 : 0;
        return owned;
    }

    Ref<ActivityEaster2022> event;
};

TEST_F(EasterTest, LevelsBringEggsUntilTheDayHasEnough) {
    ASSERT_TRUE(event);
    std::string eggs;
    const auto win = [&] {
        event->LevelWon();
        eggs += std::to_string(event->Eggs()) + " ";
    };
    for (int i = 0; i < 5; ++i) win();
    // A won level brings three eggs until the day has had twelve; the fifth win adds nothing.
    EXPECT_EQ(eggs, "3 6 9 12 12 ");
    EXPECT_FALSE(event->PopBeforeRetry({})) << "a lost level brings none either";
    SetDate({2027, 3, 21, 12});
    // A lost level brings one, and the new day has room for it again: 12 + 1 = 13.
    event->GiveLevelEgg(false);
    EXPECT_EQ(event->Eggs(), 13);
    // A clock that was ahead closes nothing.
    SetDate({2027, 4, 1, 12});
    // At three eggs each, four wins are enough to use up a whole day.
    for (int i = 0; i < 4; ++i) win();
    SetDate({2027, 3, 22, 12});
    // What was counted on the later day must not be held against this earlier one.
    EXPECT_TRUE(event->HasMoreEggToday());
}

// A level of the train, too: won or lost.
TEST_F(EasterTest, TheTrainBringsEggsAsWell) {
    ASSERT_TRUE(event);
    // The train's day 0 needs the level in its saved data before a challenge can be filled with
    // it.
    StorageManager::Instance().GetStorage<StorageM3Game>()->TrainDayData.Add(0)->Levels.Add(10001);
    const auto play = [] {
        CommonUtils::FillLevelTrainChallenge(0, 10001, 0);
        LevelDataModel::Instance().BeginPlay();
    };
    play();
    SecondChance::GiveUpRow();
    // One egg for the lost level, then three more for the won one: 4 in all.
    EXPECT_EQ(event->Eggs(), 1);
    play();
    LevelDataModel::Instance().GameVictory();
    EXPECT_EQ(event->Eggs(), 4);
}

// Here energy in place of a whirl.
TEST_F(EasterTest, BesideTheEggsStandsThePictureOfWhatComesWithThem) {
    const Store store;
    const std::string table = *Resources::Read(PathManager::ActivityDataConfigPath, ResourceKind::Table);
    // Swaps the middle of the three rewards in the text of the real table. The changed text is put
    // in place of the file, and the configs are loaded again before the window opens, or it would
    // still show the old reward.
    files[PathManager::ActivityDataConfigPath] =
        std::regex_replace(table, std::regex("422,423,424"), "422,402,424");
    ActivityDataManager::Instance().InitConfigs();
    const UIWindow* window = UIManager::Instance().OpenActivityWindow("Easter/UIEaster");
    ASSERT_TRUE(window);
    const SceneObject* extra = window->Owner().Find("Root/MiddleGroup/Item2/RewardGroup/Item1");
    EXPECT_TRUE(Draws(extra->GetAt<Image>("Icon"), UserData::GetResourceIcon(ResourceId::infinity_energy)));
    EXPECT_EQ(extra->GetAt<Label>("Text")->text, "5m");
}

TEST_F(EasterTest, EggsAreSmashedThreeAtATimeAndThenOneByOne) {
    ASSERT_TRUE(event);
    GiveEggs(7);
    // 7 eggs go as 3, 3 and 1. The loop ends only because each call takes at least one egg away.
    std::string found;
    while (event->Eggs() > 0) found += std::to_string(event->SmashEggs().size());
    EXPECT_EQ(found, "331");
    EXPECT_TRUE(event->SmashEggs().empty());
    GiveEggs(90);
    EXPECT_EQ(event->SmashAllEggs().size(), 90u);
    EXPECT_EQ(event->Eggs(), 0);
}

TEST_F(EasterTest, EverythingIsFoundOnceAndLittleThingsAgain) {
    ASSERT_TRUE(event);
    EXPECT_EQ(CountPrizes(event->GetRewardList()), prizes);
    // Exactly as many eggs as prizes, so the last egg takes the last prize: 180 eggs in rounds of
    // three are 60 rounds.
    GiveEggs(prizes);
    const auto& purse = UserData::Instance();
    const int coins = purse.GetRes(ResourceId::Coin), diamonds = purse.GetRes(ResourceId::Diamond);
    int left = prizes;
    while (event->Eggs() > 0) {
        const auto rewards = event->SmashEggs();
        left -= int(rewards.size());
        // After the last prize the list is not empty but filled anew, with the 163 little things
        // and without places or effects.
        EXPECT_EQ(CountPrizes(event->GetRewardList()), left > 0 ? left : littleThings);
        // Places have to stand at the end of a round. False sorts before true, so a place followed
        // by something else breaks the comparison.
        for (std::size_t i = 1; i < rewards.size(); ++i)
            EXPECT_LE(rewards[i - 1].rtype == Easter2022EggReward::RewardType::Node,
                      rewards[i].rtype == Easter2022EggReward::RewardType::Node);
    }
    EXPECT_EQ(Found(), places);
    EXPECT_EQ(Effects(), effects);
    // Levels bring sixty coins each, and two diamonds in three of them. Eggs are worth a sofa now and then,
    // but nobody should live on them.
    constexpr int wins = 15 * 10;
    const int found = purse.GetRes(ResourceId::Coin) - coins;
    // 150 wins bring 9000 coins, so the eggs have to bring more than 1800 and fewer than 3000.
    EXPECT_GT(found, wins * 60 / 5);
    EXPECT_LT(found, wins * 60 / 3);
    // In whole numbers 150 * 2 / 3 is 100 and a third of that 33, so at most 32 diamonds may come
    // from all the eggs.
    EXPECT_LT(purse.GetRes(ResourceId::Diamond) - diamonds, wins * 2 / 3 / 3);

    GiveEggs(3);
    event->SmashEggs();
    // The second round is drawn from like the first: 163 - 3 = 160 are left.
    EXPECT_EQ(CountPrizes(event->GetRewardList()), littleThings - 3);

    // In the next year the room stands as he has left it.
    SetDate({2028, 4, 10, 12});
    // A new event object with a row of its own, over the same save. It has to take up both the
    // places and the 160 prizes that are left, which shows that neither hangs on the old object.
    ActivityEaster2022 next;
    EXPECT_TRUE(
        next.Init({.activity = 5, .open_time = "2028-4-2", .end_time = "2028-4-23", .res_name = "Easter"}));
    EXPECT_EQ(Found(), places);
    EXPECT_EQ(CountPrizes(next.GetRewardList()), littleThings - 3);
}

// From the last tile to the next morning at home, each window once.
TEST_F(EasterTest, AWonLevelShowsItsEggsAndAtHomeTheyAreSmashed) {
    ASSERT_TRUE(event);
    Enter(10001);
    ASSERT_TRUE(Comes(CanPlay));
    ASSERT_TRUE(Win(10001));
    ASSERT_TRUE(
        Comes([] { return UIManager::Instance().GetOpenedWindowByPath("Easter/UIEasterGameReward"); }));
    Play(2);
    ASSERT_TRUE(Press("Easter/UIEasterGameReward", ""));
    Play(2);
    ASSERT_TRUE(Press(UINameConst::UIGameNormalReward, ""));
    ASSERT_TRUE(Comes([] { return UIManager::Instance().GetOpenedWindowByPath("Easter/UIEasterSmashEgg"); }));
    Play(3);
    // The first tap opens the three eggs of the won level, the other three pass the finds. With no
    // egg left the window then closes by itself.
    for (int tap = 0; tap < 4; ++tap) {
        ASSERT_TRUE(Press("Easter/UIEasterSmashEgg", ""));
        Play(2);
    }
    EXPECT_FALSE(UIManager::Instance().GetOpenedWindowByPath("Easter/UIEasterSmashEgg"));
    EXPECT_TRUE(UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIDailyBonus));
    EXPECT_EQ(event->Eggs(), 1) << "one has come with the day's gift";
}

// It would cut off the lesson of the window for smashing.
TEST_F(EasterTest, WhatHidesInTheEggsIsToldToWhoeverHasSmashedThemFirst) {
    ASSERT_TRUE(event);
    ASSERT_TRUE(ComesToRest());
    // Only this step is made unlearned again, and Init() has to follow so that the guide takes
    // notice.
    StorageManager::Instance().GetStorage<StorageMain>()->Guide.FinishedGuideStep.Remove(49904403);
    GuideSubSystem::Instance().Init();
    GiveEggs(1);
    event->OnClickEgg();
    const auto isSmashing = [] {
        return UIManager::Instance().GetOpenedWindowByPath("Easter/UIEasterSmashEgg") != nullptr;
    };
    ASSERT_TRUE(Comes(isSmashing));
    // The lesson is due, but has to wait as long as the window for smashing is open.
    EXPECT_FALSE(GuideSubSystem::Instance().IsRunning());
    ASSERT_TRUE(TapsOnUntil([&] { return !isSmashing(); }));
    EXPECT_TRUE(Comes([] { return GuideSubSystem::Instance().IsRunning(); }));
}

// Only where there is a store. The first visit is too early.
TEST_F(EasterTest, TheShopOfARoomOpensForWhoeverComesInOnceADay) {
    ASSERT_TRUE(event);
    Store store;
    StateInHome::Instance().Checks = {};
    // A reference into the save: each visit below raises the count of played levels by ten, which
    // takes the second visit past what the first one lacked.
    auto& wins = StorageManager::Instance().GetStorage<StorageM3Game>()->PlayedLevelCount;
    const auto seesShopInside = [&] {
        wins = wins + 10;
        EXPECT_TRUE(ComesToRest());
        event->EnterRoom();
        Play(4);
        // Noted before home comes to rest and he leaves the room, because the shop need not be
        // open any longer by then.
        const bool isOpen = UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIFurnitureShop);
        EXPECT_TRUE(ComesToRest());
        EXPECT_TRUE(Press(UINameConst::UIMainGroup, "Root/BottomActivityRoom/ButtonReturn"));
        Play(4);
        return isOpen;
    };
    EXPECT_FALSE(seesShopInside());
    EXPECT_TRUE(seesShopInside());
    // A second look on the same day stays without the shop; the next date brings it back.
    EXPECT_FALSE(seesShopInside());
    SetDate({2027, 3, 21, 12});
    EXPECT_TRUE(seesShopInside());
}

// Its furniture can be bought, or found in eggs: the shop says so.
TEST_F(EasterTest, ItsShopSellsFurnitureAndLeadsToTheEggs) {
    ASSERT_TRUE(event);
    Store store;
    StateInHome::Instance().Checks = {};
    event->EnterRoom();
    ASSERT_TRUE(Comes([this] { return event->CurrentRoom() != nullptr; }));
    Play(2);
    constexpr const char* popup = "Easter/UIFurnitureShopBuyPopup";
    const std::string offers = "Root/UI/Scroll View/Viewport/Content/ShopFurnitureBigItemGroup/";
    const std::string first = offers + "ShopFurnitureBigItem/ButtonGroup/ButtonGet";
    const auto isOpen = [](const std::string& path) {
        return UIManager::Instance().GetOpenedWindowByPath(path) != nullptr;
    };
    const std::string eggs = event->event.Window("");
    UIManager::Instance().OpenWindow(UINameConst::UIFurnitureShop);
    ASSERT_TRUE(Press(UINameConst::UIFurnitureShop, first.c_str()));
    ASSERT_TRUE(Press(popup, "Root/BottomGroup/ButtonGo"));
    EXPECT_TRUE(Comes([&] { return isOpen(eggs); }));
    EXPECT_FALSE(isOpen(UINameConst::UIFurnitureShop));
    // Closed again so that the purchase below starts from the room, as the first half did.
    UIManager::Instance().CloseWindow(eggs, true);

    const int before = Found();
    UIManager::Instance().OpenWindow(UINameConst::UIFurnitureShop);
    ASSERT_TRUE(Press(UINameConst::UIFurnitureShop, first.c_str()));
    ASSERT_TRUE(Press(popup, "Root/IconGroup/ButtonBuy"));
    // The test answers for the store, and takes the latest request. The place has to be his with
    // that answer, before another frame is played; the windows follow later.
    store.answer(true, store.asked.back());
    EXPECT_EQ(Found(), before + 1);
    Play(3);
    ASSERT_TRUE(Press(UINameConst::UIFurnitureShopBuyReward, ""));
    Play(1);
    EXPECT_TRUE(isOpen(UINameConst::UIFurnitureShop));
    EXPECT_FALSE(isOpen(popup));
}

TEST_F(EasterTest, AFullRowBringsAnEggAndWhoQuitsHasNone) {
    ASSERT_TRUE(event);
    Enter(10001);
    ASSERT_TRUE(Comes(CanPlay));
    // Quitting is neither won nor lost, so the same level can be entered again with the count
    // still at 0.
    LevelDataModel::Instance().GameForceQuit();
    EXPECT_EQ(event->Eggs(), 0);
    Enter(10001);
    ASSERT_TRUE(Comes(CanPlay));
    SecondChance::GiveUpRow();
    EXPECT_EQ(event->Eggs(), 1);
    Play(2);
    EXPECT_TRUE(Attention::IsCovered()) << "the level under it stands still";
    ASSERT_TRUE(Press("Easter/UIEasterGameReward", ""));
    EXPECT_TRUE(Comes([] { return UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIRetry); }));
}

// ---- A player whose game is killed in the middle of it ----

class EggKillTest : public SaveTest, public testing::WithParamInterface<int> {
protected:
    // Without the 8 places there are 172 prizes, so 150 eggs never empty the list and it is not
    // filled anew in the middle of a count.
    static constexpr int eggs = 150;  // Fewer than there are prizes without the room.

    EggKillTest() {
        // The folder comes first, because the configs below are read from it.
        Resources::SetFolder("build/pack.assets");
        HomeDataConfigManager::Instance().InitConfigs();
        ActivityDataManager::Instance().InitConfigs();
    }
    // Fetched anew on each call, so no reference is kept across a Restart().
    static StorageMain& Saved() { return *Manager().GetStorage<StorageMain>(); }

    void Smash() {
        // True on the very first call and again after 50 rounds of three. Finds, effects and coins
        // go back to nothing together with the new eggs, or the sums in Check() would still hold
        // those of the last heap.
        if (easter.Eggs() == 0) {
            Saved().ActivityData.Easter2022.Clear();
            Saved().InventoryData.TileEffectInBag.Clear();
            purse.SetRes(ResourceId::Coin, 0);
            purse.SetRes(ResourceId::EasterEgg, eggs);
        }
        easter.SmashEggs();
    }
    // Each egg that is gone has brought something, and coins are in the purse.
    void Check() {
        // Starting again first means that the save is judged, not what was still in memory.
        Restart();
        // Effects are counted from the bag and all else from the gained bonuses. With 2 effects
        // and 10 bonuses, 138 of the 150 eggs have to be left.
        int found = Saved().InventoryData.TileEffectInBag.Count(), coins = 0;
        for (const auto& [id, count] : Saved().ActivityData.Easter2022.GainedBonusFromEgg) {
            const ActivityBonusJson& bonus = *ActivityDataManager::Instance().GetActivityBonus(id);
            found += count;
            // A bonus of 20 coins that was found three times has to show up as 60 in the purse.
            if (ResourceId(bonus.rewardid) == ResourceId::Coin) coins += count * bonus.num;
        }
        EXPECT_EQ(easter.Eggs(), eggs - found);
        EXPECT_EQ(purse.GetRes(ResourceId::Coin), coins);
    }

    // Declared before the event, so they are built before it and outlive it.
    Global<UserData> purse;
    Global<InventorySubSystem> bag;
    Global<BattlePassSubSystem> pass;
    ActivityEaster2022 easter;
};

TEST_P(EggKillTest, NoEggIsTornApart) {
    KillGames(
        GetParam(), [this] { Restart(); }, [this] { Smash(); }, [this] { Check(); });
}
// The end of the range is left out: the players are 0, 1, 2 and 3.
INSTANTIATE_TEST_SUITE_P(Players, EggKillTest, testing::Range(0, 4));

}  // namespace
