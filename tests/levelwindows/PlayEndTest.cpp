#include "tilegame/progression/PlayEnd.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <cstdlib>
#include <random>

#include "core/events/EventDispatcher.h"
#include "deco/guide/GuideSubSystem.h"
#include "engine/objects/Scenes.h"
#include "engine/system/Program.h"
#include "engine/time/Animator.h"
#include "engine/time/Clock.h"
#include "engine/ui/Touch.h"
#include "levelwindows/LevelWindow.h"
#include "levelwindows/hud/UIGameMainController.h"
#include "scenes/ClientMgr.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/EnergyModel.h"
#include "storage/resources/UserData.h"
#include "support/Levels.h"
#include "tilegame/board/M3GameEvents.h"
#include "tilegame/progression/LevelDataModel.h"
#include "tilegame/progression/M3ConfigManager.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"
#include "util/CommonUtils.h"

namespace {

// What can be played: the easy board of level 10001, or one with more kinds than seats.
enum Level { Plain = 1, Timed, TwoBoards, TimedTwoBoards, Hard, TimedHard };

// How plays end, for people who don't wait for it.
class PlayEndTest : public LevelTest {
protected:
    PlayEndTest() {
        const std::string timed = R"("type": 1, "matchTime": 60)", first = R"("firstStageLevelGroup": 90)";
        const auto hard = [](int id, const std::string& more) {
            const int layout = M3ConfigManager::Instance().GetLevelConfig(10012)->layout;
            return fmt::format(R"({{"id": {}, "layout": {}, "difficulty": 12{}}})", id, layout, more);
        };
        AddLevels(
            LikeTheFirst(Plain, R"("type": 0)") + "," + LikeTheFirst(Timed, timed) + "," +
                LikeTheFirst(TwoBoards, first) + "," + LikeTheFirst(TimedTwoBoards, timed + "," + first) +
                "," + hard(Hard, "") + "," + hard(TimedHard, "," + timed),
            R"({"id": 90, "groupLevel": "10001"}, {"id": 91, "groupType": "9501", "groupLevel": "1#6"})");
        BePoor();
    }

    static LevelDataModel& Now() { return LevelDataModel::Instance(); }
    static int Own(ResourceId resource) { return UserData::Instance().GetRes(resource); }
    static void SetPurse(int diamonds, int hearts) {
        UserData::Instance().SetRes(ResourceId::Diamond, diamonds);
        UserData::Instance().SetRes(ResourceId::RESOURCE_ITEM_REVIVE_ID, hearts);
    }

    // The windows that levels open: "UIExit UILoseBoxHint".
    static std::string Windows() {
        std::string names;
        for (const LevelWindow* window : UIRoot::Instance().mRoot->GetAll<LevelWindow>())
            if (window->IsWindowOpened())
                names += (names.empty() ? "" : " ") + window->WindowName().substr(5);
        return names;
    }
    // "fail UIRetry": the outcome, if there is one, and the windows.
    static std::string End() {
        return (Now().IsOver() ? Now().LevelResult().LevelResultStr : "open") + " " + Windows();
    }
    // The guide will show him once more how to go on.
    static void ForgetFirstFullRow() {
        constexpr int lesson = 1101;
        auto& learned = StorageManager::Instance().GetStorage<StorageMain>()->Guide.FinishedGuideStep;
        learned.Remove(lesson);
        GuideSubSystem::Instance().Init();
    }
    static bool IsClockHurrying() {
        const SceneObject* clock = UIGameMainController::Instance()->GetClockJumpTarget();
        return clock->Parent()->IsActive() && clock->Parent()->Get<Animator>()->Current() == "Loop";
    }

    // ---- Last moves ----

    static void TapLastThree() {
        for (const int tile : Taps(10001)) ASSERT_TRUE(Tap(tile));
    }
    static void FillRow() {
        while (Board().Board().CanGoOn()) ASSERT_TRUE(Tap(WorstTile()));
    }
    static void LetTimeRunOut() {
        Board().StartCountDown = true;
        Board().AddFastCrashTime(-Board().FastCrashLeftTime());
    }

    // Taps everything beside the board, with a finger.
    static void TapAround() {
        for (const char* button :
             {"Root/RightGroup/EditButton", "Root/RightGroup/StopButton", "Root/RightBottomGroup/PropButton",
              "Root/RightBottomGroup/ShuffleButton"}) {
            const SceneObject* object = UIGameMainController::Instance()->Owner().Find(button);
            if (const auto place = Touch::PlaceOn(*object)) Tap(*place);
        }
    }

    // As the windows of a level do it.
    static void GoHome() {
        Now().GameForceQuit();
        ClientMgr::Instance().BeforeEnterWorld({.UseMiddleTransition = true});
    }
};

// What he does, what he has, and where that leads. Then he goes on by the button of the window; what he has
// paid for comes, and nothing of the old play lies over the new one.
TEST_F(PlayEndTest, EachLeadsToOneWindowAndOn) {
    const auto lastThree = TapLastThree;
    const auto fullRow = FillRow;
    const auto noTime = LetTimeRunOut;
    const auto both = [](void (*moves)()) {
        return [moves] {
            moves();
            LetTimeRunOut();
        };
    };
    const auto fullRowFirst = [] {
        FillRow();
        ASSERT_TRUE(Comes([] { return !IsPlaying(); }));
        LetTimeRunOut();
    };
    const char *next = "Root/ButtonPlay", *retry = "Root/UI/ButtonRetry",
               *revive = "Root/UI/ButtonResurgence", *moreTime = "Root/UI/ButtonPlayOn";
    const struct {
        const char* when;
        Level level;
        std::function<void()> moves;
        int diamonds, hearts;
        const char* end;
        const char* button;
        int diamondsLeft, heartsLeft;
    } cases[] = {
        {"the last three vanish", Plain, lastThree, 0, 0, "pass UISuccess", next, 0, 0},
        {"the first board is cleared", TwoBoards, lastThree, 0, 0, "open ", nullptr, 0, 0},
        {"the row is full", Hard, fullRow, 0, 0, "fail UIRetry", retry, 0, 0},
        {"the same with a heart", Hard, fullRow, 0, 1, "open UIResurgence", revive, 0, 0},
        {"the time is up", Timed, noTime, 9, 0, "fail UIRetry", retry, 9, 0},
        {"the same with diamonds", Timed, noTime, 19, 0, "open UITimeUp", moreTime, 9, 0},
        {"while the last three vanish", Timed, both(lastThree), 0, 0, "pass UISuccess", next, 0, 0},
        {"the same with diamonds", Timed, both(lastThree), 19, 0, "pass UISuccess", next, 19, 0},
        {"as the row gets full", TimedHard, both(fullRow), 0, 0, "fail UIRetry", retry, 0, 0},
        {"the same with a heart", TimedHard, both(fullRow), 0, 1, "open UIResurgence", revive, 0, 0},
        {"when the row is full", TimedHard, fullRowFirst, 10, 1, "open UIResurgence", revive, 10, 0},
        {"as the first board is cleared", TimedTwoBoards, both(lastThree), 0, 0, "fail UIRetry", retry, 0, 0},
        {"the same with diamonds", TimedTwoBoards, both(lastThree), 10, 0, "open UITimeUp", moreTime, 0, 0}};
    for (const auto& [when, level, moves, diamonds, hearts, end, button, diamondsLeft, heartsLeft] : cases) {
        SCOPED_TRACE(when);
        SetPurse(diamonds, hearts);
        Enter(level);
        ASSERT_TRUE(Comes(CanPlay));
        UIGameMainController::Instance()->ShowFastCrashTip2();
        moves();
        for (int time = 0; time < 4; ++time) {
            if (time == 0 || button) TapAround();  // The second board can be left again.
            Play(0.3f);
        }
        Play(0.7f);
        EXPECT_EQ(End(), end);
        if (button) {
            EXPECT_FALSE(IsClockHurrying());
            const auto window = [button = button] {
                for (UIWindow* open : UIRoot::Instance().mRoot->GetAll<UIWindow>())
                    if (open->IsWindowOpened() && open->Owner().Find(button)) return open;
                return static_cast<UIWindow*>(nullptr);
            };
            ASSERT_TRUE(Comes(window)) << End();
            window()->SimulateButtonClick(button);
        }
        ASSERT_TRUE(Comes(CanPlay) || Comes(CanPlay));  // A revive takes its time.
        Play(2);
        EXPECT_EQ(End(), "open ");
        EXPECT_EQ(Own(ResourceId::Diamond), diamondsLeft);
        EXPECT_EQ(Own(ResourceId::RESOURCE_ITEM_REVIVE_ID), heartsLeft);
        GoHome();
        ASSERT_TRUE(Comes(IsAtHome));
    }
}

// Whatever is under way when he leaves stays behind. Until the curtain has closed he sees the level as it
// was.
TEST_F(PlayEndTest, NothingFollowsHimHome) {
    const struct {
        const char* when;
        Level level;
        std::function<void()> moves;
    } cases[] = {{"while the clock is shown to him", Timed, [] {}},
                 {"when the first board is cleared", TwoBoards, TapLastThree},
                 {"when the row is full", Hard, FillRow},
                 {"when the time is up", Timed, LetTimeRunOut}};
    for (const auto& [when, level, moves] : cases)
        for (const float later : {0.0f, 0.2f, 0.5f, 0.9f}) {
            SCOPED_TRACE(testing::Message() << when << ", " << later << " seconds later");
            Enter(level);
            ASSERT_TRUE(Comes([] { return M3GameManager::Instance() && !Board().Board().Layers().empty(); }));
            if (moves) moves();
            Play(later);
            GoHome();
            ASSERT_TRUE(Comes([] {
                const bool isSeen = Scenes::Current() == "TileGameScene";
                EXPECT_EQ(UIGameMainController::Instance() != nullptr, isSeen);
                return IsAtHome();
            }));
            Play(2);
            EXPECT_EQ(Windows(), "");
        }
}

// With a chest there is more to lose, and a single question says so. Whatever he answers but "Leave" leads
// back to his board, and nothing comes twice.
TEST_F(PlayEndTest, AChestIsLostByLeavingAlone) {
    Enter(Plain);
    ASSERT_TRUE(Comes(CanPlay));
    Now().CurLevelChest = LevelChestData{.id = 1, .type = LevelChestType::RandomChest};
    const auto leave = [] {
        TapAround();
        ASSERT_TRUE(Comes([] { return Windows() == "UILoseBoxHint"; }));
    };
    for (const char* stay : {"Root/UI/ButtonPlayOn", "Root/UI/ButtonClose", ""}) {
        leave();
        *stay ? void(Press(UINameConst::UILoseChest, stay)) : Program::PressBack();
        EXPECT_TRUE(Comes(CanPlay)) << stay;
        EXPECT_EQ(End(), "open ") << stay;
    }
    leave();
    ASSERT_TRUE(Press(UINameConst::UILoseChest, "Root/UI/ButtonExit"));
    ASSERT_TRUE(Comes([] { return Now().IsOver(); }));
    EXPECT_EQ(End(), "quit ");
    ASSERT_TRUE(Comes(IsAtHome));
    EXPECT_EQ(Windows(), "");
}

// The same question comes when he closes the game's window.
TEST_F(PlayEndTest, AChestIsAskedForBeforeTheGameEnds) {
    Enter(Plain);
    ASSERT_TRUE(Comes(CanPlay));
    Now().CurLevelChest = LevelChestData{.id = 1, .type = LevelChestType::RandomChest};
    Program::Close();
    ASSERT_TRUE(Press(UINameConst::UILoseChest, "Root/UI/ButtonPlayOn"));
    EXPECT_TRUE(Comes(CanPlay));
    EXPECT_FALSE(Program::IsEnding());
    Program::Close();
    ASSERT_TRUE(Press(UINameConst::UILoseChest, "Root/UI/ButtonExit"));
    EXPECT_TRUE(Comes([] { return Program::IsEnding(); }));
    EXPECT_EQ(End(), "quit ");
}

// What he plays for never lies over a question.
TEST_F(PlayEndTest, WhatHePlaysForWaitsForHisAnswer) {
    Enter(Timed);
    ASSERT_TRUE(Comes([] { return M3GameManager::Instance() && !Board().Board().Layers().empty(); }));
    UIGameMainController::Instance()->SimulateButtonClick("Root/RightGroup/EditButton");
    Play(4);
    EXPECT_EQ(Windows(), "UIExit");
    ASSERT_TRUE(Press(UINameConst::UIExitTile, "Root/ButtonPlayOn"));
    EXPECT_TRUE(Comes([] { return Windows() == "UIGameTargetTime"; }));
}

// Whoever closes the game's window is asked as long as the level can still be won. Before it has begun, it
// costs him nothing.
TEST_F(PlayEndTest, WhoClosesTheGameIsAskedFirst) {
    const auto closeAndStay = [](const std::string& windows) {
        Program::Close();
        EXPECT_EQ(Windows(), windows + "UIExit");
        Play(1);
        ASSERT_TRUE(Press(UINameConst::UIExitTile, "Root/ButtonPlayOn"));
        EXPECT_FALSE(Program::IsEnding());
    };
    SetPurse(0, 1);
    Enter(Hard);
    ASSERT_TRUE(Comes([] { return M3GameManager::Instance() && !Board().Board().Layers().empty(); }));
    closeAndStay("");
    ASSERT_TRUE(Comes(CanPlay));
    FillRow();
    ASSERT_TRUE(Comes([] { return Windows() == "UIResurgence"; }));
    closeAndStay("UIResurgence ");
    EXPECT_TRUE(Comes([] { return Windows() == "UIResurgence"; }));
    GoHome();
    ASSERT_TRUE(Comes(IsAtHome));

    EnergyModel::Instance().SetEnergyUnlimitedTimeDirectly(0);
    const int energy = EnergyModel::Instance().EnergyNumber();
    Enter(Plain);
    Program::Close();
    EXPECT_TRUE(Program::IsEnding());
    Play(2);
    EXPECT_EQ(EnergyModel::Instance().EnergyNumber(), energy);
}

// Tiles, buttons and windows, tapped without any sense, while the clocks run out after a few seconds. Each
// play ends, nothing is paid in vain, and no window of one play lies over the next. BOARDS=5000 plays longer.
TEST_F(PlayEndTest, AnyTapsAroundShortLevelsLeadOn) {
    const char* wish = std::getenv("BOARDS");
    const int wanted = wish ? std::atoi(wish) : 25;
    auto& saved = *StorageManager::Instance().GetStorage<StorageM3Game>();
    std::minstd_rand random{unsigned(wanted)};
    const auto chance = [&](int of) { return int(random() % of); };

    int boards = 0;
    std::map<std::string, int> ends;
    double lastNews = 0;
    bool isOwed = false;  // He has paid for a second chance, and couldn't go on yet.
    auto& events = EventDispatcher::Instance();
    events.AddEvent(M3GameEvent::M3_LEVEL_ENTER, [&](const BaseEvent&) {
        EXPECT_EQ(Windows(), "") << "over board " << boards;
        lastNews = Clock::RealTime();
        isOwed = false;
    });
    events.AddEvent(M3GameEvent::M3_LEVEL_START, [&](const BaseEvent&) {
        ++boards;
        saved.LevelGroupIndex.Set(91, chance(6));  // Any of them comes next,
        saved.PlayedLevelCount = 0;                // and never the last level of the game.
        SetPurse(chance(3) * 10, chance(4) == 0);
        if (chance(2)) ForgetFirstFullRow();
        for (const int prop : {2, 3}) UserData::Instance().SetRes(ResourceId(prop), chance(2));
        if (Now().CurLevelType() == LevelType::FastCrash)
            Board().AddFastCrashTime(2 + chance(6) - Board().FastCrashLeftTime());
    });

    const auto tap = [&] {
        const auto targets = Touch::Targets();
        // Now and then he sees what belongs together, or he would never win.
        const auto hints = Board().Board().TilesToHint();
        const auto& open = chance(4) > 0 && !hints.empty() ? hints : Board().Board().TopItems();
        const int tile = open.empty() ? 0 : open[chance(int(open.size()))]->id;
        const auto place = Board().PlaceToTouch(tile);
        if (place && chance(10) > 0)
            Tap(*place);
        else if (!targets.empty())
            Tap(targets[chance(int(targets.size()))].at);
    };
    while (boards < wanted && !HasFailure()) {
        if (IsAtHome() || Place() == "Login LoginScene") {
            Play(1);
            EXPECT_EQ(Windows(), "") << "at home";
            saved.UseJumpGroup = true;
            saved.JumpInLevelGroup = 91;
            saved.LeftLevelCount4Jump = 1000;
            CommonUtils::FillNextGameLevel(false);
            Enter(Now().CurrLevelID());
            Play(0.1f);
        }
        const int purse = Own(ResourceId::Diamond) + Own(ResourceId::RESOURCE_ITEM_REVIVE_ID);
        const bool wasOver = Now().IsOver(), wasAsked = PlayEnd::Instance().IsNear();
        const int board = boards;
        if (M3GameManager::Instance()) tap();
        Play(float(chance(12)) / 60);
        if (CanPlay()) isOwed = false;
        if (!wasOver && Now().IsOver()) {
            ++ends[Now().LevelResult().LevelResultStr];
            const bool hasLeft = Now().LevelResult().LevelResultStr == LevelResultVO::STRING_RESULT_QUIT;
            EXPECT_TRUE(hasLeft || !isOwed) << "paid in vain on board " << boards;
        }
        if (wasAsked && board == boards &&
            Own(ResourceId::Diamond) + Own(ResourceId::RESOURCE_ITEM_REVIVE_ID) < purse)
            isOwed = !CanPlay();
        ASSERT_LT(Clock::RealTime() - lastNews, 120) << "no way on from " << Place() << ", " << End();
    }
    for (const auto& [end, count] : ends) RecordProperty(end, count);
    fmt::print("{} boards: {} won, {} lost, {} left\n", boards, ends["pass"], ends["fail"], ends["quit"]);
}

}  // namespace
