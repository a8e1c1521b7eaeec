/*
 * Plays real levels and checks what the display shows and does: goals, clock, props, pauses and
 * the ways out. Tests add rows to the level tables, enter a level, and read the display through
 * Seen, Text and Goals; further levels of the same visit start with PlayNext. The saved record,
 * the resources and the windows are shared singletons, so it matters what is set before a level
 * starts and what after.
 */
#include "levelwindows/hud/UIGameMainController.h"

#include <gmock/gmock.h>

#include "config/localization/LocalizationManager.h"
#include "config/localization/LocalizeRichText.h"
#include "engine/objects/ObjectWorld.h"
#include "engine/time/Animator.h"
#include "engine/ui/Button.h"
#include "levelwindows/pause/LeaveQuestion.h"
#include "scenes/SceneStates.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "storage/resources/EnergyModel.h"
#include "storage/resources/UserData.h"
#include "storage/resources/UserDataModel.h"
#include "support/EventHome.h"
#include "tilegame/board/M3GameEvents.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

using testing::HasSubstr;

// The display in front of real boards.
class DisplayTest : public LevelTest {
protected:
    // An object of the display that can be seen, or none.
    static const SceneObject* Seen(const std::string& path) {
        // No display, no such object and an inactive object all give null, so callers can ask at
        // any moment of a visit.
        const auto* display = UIGameMainController::Instance();
        const SceneObject* object = display ? display->Owner().Find(path) : nullptr;
        return object && object->IsActive() ? object : nullptr;
    }
    static std::string Text(const std::string& path) {
        const SceneObject* object = Seen(path);
        // An object that is seen has to carry a LocalizeRichText, as the result of Get is used at
        // once. "-" stands for an unseen one.
        return object ? object->Get<LocalizeRichText>()->GetText() : "-";
    }
    // "7 1:50 chest boards treasure": what stands left of the seats.
    static std::string Goals() {
        std::string goals;
        // The texts of both panels are joined without a gap. Were both visible, "7" and "7 chest"
        // would give "77 chest", so each comparison also proves that just one panel is up.
        for (const std::string panel : {"Root/LeftGroup/UITarget", "Root/LeftGroup/UITargetWithBox"}) {
            if (!Seen(panel)) continue;
            goals += Text(panel + "/TopGroup/MatchGroup/TextTarget");
            if (Seen(panel + "/TopGroup/TimeGroup")) goals += " " + Text(panel + "/TopGroup/TimeGroup/Text");
            if (Seen(panel + "/UIBox/Icon")) goals += " chest";
            if (Seen(panel + "/MultiPhaseGroup")) goals += " boards";
            if (Seen(panel + "/TeasureBox")) goals += " treasure";
        }
        return goals;
    }
    // Starts another level without leaving the scene, so the display of the level before has to
    // adapt. A failed ASSERT ends this helper but not the test that called it.
    static void PlayNext(int level) {
        LevelDataModel::Instance().SetLevel(level);
        Board().PlayLevel();
        ASSERT_TRUE(Comes(IsPlaying));
        Play(0.5f);
    }
    static StorageM3Game& Saved() { return *StorageManager::Instance().GetStorage<StorageM3Game>(); }
    static bool IsPaused() { return SceneFsmTileGame::Instance().Pause(); }

    // Goes straight to the button's component and not through a place on the screen, so the
    // display must exist before this is called.
    static void TapProp() {
        UIGameMainController::Instance()->Owner().Find(magnet)->Get<Button>()->Tap();
        Play(0.05f);
    }
    // The prop that these tests follow; what the player owns of it is RESOURCE_ITEM_MATCH_ID.
    static constexpr const char* magnet = "Root/RightBottomGroup/PropButton";
    static std::string Count() { return Text(std::string(magnet) + "/PropsCount/CountTxt"); }
};

// Behind another window its clock would run on unseen. Whoever has all the time can look up something.
TEST_F(DisplayTest, ATimedLevelWaitsForWhoeverLooksAway) {
    AddLevels(LikeTheFirst(1, R"("type": 1, "matchTime": 110)"));
    Enter(10001);
    ASSERT_TRUE(Comes(IsPlaying));
    const auto lookAway = [] {
        // Focus goes, comes back and goes again. The last value counts: the player is away when
        // the second of play below runs.
        for (const bool isHere : {false, true, false})
            ObjectWorld::Instance().Tell([isHere](Component& component) { component.FocusChanged(isHere); });
        Play(1);
    };
    lookAway();
    // Level 10001 has no clock, so nothing is lost while it runs on.
    EXPECT_FALSE(IsPaused());
    PlayNext(1);
    lookAway();
    EXPECT_TRUE(IsPaused());
    ASSERT_TRUE(Press(UINameConst::UIGamePause, "Root/UI/ButtonContinue"));
    EXPECT_TRUE(Comes(CanPlay));
}

