/*
 * Plays two levels against the clock through the whole running game: a case enters a level with a
 * set number of diamonds, taps tiles, lets time pass with Play, and then looks at the seconds
 * left, the open window and the result of the level. Time, diamonds and windows belong to shared
 * instances, so Begin sets the diamonds and waits until play is possible before a case measures
 * anything.
 */
#include <gmock/gmock.h>

#include "config/localization/LocalizationManager.h"
#include "engine/draw/Label.h"
#include "storage/resources/DiamondModel.h"
#include "support/Levels.h"
#include "tilegame/board/M3GameEvents.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Levels against the clock.
class TimedLevelTest : public LevelTest {
protected:
    // 62 seconds lie just above the first mark at 60, so both marks are still ahead when level 1
    // begins. Level 2 has only 20, and its time can run out within a short case.
    TimedLevelTest() {
        AddLevels(LikeTheFirst(1, R"("type": 1, "matchTime": 62)") + "," +
                  LikeTheFirst(2, R"("type": 1, "matchTime": 20)"));
    }

    // For a player with so many diamonds; more time costs 10.
    void Begin(int level, int diamonds = 0) {
        DiamondModel::Instance().SetDiamondNumber(diamonds);
        Enter(level);
        ASSERT_TRUE(Comes(IsPlaying));
        Play(1);  // What lay over the last board has gone by then.
    }
    static bool IsOpen(const char* window) { return UIManager::Instance().GetOpenedWindowByPath(window); }
    static int Left() { return Board().FastCrashLeftTime(); }
};

TEST_F(TimedLevelTest, ItRunsFromTheFirstTapAndCallsAtItsMarks) {
    Begin(1);
    Play(2);
    // Three seconds have been played by now, one of them in Begin, and none has been taken off,
    // because nothing has been tapped yet.
    EXPECT_EQ(Left(), 62);
    EXPECT_THAT(Board().FastCrashTip1Time, ElementsAre(60, 30));
    ASSERT_TRUE(Tap(Taps(10001)[0]));
    Play(1.9f);
    // Parts of a second count as a whole one: 62 - 1.9 leaves 60.1 and reads 61, and two seconds
    // later 58.1 reads 59, which is below the mark at 60.
    EXPECT_EQ(Left(), 61);
    Play(2);
    EXPECT_EQ(Left(), 59);
    EXPECT_THAT(Board().FastCrashTip1Time, ElementsAre(30));

    // Marks above the clock are over, also when time has been added.
    Play(30);
    EXPECT_THAT(Board().FastCrashTip1Time, IsEmpty());
    Board().AddFastCrashTime(10);
    EXPECT_EQ(Left(), 39);
    // The added time puts the clock above 30 again, and that mark is back in the list after some
    // more play.
    Play(1);
    EXPECT_THAT(Board().FastCrashTip1Time, ElementsAre(30));
}

TEST_F(TimedLevelTest, EachTryNamesItsTime) {
    Begin(1);
    for (int tries = 0; tries < 2; ++tries) {
        LevelDataModel::Instance().GameFailed();
        Tell(M3GameEvent::M3_REPLAY_CURR_LEVEL);
        ASSERT_TRUE(Comes([] { return IsOpen(UINameConst::UIFastCrashTimeGoal); }));
        ASSERT_TRUE(Comes(IsPlaying));
    }
    EXPECT_EQ(LevelDataModel::Instance().RetryCount(), 2);
}

TEST_F(TimedLevelTest, WhenItIsUpBoughtTimeLetsTheLevelGoOn) {
    Begin(2, 19);
    ASSERT_TRUE(Tap(Taps(10001)[0]));
    // 0.2 of the 20 seconds are left here, so the window must not be there yet; the next second
    // uses them up.
    Play(19.8f);
    EXPECT_FALSE(IsOpen(UINameConst::UITimeUp));
    Play(1);
    EXPECT_FALSE(Board().PlaceToTouch(Taps(10001)[1]));
    ASSERT_TRUE(Press(UINameConst::UITimeUp, "Root/UI/ButtonPlayOn"));
    EXPECT_EQ(DiamondModel::Instance().DiamondNumber(), 9);
    Play(1.5f);
    EXPECT_GT(Left(), 27);
    EXPECT_TRUE(Board().PlaceToTouch(Taps(10001)[1]));

    // One diamond is missing for more: he is spared the offer.
    Play(30);
    ASSERT_TRUE(Comes([] { return IsOpen(UINameConst::UIRetry); }));
    const auto& retry = UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIRetry)->Owner();
    EXPECT_EQ(retry.GetAt<Label>("Root/UI/Middle/Reason")->text,
              LocalizationManager::Instance().GetLocalizedString("&key.UI_game_time_up_title_text"));
    EXPECT_EQ(LevelDataModel::Instance().LevelResult().LevelResultStr, LevelResultVO::STRING_RESULT_FAIL);
}

// What is on its way when the clock stops still counts, whether more time is offered or not.
TEST_F(TimedLevelTest, TheLastThreeMayWinAfterTheTimeIsUp) {
    const std::vector<int> taps = Taps(10001);
    for (const int diamonds : {0, 10}) {
        SCOPED_TRACE(diamonds);
        Begin(2, diamonds);
        for (const int tile : taps)
            if (tile != taps.back()) ASSERT_TRUE(Tap(tile));
        // Reckoned from the run time, since the earlier taps may have used some of it. The last
        // tile is tapped about 0.1 seconds before the 20 are over and is still on its way when the
        // clock reads 0.
        Play(19.9f - LevelDataModel::Instance().CurLevelRunTime());
        ASSERT_TRUE(Tap(taps.back()));
        ASSERT_TRUE(Comes([] { return Left() == 0; }));
        EXPECT_FALSE(LevelDataModel::Instance().IsOver());
        Play(0.05f);
        const float end = LevelDataModel::Instance().CurLevelRunTime();
        Play(1.5f);
        EXPECT_EQ(LevelDataModel::Instance().CurLevelRunTime(), end) << "it would be missing in bought time";
        EXPECT_EQ(LevelDataModel::Instance().LevelResult().LevelResultStr, LevelResultVO::STRING_RESULT_PASS);
        EXPECT_FALSE(IsOpen(UINameConst::UITimeUp));
        ASSERT_TRUE(Press(UINameConst::UIGameNormalReward, "Root/ButtonPlay"));
        ASSERT_TRUE(Comes(IsPlaying));
    }
}

}  // namespace
