/*
 * Plays the battle pass windows in a running game and compares what is seen on screen with the
 * pass rules and their storage. Most tests hand Gallery::Visit a string of steps, a coroutine and
 * a start date; the coroutine then opens windows, taps buttons and moves the date, with waits in
 * real seconds between them. All of it works on the same two singletons, reached through Rules and
 * Windows, so a window has to be left before the next scene begins. Whether a Store object is
 * alive decides if the golden side can be bought, and its scope is part of what is tested.
 */
#include <gtest/gtest.h>

#include <string>
#include <utility>

#include "activity/pass/BattlePassSubSystem.h"
#include "activity/pass/formats/BattlePassTable.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/Button.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageBattlePass.h"
#include "storage/records/StorageM3Game.h"
#include "storage/resources/UserData.h"
#include "support/Day.h"
#include "support/Gallery.h"
#include "support/Levels.h"
#include "support/PackedWorld.h"
#include "support/PlayedGame.h"
#include "support/Store.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/DateTime.h"

namespace {

// The ids by which the rules and the storage know a pass. They are not consecutive, and January
// belongs to winter: on 10 January the running pass is number 4.
constexpr int spring = 1, summer = 2, winter = 4;
constexpr const char* goldButton = "BondGroup/ButtonGoldBond";

BattlePassSubSystem& Rules() { return BattlePassSubSystem::Instance(); }
UIManager& Windows() { return UIManager::Instance(); }
void WinLevels(int count) { Rules().ExpSourceActivate(BattlePassExpType::LevelWin, count); }

// An object that exists but is not active counts as not seen.
bool IsSeen(const char* path) { return SceneObject::FindActive(path); }

// The assertion sits in this plain function because it contains a return statement, which a
// coroutine may not have. A missing button therefore fails the test but ends Tap alone, and the
// calling routine goes on.
void Tap(SceneObject* button) {
    ASSERT_TRUE(button);
    button->Get<Button>()->Tap();
}
// The first reward of this side that says it can be taken.
SceneObject* FirstToTake(const std::string& side) {
    // The sign lies inside the reward, and the reward itself is what gets tapped. With nothing to
    // take the result is null, which Tap reports as a failure and other callers expect.
    SceneObject* sign = SceneObject::FindActive(side + "/ButtonClaim");
    return sign ? sign->Parent() : nullptr;
}

// The half second gives the game time to run on after the closing, before the caller looks or taps
// again.
Routine Leave(const char* path) {
    Windows().CloseWindow(path, true);
    co_await RealSeconds(0.5f);
}

// ---- Without a store ----

TEST(PassWindowTest, GivesSomethingAtOnceAndTheRestInTheNextSeason) {
    // One game plays both parts, January first and then April, so the order of the two lines
    // matters.
    PlayedGame game;
    game.Play(ReadWhole("tests/activity/first_season.steps"), {"--date", "2027-1-10"});
    game.Play(ReadWhole("tests/activity/next_season.steps"), {"--date", "2027-4-10"});
}

Routine StayUntilSpring() {
    WinLevels(30);
    Windows().OpenWindow(UINameConst::UIBattlePass);
    co_await RealSeconds(1);
    EXPECT_FALSE(IsSeen(goldButton)) << "there is nothing to buy";
    EXPECT_FALSE(IsSeen("AwardItem/GoldenGroup"));
    // The date jumps over the end of the season while the window is open. The window has to notice
    // this by itself, as nothing reopens it.
    SetDate({2027, 4, 10});
    co_await RealSeconds(2);
    EXPECT_TRUE(IsSeen("TimeGroup/TextFinish"));
    Tap(FirstToTake("FreeGroup"));
    // Levels count from 0, so this is the first reward. It is still booked on the winter pass,
    // although the date is in April.
    EXPECT_EQ(Rules().StateOf(winter, 0, PassSide::Free), PassReward::Taken);
    co_await Leave(UINameConst::UIGetReward);

    // The spring pass is started only here, and until then the open window stays with winter.
    // Afterwards winter is the last season and a button leads to the current one.
    Rules().TryActivateBattlePass();
    co_await RealSeconds(2);
    Tap(SceneObject::FindActive("TopGroup/ButtonCurrentSeason"));
    EXPECT_TRUE(IsSeen("UIBgGroup/1"));
    EXPECT_TRUE(IsSeen("TopGroup/ButtonLastSeason/New"));
    co_await Leave(UINameConst::UIBattlePass);
}

TEST(PassWindowTest, ASeasonThatEndsWhileItIsOpenGoesOnAsTheLastOne) {
    // Twenty wins are enough for a pass to run; ClosedTillTest writes the same number into the
    // storage by hand.
    Gallery::Visit(std::string(Gallery::WayHome) + "wins 20\nwait 90\n", StayUntilSpring,
                   {"--date", "2027-1-10"});
}

// ---- With one ----

Routine BuyTheGoldenSide() {
    {
        // The store lives as long as this block. What follows the block shows the window without
        // one.
        Store store;
        WinLevels(60);
        Windows().OpenWindow(UINameConst::UIBattlePass);
        co_await RealSeconds(1);
        // Sixty wins have reached rewards, but none on the golden side can be taken before it is
        // paid for.
        EXPECT_FALSE(FirstToTake("GoldenGroup"));
        Tap(SceneObject::FindActive("AwardItem/GoldenGroup"));  // It has a lock, and leads to the key.
        co_await RealSeconds(1);
        EXPECT_TRUE(Windows().GetOpenedWindowByPath(UINameConst::UIBattleBuy));
        Tap(SceneObject::FindActive("Root/ButtonBuy"));
        // The tap above has put a request into the list, and its last entry is answered as paid.
        // Without the tap there would be nothing to answer.
        store.answer(true, store.asked.back());
        co_await RealSeconds(1);
        EXPECT_FALSE(IsSeen("ButtonGoldBond/UIBg")) << "it has no price any more";

        SceneObject* reward = FirstToTake("GoldenGroup");
        Tap(reward);
        // No time passes between the two taps, so the window can't have been redrawn and the same
        // object is hit twice. The storage must still list a single claimed level.
        Tap(reward);  // A second finger is as quick.
        EXPECT_EQ(Rules().GetBattlePassStorage(Rules().CurBattlePassID())->ClaimedPaidLevels.Count(), 1);
        co_await Leave(UINameConst::UIGetReward);
        co_await Leave(UINameConst::UIBattlePass);
    }
    // The store is gone, and what he has paid for is still his.
    Windows().OpenWindow(UINameConst::UIBattlePass);
    co_await RealSeconds(1);
    EXPECT_TRUE(FirstToTake("GoldenGroup"));
    EXPECT_FALSE(IsSeen("ButtonGoldBond/UIBg"));
    co_await Leave(UINameConst::UIBattlePass);
}

TEST(PassWindowTest, SellsTheGoldenSideWhichStaysWithoutAStore) {
    Gallery::Visit(std::string(Gallery::WayHome) + "wins 20\nwait 90\n", BuyTheGoldenSide,
                   {"--date", "2027-1-10"});
}

Routine PayWhenTheSeasonEnds() {
    Store store;
    Windows().OpenWindow(UINameConst::UIBattleBuy);
    co_await RealSeconds(1);
    Tap(SceneObject::FindActive("Root/ButtonBuy"));
    // The payment is under way when the season ends. The buying window has to close although no
    // answer has come.
    SetDate({2027, 4, 10});
    co_await RealSeconds(3);
    EXPECT_FALSE(Windows().GetOpenedWindowByPath(UINameConst::UIBattleBuy));
    // The late answer still counts for the season that was asked about, so its golden rewards turn
    // up on the page of the last season.
    store.answer(true, store.asked.back());
    co_await Leave(UINameConst::UIGetReward);
    Tap(SceneObject::FindActive("TopGroup/ButtonLastSeason"));
    EXPECT_TRUE(IsSeen("TimeGroup/TextFinish"));
    EXPECT_TRUE(FirstToTake("GoldenGroup")) << "he has paid for it";
    co_await Leave(UINameConst::UIBattlePass);
}

TEST(PassWindowTest, APaymentThatTakesLongerThanTheSeasonOpensItAllTheSame) {
    Gallery::Visit(std::string(Gallery::WayHome) + "wins 20\nwait 90\n", PayWhenTheSeasonEnds,
                   {"--date", "2027-1-10"});
}

// A payment of yesterday arrives while he is about to pay once more.
Routine WaitAtTheTill() {
    const Store store;
    Windows().OpenWindow(UINameConst::UIBattleBuy);
    co_await RealSeconds(1);
    EXPECT_TRUE(Windows().GetOpenedWindowByPath(UINameConst::UIBattleBuy));
    // Sets the flag in the storage directly and gives no answer through the store, so the open
    // window has to find out by itself that there is nothing left to sell.
    Rules().GetBattlePassStorage(Rules().CurBattlePassID())->IsPaid = true;
    co_await RealSeconds(2);
    EXPECT_FALSE(Windows().GetOpenedWindowByPath(UINameConst::UIBattleBuy));
    co_await Leave(UINameConst::UIBattlePass);
}

TEST(PassWindowTest, WhatHasBeenPaidForIsNotSoldAgain) {
    Gallery::Visit(std::string(Gallery::WayHome) + "wins 20\nwait 90\n", WaitAtTheTill,
                   {"--date", "2027-1-10"});
}

// A finger may be quicker than what takes the way there away.
using ClosedTillTest = LevelTest;

TEST_F(ClosedTillTest, SellsNothingThatIsNotToBeHad) {
    ASSERT_TRUE(Comes([] { return Place() == "Login LoginScene"; }));
    const Store store;
    // Asks for the window, lets a second pass and tells whether it is there. A window left over
    // from an earlier call would count too, which is why it is closed between the checks.
    const auto opens = [] {
        Windows().OpenWindow(UINameConst::UIBattleBuy);
        Play(1);
        return Windows().GetOpenedWindowByPath(UINameConst::UIBattleBuy) != nullptr;
    };
    // The date alone starts no pass. It takes the twenty levels and the activation below before
    // the window opens.
    SetDate({2027, 1, 10});
    EXPECT_FALSE(opens());
    EXPECT_EQ(Errors(), "Open UIBattlePassBuy without RunningBattlePass");
    StorageManager::Instance().GetStorage<StorageM3Game>()->PlayedLevelCount = 20;
    Rules().TryActivateBattlePass();
    EXPECT_TRUE(opens());
    Windows().CloseWindow(UINameConst::UIBattleBuy, true);
    Rules().GetBattlePassStorage(winter)->IsPaid = true;
    EXPECT_FALSE(opens());
    EXPECT_EQ(Errors(), "Open UIBattlePassBuy with Current Paid");
}

// ---- Pictures ----

Routine Look(const char* window, const std::string& name) {
    // The name is a reference that is used after a wait. Callers pass temporary strings, which
    // live until the whole co_await expression is done, so a Look must be awaited where it is
    // called.
    Windows().OpenWindow(window);
    co_await RealSeconds(1);
    Gallery::Take(name);
    co_await Leave(window);
}

// Each season with some of its rewards taken, the summer with nearly all of them; with a store, and without
// one.
Routine LookAtTheSeasons() {
    const std::pair<const char*, DateTime> seasons[] = {{"spring", {2027, 4, 10}},
                                                        {"summer", {2027, 7, 1}},
                                                        {"autumn", {2027, 10, 3}},
                                                        {"winter", {2027, 12, 20}}};
    for (const auto& [name, day] : seasons) {
        SetDate(day);
        co_await RealSeconds(2);
        // Read after the wait, in which the game can go over to the pass of the new date.
        const int pass = Rules().CurBattlePassID();
        // The summer needs far more wins, as 30 of its levels are taken below, against 4 in the
        // other seasons.
        WinLevels(pass == summer ? 900 : 160);
        for (int level = 0; level < (pass == summer ? 30 : 4); ++level)
            Rules().TakeReward(pass, level, PassSide::Free);
        const std::string title = std::string("pass ") + name;
        co_await Look(UINameConst::UIBattlePass, title + " free");
        // Made after the free picture and gone at the end of each round, so the next season again
        // begins without a store.
        Store store;
        if (pass != spring) store.currency = "euros";
        co_await Look(UINameConst::UIBattlePass, title);
        co_await Look(UINameConst::UIBattleBuy, title + " buy");
        Rules().GetBattlePassStorage(pass)->IsPaid = true;
        co_await Look(UINameConst::UIBattlePass, title + " paid");
        // Put back so that the season shown as the last one at the end is drawn as not paid for.
        Rules().GetBattlePassStorage(pass)->IsPaid = false;
    }
    const Store store;
    Windows().OpenWindow(UINameConst::UIBattlePass);
    Tap(SceneObject::FindActive("TopGroup/ButtonLastSeason"));
    co_await RealSeconds(1);
    Gallery::Take("pass over");
    co_await Leave(UINameConst::UIBattlePass);
    co_await Look(UINameConst::UIBattleHelp, "pass help");
    Gallery::Take("pass at home");
}

TEST(PassPictures, AreTaken) {
    // Begins before the first date of the list, so the date only moves forward from there.
    Gallery::Visit(std::string(Gallery::WayHome) + "wins 20\nwait 90\n", LookAtTheSeasons,
                   {"--date", "2027-2-10"});
}

}  // namespace
