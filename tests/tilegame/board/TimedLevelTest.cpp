#include <gmock/gmock.h>

#include "core/events/EventDispatcher.h"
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
    TimedLevelTest() {
        AddLevels(LikeTheFirst(1, R"("type": 1, "matchTime": 62)") + "," +
                  LikeTheFirst(2, R"("type": 1, "matchTime": 20)"));
    }

    void Begin(int level) {
        Enter(level);
        ASSERT_TRUE(Comes(IsPlaying));
        EventDispatcher::Instance().AddEvent(M3GameEvent::M3_TIME_UP,
                                             [this](const BaseEvent&) { ++timeUps; });
    }
    static int Left() { return Board().FastCrashLeftTime(); }

    int timeUps = 0;
};

TEST_F(TimedLevelTest, ItRunsFromTheFirstTapAndCallsAtItsMarks) {
    Begin(1);
    Play(2);
    EXPECT_EQ(Left(), 62);
    EXPECT_THAT(Board().FastCrashTip1Time, ElementsAre(60, 30));
    ASSERT_TRUE(Tap(Taps(10001)[0]));
    Play(1.9f);
    EXPECT_EQ(Left(), 61);
    Play(2);
    EXPECT_EQ(Left(), 59);
    EXPECT_THAT(Board().FastCrashTip1Time, ElementsAre(30));

    // Marks above the clock are over, also when time has been added.
    Play(30);
    EXPECT_THAT(Board().FastCrashTip1Time, IsEmpty());
    Board().AddFastCrashTime(10);
    EXPECT_EQ(Left(), 39);
    Play(1);
    EXPECT_THAT(Board().FastCrashTip1Time, ElementsAre(30));
}

TEST_F(TimedLevelTest, WhenItIsUpMoreTimeLetsTheLevelGoOn) {
    Begin(2);
    ASSERT_TRUE(Tap(Taps(10001)[0]));
    Play(19.8f);
    EXPECT_EQ(timeUps, 0);
    Play(1);
    EXPECT_EQ(timeUps, 1);
    EXPECT_FALSE(Board().PlaceToTouch(Taps(10001)[1]));

    UIManager::Instance().CloseWindow(UINameConst::UITimeUp, true);
    Board().AddFastCrashTime(5);
    LevelDataModel::Instance().GamePause(false);
    Play(1);
    EXPECT_TRUE(Board().PlaceToTouch(Taps(10001)[1]));
    Play(6);
    EXPECT_EQ(timeUps, 2);
}

// What is on its way when the clock stops still counts.
TEST_F(TimedLevelTest, TheLastThreeMayWinAfterTheTimeIsUp) {
    Begin(2);
    const std::vector<int> taps = Taps(10001);
    for (const int tile : taps)
        if (tile != taps.back()) ASSERT_TRUE(Tap(tile));
    Play(19.8f - LevelDataModel::Instance().CurLevelRunTime());
    ASSERT_TRUE(Tap(taps.back()));
    ASSERT_TRUE(Comes([this] { return timeUps > 0; }));
    EXPECT_FALSE(LevelDataModel::Instance().IsOver());
    Play(1);
    EXPECT_TRUE(LevelDataModel::Instance().IsOver());
    EXPECT_EQ(LevelDataModel::Instance().LevelResult().LevelResultStr, LevelResultVO::STRING_RESULT_PASS);
}

}  // namespace