// Whatever it is: a level that ran on below a message would be lost to it. A clock begins when he is back.
TEST_F(DisplayTest, ALevelStandsStillUnderWhateverCoversIt) {
    AddLevels(LikeTheFirst(1, R"("type": 1, "matchTime": 110)"));
    Enter(1);
    const auto say = [] { ASSERT_TRUE(UIManager::Instance().OpenHomeWindow(UINameConst::UIMsgBox)); };
    const auto close = [] { UIManager::Instance().CloseWindow(UINameConst::UIMsgBox, true); };
    // Waits for the manager alone and not for IsPlaying, so that the message is up before the
    // level has begun.
    ASSERT_TRUE(Comes(M3GameManager::Instance));
    say();
    // Comes has to run out of time here, because the level may not begin under the message.
    EXPECT_FALSE(Comes(IsPlaying));
    close();
    ASSERT_TRUE(Comes(CanPlay));

    say();
    EXPECT_TRUE(IsPaused());
    // Read under the open message and compared after two seconds of play; a clock that ran on
    // would show less.
    const int left = Board().FastCrashLeftTime();
    Play(2);
    EXPECT_EQ(Board().FastCrashLeftTime(), left);
    close();
    EXPECT_FALSE(IsPaused());
}

// One display serves a whole visit; each level sets everything anew.
TEST_F(DisplayTest, ShowsWhatEachKindOfLevelAsksFor) {
    // Three rows make one table: a clock, a treasure, and a level of several boards. The second
    // argument adds the group 77 that the third row names.
    AddLevels(LikeTheFirst(1, R"("type": 1, "matchTime": 110)") + "," +
                  LikeTheFirst(2, R"("bannerTreasure": 1)") + "," +
                  LikeTheFirst(3, R"("firstStageLevelGroup": 77)"),
              R"({"id": 77, "groupType": "9501", "groupLevel": "10001"})");
    Enter(10001);
    ASSERT_TRUE(Comes(IsPlaying));
    EXPECT_EQ(Goals(), "7");
    EXPECT_EQ(Text("Root/LeftGroup/UILevelInfo/Text"), "1");
    ASSERT_TRUE(TapThreeAlike());
    Play(1);
    // Three tiles are gone and the number falls from 7 to 6, so it counts matches and not tiles.
    EXPECT_EQ(Goals(), "6");

    PlayNext(1);
    // 110 seconds are 1 minute and 50 seconds, each written with two digits.
    EXPECT_EQ(Goals(), "7 01:50");
    PlayNext(2);
    EXPECT_EQ(Goals(), "7 treasure");
    PlayNext(3);
    EXPECT_EQ(Goals(), "7 boards");
    // Both values have to be there before PlayNext, since the chest is decided when a level
    // starts: 14 levels played and the last result 1 bring one.
    Saved().PlayedLevelCount = 14;
    Saved().LastLevelRet = 1;
    PlayNext(10001);
    EXPECT_EQ(Goals(), "7 chest");
    PlayNext(3);
    EXPECT_EQ(Goals(), "7 chest boards");
    // The label follows the count of played levels and not the level's id: 14 behind him make this
    // the 15th.
    EXPECT_EQ(Text("Root/LeftGroup/UILevelInfo/Text"), "15");

    // The loss has to come before the replay. Level 3 then starts again with its boards but
    // without the chest.
    LevelDataModel::Instance().GameFailed();
    Tell(M3GameEvent::M3_REPLAY_CURR_LEVEL);
    Play(0.1f);
    ASSERT_TRUE(Comes(IsPlaying));
    EXPECT_EQ(Goals(), "7 boards");  // Whoever has lost it has lost the chest.
}

