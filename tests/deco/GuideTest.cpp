/*
 * Plays the guided lessons in the real windows and checks when they begin, which taps they let
 * through and when they count as learned. A lesson is started by a trigger or by the game itself,
 * shows a hole over its target, and is noted in the stored list of finished steps at its end. The
 * fixtures read that list directly and tap wherever the hole is. Some tests put a small table in
 * place of the real one, which has to be read before the level is entered.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "deco/guide/GuideDataConfigManager.h"
#include "deco/guide/GuideSubSystem.h"
#include "deco/inventory/InventorySubSystem.h"
#include "engine/draw/Camera.h"
#include "engine/system/Program.h"
#include "engine/ui/Button.h"
#include "engine/ui/Touch.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "home/visit/StateInHome.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/ResourceId.h"
#include "support/Levels.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

using enum GuideTriggerType;

// The lessons of the real table, in the real windows.
class GuideTest : public LevelTest {
protected:
    // Begins with no lesson learned, whatever the save of the base fixture holds; otherwise
    // finished ones would not be shown.
    GuideTest() { Learned().Clear(); }

    // The stored list itself, not a copy: what the game notes is seen here at once, and what a
    // test adds counts for the game.
    static StorageList<int>& Learned() {
        return StorageManager::Instance().GetStorage<StorageMain>()->Guide.FinishedGuideStep;
    }
    static GuideSubSystem& Guide() { return GuideSubSystem::Instance(); }
    static bool IsLearned(int lesson) { return Learned().Contains(lesson); }
    // Only an active object is found, so null means that no hole is shown at the moment.
    static SceneObject* Hole() { return SceneObject::FindActive("Hole"); }
    // Waits until the hole is there and also has a place that can be touched. False means that it
    // never came.
    static bool TapHole() {
        if (!Comes([] { return Hole() && Touch::PlaceOn(*Hole()); })) return false;
        Tap(*Touch::PlaceOn(*Hole()));
        return true;
    }
    // Steps in place of the game's own.
    static void ReadTable(const std::string& steps) {
        files["Configs/Home/guidedata"] = R"({"step": [)" + steps + "]}";
        GuideDataConfigManager::Instance().InitConfigs();
    }
    // The guide is set up anew before the level begins, so it starts from the cleared list. An
    // ASSERT that fails in here leaves only this helper, not the test that calls it.
    static void BeInLevel(int level) {
        Guide().Init();
        Enter(level);
        ASSERT_TRUE(Comes(IsPlaying));
    }
};

TEST_F(GuideTest, TheFirstThreeTapsAreTheFirstTriple) {
    BeInLevel(10001);
    ASSERT_TRUE(Comes(Hole));
    EXPECT_TRUE(Touch::Answers(*Touch::PlaceOn(*Hole())));
    EXPECT_FALSE(Touch::Answers({5, 5})) << "a finger would show there";
    // Every round taps beside the hole first, which must do nothing, and then into it. Three taps
    // that count make one triple, as the crash count below shows.
    for (int tap = 0; tap < 3; ++tap) {
        Tap({5, 5});  // Beside the hole.
        EXPECT_TRUE(TapHole());
    }
    Play(2);
    EXPECT_EQ(Board().Board().TileCrashCount(), 1);
    EXPECT_TRUE(IsLearned(1011));
    EXPECT_FALSE(Guide().IsRunning());
    // With the lesson over, other tiles can be tapped again.
    EXPECT_TRUE(Tap(1017));
}

TEST_F(GuideTest, APropIsUsedByTheTapThatItAsksFor) {
    BeInLevel(10002);
    // Each prop with the lesson that teaches it.
    for (const auto& [prop, lesson] : {std::pair(2, 1041), std::pair(3, 1042)}) {
        // The sum of both counters, so one check fits either prop: whichever is used, it must grow
        // by exactly one.
        const auto uses = [] {
            const auto& level = LevelDataModel::Instance().LevelRuntime();
            return level.UseMathBoostTimes + level.UseRefreshBoostTimes;
        };
        const int before = uses();
        ASSERT_TRUE(Guide().TriggerGuide(UnlockBoost, {prop}));
        EXPECT_TRUE(TapHole());
        EXPECT_EQ(uses(), before + 1);
        EXPECT_TRUE(IsLearned(lesson));
        Play(5);
    }
}

TEST_F(GuideTest, WhoeverOwnsHisFirstEffectIsLedToHisChoice) {
    // Given before the level is entered, so that the lesson begins by itself there, without a
    // trigger from the test.
    InventorySubSystem::Instance().GiveTileEffect(1);
    BeInLevel(10002);
    ASSERT_TRUE(Comes([] { return Guide().CurGuideTrigger() == 990201; }));
    EXPECT_TRUE(TapHole());
    Play(0.5f);  // The break opens.
    EXPECT_TRUE(TapHole());
    EXPECT_TRUE(Comes(
        [] { return UIManager::Instance().GetOpenedWindowByPath(UINameConst::UITileEffectInventory); }));
    EXPECT_TRUE(IsLearned(990201));
}

// Seven tiles without a triple among them.
TEST_F(GuideTest, TheFirstFullRowIsRevivedForNothing) {
    for (const bool isShown : {false, true}) {
        SCOPED_TRACE(isShown ? "with its lesson" : "whose lesson can't be shown");
        BeInLevel(10012);
        BePoor();
        SceneObject* row = UIManager::Instance()
                               .GetOpenedWindowByPath(UINameConst::UIGameMain)
                               ->Owner()
                               .Find("Root/LeftGroup/UILevelInfo/CollectionBanner");
        // Takes away what the lesson points at. The lesson can't be shown then, and the level has
        // to end in the usual way instead of waiting for a tap.
        if (!isShown) row->SetActive(false);
        // How many tiles of each kind lie in the row. A third one is never taken, so no triple can
        // clear the row: seven tiles may be two each of three kinds and one of a fourth.
        std::map<int, int> seated;
        while (Board().IsPlaying()) {
            const auto open = Board().Board().TopItems();
            const auto tile = std::ranges::find_if(
                open, [&](const M3Item* tile) { return tile->CanSelect() && seated[tile->kind] < 2; });
            // Without this the loop could run on with nothing left to tap.
            ASSERT_NE(tile, open.end());
            ++seated[(*tile)->kind];
            ASSERT_TRUE(Tap((*tile)->id));
            Play(1);
        }
        if (isShown) {
            // Two taps lead through the lesson, and the same level goes on with one revival
            // counted.
            EXPECT_TRUE(TapHole());
            EXPECT_TRUE(TapHole());
            EXPECT_TRUE(Comes(IsPlaying));
            EXPECT_EQ(LevelDataModel::Instance().LevelRuntime().ResurrectTimes, 1);
        } else {
            EXPECT_TRUE(Comes([] { return LevelDataModel::Instance().IsOver(); }));
        }
        EXPECT_EQ(IsLearned(1101), isShown);
        // Leaves no window of this level behind for the second round.
        UIManager::Instance().CloseAllWindows();
    }
}

// A tap on the button of lesson 1 begins lesson 2, as a purchase may do.
TEST_F(GuideTest, EachLessonIsLearnedByItsOwnEnd) {
    constexpr const char* button = "Root/RightGroup/StopButton";
    // Both lessons share this step. The button is filled in twice, as the place of the hole and as
    // what a tap on it clicks; the doubled braces further down become single ones in the table.
    const std::string step = fmt::format(
        R"("trigger": 7, "hasMask": true, "holeRadius": 50, "actionParam1": "UIGameMain", "actionParam2": "{0}",
           "actionParam3": "SimulateButtonClick", "actionParam4": "{0}")",
        button);
    ReadTable(fmt::format(R"({{"id": 1, {0}}}, {{"id": 2, {0}}})", step));
    BeInLevel(10002);
    UIWindow* display = UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIGameMain);
    // Lesson 2 is triggered from within the tap that ends lesson 1, so the current lesson may
    // already be the second one when the first is noted as learned.
    display->Owner().GetAt<Button>(button)->tapped.Add([] { Guide().TriggerGuide(ComplexWriteInCode, {2}); });

    Guide().TriggerGuide(ComplexWriteInCode, {1});
    EXPECT_TRUE(TapHole());
    EXPECT_TRUE(IsLearned(1));
    EXPECT_FALSE(IsLearned(2));
    EXPECT_EQ(Guide().CurGuideTrigger(), 2);
    // The tap was a real one on the stop button, so the pause has opened as well.
    UIManager::Instance().CloseWindow(UINameConst::UIGamePause, true);
    GuideDataConfigManager::Instance().InitConfigs();
}

TEST_F(GuideTest, AHandShowsADragAndAnyTapLeadsOn) {
    ReadTable(R"({"id": 1, "nextId": 2, "trigger": 7, "actionType": 2, "hasMask": true, "holeRadius": 50,
                  "hasArrow": true, "dragOffset": [0, 100]},
                 {"id": 2, "dialogKey": "UI_button_ok", "dialogPos": [0, 0]})");
    BeInLevel(10002);
    ASSERT_TRUE(Guide().TriggerGuide(ComplexWriteInCode, {1}));
    // Kept for later, because once the hand is switched off it can't be found by this search any
    // more.
    const SceneObject* hand = SceneObject::FindActive("GuideArrow");
    ASSERT_TRUE(hand);
    const float start = hand->LocalPosition().y;
    // Looks at 0.5, 1.5 and 2.5 seconds. The drag of 100 starts again every second, so the hand is
    // halfway each time, 50 from its start.
    for (const float seconds : {0.5f, 1.0f, 1.0f}) {  // Each second anew.
        Play(seconds);
        EXPECT_NEAR(hand->LocalPosition().y - start, 50, 5);
    }
    Tap({5, 5});
    EXPECT_FALSE(hand->IsActive());
    EXPECT_TRUE(Guide().IsRunning()) << "something is still said";
    // Step 1 leads on to step 2, and the lesson is learned only when the last of its steps is
    // over.
    EXPECT_FALSE(IsLearned(1));
    Play(0.5f);
    Tap({5, 5});
    EXPECT_FALSE(Guide().IsRunning());
    EXPECT_TRUE(IsLearned(1));
    GuideDataConfigManager::Instance().InitConfigs();
}

// At home, with the lesson that points at the play button.
class GuideAtHomeTest : public GuideTest {
protected:
    GuideAtHomeTest() {
        Press(UINameConst::UILogin, "ButtonGroup/PlayButton");
        Comes(IsAtHome);
        Play(2);
        Guide().TriggerGuide(Story, {1010201});
        Play(1);
    }
    // Looked up anew at each call, since the window, and the button with it, may have been closed
    // and opened in between.
    static SceneObject& Target() {
        return *UIManager::Instance()
                    .GetOpenedWindowByPath(UINameConst::UIMainGroup)
                    ->Owner()
                    .Find("Root/Bottom/MsgUI/BtnNextGoToLevel");
    }
};

TEST_F(GuideAtHomeTest, ALessonWithoutItsTargetLetsThePlayerGoAndComesBackWithIt) {
    const auto push = [](float by) { Target().SetLocalPosition(Target().LocalPosition() + Vec3(by, 0)); };
    const struct {
        const char* what;
        // What takes the target away, and what brings it back. Each pair must undo itself, as the
        // next case starts from where this one ends.
        std::function<void()> happens, ends;
    } cases[] = {
        {"hidden", [] { Target().SetActive(false); }, [] { Target().SetActive(true); }},
        {"outside of the window", [=] { push(900); }, [=] { push(-900); }},
        {"covered", [] { UIManager::Instance().OpenWindow(UINameConst::Settings); },
         [] { UIManager::Instance().CloseWindow(UINameConst::Settings, true); }},
        {"gone with its window", [] { UIManager::Instance().CloseWindow(UINameConst::UIMainGroup, true); },
         UIMainGroupController::Show}};
    Learned().Add(1001);  // Or the sofa would be next.
    Guide().Init();
    Guide().TriggerGuide(Story, {1010201});
    for (const auto& [what, happens, ends] : cases) {
        SCOPED_TRACE(what);
        // True at first because of the trigger above, and in later rounds because the lesson has
        // come back by itself.
        ASSERT_TRUE(Guide().IsRunning());
        happens();
        // Long enough for the guide to give up on its target and let the player go.
        Play(5);
        EXPECT_FALSE(Guide().IsRunning());
        EXPECT_FALSE(Hole());
        ends();
        EXPECT_TRUE(Comes(Hole));
    }
    EXPECT_TRUE(TapHole());
    EXPECT_TRUE(IsLearned(1061));
}

// The back key closes what the hand has led him to.
TEST_F(GuideAtHomeTest, WhoeverTurnsBackIsLedFromTheBeginning) {
    // The buy button stands for the window into which the hand leads him.
    const auto buying = [] { return SceneObject::FindActive("BuyButton") != nullptr; };
    ASSERT_TRUE(Guide().TriggerGuide(Story, {1010101}));
    // The second way shows that turning back once doesn't use the lesson up: the hole has to
    // return each time and nothing is noted as learned.
    for (int way = 0; way < 2; ++way) {
        EXPECT_TRUE(TapHole());
        EXPECT_TRUE(Comes(buying));
        Play(1);
        Program::PressBack();
        Play(0.5f);
        EXPECT_TRUE(Comes([=] { return !buying() && Hole(); }));
    }
    EXPECT_FALSE(IsLearned(1001));
}

TEST_F(GuideAtHomeTest, WhoeverQuitsInALessonIsLedAtHisNextVisit) {
    // Drops the running lesson as a new start of the game would. The check at home then has to
    // find the unlearned lesson on its own.
    Guide().Init();
    EXPECT_FALSE(Guide().IsRunning());
    StateInHome::Instance().ExternalCheck();
    EXPECT_TRUE(Comes(Hole));
    EXPECT_EQ(Guide().CurGuideTrigger(), 1001);
}

TEST_F(GuideAtHomeTest, TheHoleStaysOnItsTargetInEveryWindow) {
    // From the middle of the hole to that of its target. Both are asked again after each resize,
    // because both may move.
    const auto distance = [] { return (Hole()->Position().XY() - Target().Position().XY()).Length(); };
    // Three different shapes, with a width of about 1.78, 1.33 and 2.39 times the height.
    for (const auto& [width, height] : {std::pair(1365, 768), std::pair(1024, 768), std::pair(1720, 720)}) {
        Resize(width, height);
        Play(0.1f);
        EXPECT_LT(distance(), 0.05f);
    }
}

}  // namespace