// Locked, then new and free for three times, then counted. What is won is counted when the player can see it.
TEST_F(DisplayTest, APropIsPresentedAndThenCounted) {
    // His own two are in stock from the start, but must not show up in the count until the three
    // free ones are used.
    UserData::Instance().SetRes(ResourceId::RESOURCE_ITEM_MATCH_ID, 2);
    // With 3 levels behind him he plays the fourth, one short of the "Lv 5" on the lock. At 4
    // played levels the prop is open.
    Saved().PlayedLevelCount = 3;
    Enter(10001);
    ASSERT_TRUE(Comes(IsPlaying));
    EXPECT_EQ(Text(std::string(magnet) + "/LockGroup/Text"), "Lv 5");
    TapProp();
    // A tap on the locked prop must not reach the board.
    EXPECT_EQ(Board().Board().TileClickCount(), 0);

    Saved().PlayedLevelCount = 4;
    PlayNext(10001);
    for (const std::string free : {"3", "2", "1"}) {
        EXPECT_TRUE(Seen(std::string(magnet) + "/vfx_kuosan"));
        EXPECT_EQ(Count(), free);
        TapProp();
        Play(3);
    }
    // Each of the three free props has made one match: 7 - 3 = 4. The count then goes over to the
    // 2 that he owns.
    EXPECT_EQ(Goals(), "4");
    EXPECT_FALSE(Seen(std::string(magnet) + "/vfx_kuosan"));
    EXPECT_EQ(Count(), "2");
    TapProp();
    Play(3);
    EXPECT_EQ(Count(), "1") << "the next one is his own";
    // One has been spent, so the stock is put back to 2 for the next level.
    UserData::Instance().SetRes(ResourceId::RESOURCE_ITEM_MATCH_ID, 2);

    Saved().PlayedLevelCount = 5;
    PlayNext(10001);
    EXPECT_FALSE(Seen(std::string(magnet) + "/vfx_kuosan"));
    EXPECT_EQ(Count(), "2");
    TapProp();
    Play(3);
    EXPECT_EQ(Count(), "1");
    // The stock is 4 at once, yet the display keeps its 1 until PlayAddEffect lets it catch up.
    UserData::Instance().AddRes(ResourceId::RESOURCE_ITEM_MATCH_ID, 3,
                                BiEventRovanti::ITEM_CHANGE_REASON_IAP);
    Play(0.1f);
    EXPECT_EQ(Count(), "1");
    UIGameMainController::PlayAddEffect(2);
    EXPECT_EQ(Count(), "4");
}

TEST_F(DisplayTest, WhoeverIsStuckIsShownWhatHelps) {
    Saved().PlayedLevelCount = 20;
    Enter(10030);
    ASSERT_TRUE(Comes(IsPlaying));
    for (const int prop : {2, 3}) Board().PresentBoostUnlock(prop);
    // Taps on the worst tile until the board has no hint left, which fills the row without a match
    // to go for.
    while (!Board().Board().TilesToHint().empty()) {
        ASSERT_TRUE(Tap(WorstTile()));
        Play(1);
    }
    const auto sways = [](const char* button) {
        const SceneObject* icon = Seen(std::string(button) + "/PropsIcon");
        return icon && icon->Get<Animator>()->Current() == "Sway";
    };
    // The hint may take a while, so Comes gets a longer limit. The shuffle button is looked at
    // after the sway has begun, when a wrong hint would show as well.
    EXPECT_TRUE(Comes([&] { return sways(magnet); }, 15)) << "a full row doesn't get emptier by a shuffle";
    EXPECT_FALSE(sways("Root/RightBottomGroup/ShuffleButton"));
}

// Who was further already when a prop came gets some once: on the first plain level.
TEST_F(DisplayTest, LatecomersGetEachPropOnce) {
    AddLevels(LikeTheFirst(1, R"("type": 1, "matchTime": 110)"));
    Saved().PlayedLevelCount = 30;
    // Both stocks start at 0, so whatever is counted later was given by the game.
    for (const int prop : {2, 3}) UserData::Instance().SetRes(ResourceId(prop), 0);
    const auto expect = [](int amount) {
        for (const int prop : {2, 3})
            EXPECT_EQ(UserDataModel::Instance().GetResourceAmount(prop), amount) << prop;
    };
    Enter(1);
    ASSERT_TRUE(Comes(IsPlaying));
    Play(0.1f);
    expect(0);
    // The first round brings 3 of each prop. The second starts the same level again and must leave
    // them at 3, not 6.
    for (int time = 0; time < 2; ++time) {
        PlayNext(10001);
        expect(3);
    }
}

// Whatever the player does after the end is up to the windows that follow.
TEST_F(DisplayTest, IsDeafFromTheEndToTheNextLevel) {
    Enter(10001);
    ASSERT_TRUE(Comes(IsPlaying));
    const auto tap = [](const char* button) {
        UIGameMainController::Instance()->Owner().Find(button)->Get<Button>()->Tap();
    };
    // Ends the level while its display is still there, so both taps reach buttons of a level that
    // is over.
    LevelDataModel::Instance().GameForceQuit();
    tap("Root/RightGroup/EditButton");
    tap("Root/RightGroup/StopButton");
    EXPECT_FALSE(UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIExitTile));
    EXPECT_FALSE(UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIGamePause));
    PlayNext(10001);
    tap("Root/RightGroup/StopButton");
    EXPECT_TRUE(UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIGamePause));
    EXPECT_TRUE(IsPaused());
    // Back closes the pause window, and that alone has to let the level go on.
    UIManager::Instance().Back();
    Play(0.5f);
    EXPECT_FALSE(IsPaused());
}

// Leaving and giving up cost what the level has cost, whatever has come since. Where a question follows, that
// one says so.
TEST_F(DisplayTest, TheWaysOutNameTheirPrice) {
    auto& level = LevelDataModel::Instance();
    // Opens the window, joins the texts of its visible labels with that name and closes it again.
    // An empty result means that no such label could be seen.
    const auto shown = [](const std::string& window, const std::string& label) {
        std::string text;
        for (const auto* hint : UIManager::Instance().OpenWindow(window)->Owner().GetAll<LocalizeRichText>())
            if (hint->Owner().name == label && hint->Owner().IsActive()) text += hint->GetText();
        UIManager::Instance().CloseWindow(window, true);
        return text;
    };
    // The question about leaving names the price in each case. The window of giving up stays
    // silent where isAsked is true, because another question follows there.
    const auto expect = [&](const std::string& words, bool isAsked = false) {
        const std::string price = LocalizationManager::Instance().GetLocalizedString("&key." + words);
        EXPECT_EQ(shown(LeaveQuestion::Path(), "TextHint"), price);
        EXPECT_EQ(shown(UINameConst::UIResurrect, "PriceOfGivingUp"), isAsked ? "" : price);
    };
    AddLevels(LikeTheFirst(1, R"("bannerTreasure": 1)"));
    Enter(10001);
    ASSERT_TRUE(Comes(IsPlaying));
    EnergyModel::Instance().SetEnergy(0);
    expect("UI_game_leave_last_energy_text");
    // Comes after the level was entered, so leaving still costs the energy that was paid for it.
    EnergyModel::Instance().SetEnergyUnlimitedTimeDirectly(60'000);
    expect("UI_game_leave_energy_text");
    for (const auto event : {ActivityType::SummerBeach, ActivityType::Christmas2021}) {
        OpenEvent(event);
        ASSERT_TRUE(Comes([=] { return IsOpen(event); }));
        level.LevelActivityType = event;
        const bool isBeach = event == ActivityType::SummerBeach;
        expect(isBeach ? "UI_beach_lose_text" : "UI_christmas_lose_text", isBeach);
    }
    level.LevelActivityType = ActivityType::ActivityNone;
    // This level starts while energy is unlimited, unlike the one before. It has cost nothing, and
    // the text changes accordingly.
    PlayNext(10001);
    expect("Train_tile_exit_txt");
    level.CurLevelChest.emplace();
    expect("UI_game_lose_chest_text", true);
    PlayNext(1);
    expect("Train_tile_exit_txt");
    ASSERT_TRUE(TapThreeAlike());
    Play(3);
    // Before the first match there was no treasure to lose and the plain text was right. One match
    // later the question names the treasure and its amount, 5.
    expect("UI_game_lose_treasure_text");
    EXPECT_THAT(shown(LeaveQuestion::Path(), "Text"), HasSubstr("5"));
}

// Without the display nobody could see how far he is, nor leave.
TEST_F(DisplayTest, WithoutItTheWayLeadsHome) {
    // Has to be in place before Enter, as the display is loaded on the way into the level.
    files["Prefabs/UI/Tile/UIGameMain"] = "broken";
    Enter(10001);
    EXPECT_TRUE(Comes(IsAtHome));
    Forgive(HasSubstr("UIGameMain"));
    Forgive(HasSubstr("Level 10001 can't be played"));
}

// A level is played, paused and left without any of its other windows.
TEST_F(DisplayTest, NoOtherWindowIsNeeded) {
    for (const char* window : {"UIGameTargetTime", "UIGamePause", "UIExit", "UILoseBoxHint"})
        files[std::string("Prefabs/UI/Tile/") + window] = "broken";
    Enter(10010);  // Against the clock.
    ASSERT_TRUE(Comes(IsPlaying));
    auto& display = *UIGameMainController::Instance();
    display.SimulateButtonClick("Root/RightGroup/StopButton");
    display.SimulateButtonClick("Root/RightGroup/EditButton");
    Play(0.5f);
    // A pause whose window didn't open must not last, since no button would be there to end it.
    EXPECT_FALSE(IsPaused());
    for (const char* window : {"UIGameTargetTime", "UIGamePause", "UIExit"}) Forgive(HasSubstr(window));
}

}  // namespace
