/*
 * Checks how daily tasks turn game events into progress, when their day turns over, and what their
 * window and red dot keep. Tasks replaces the real sink for progress with a plain sum, so a
 * DailyTask is judged by what it reports. Events reach it through the shared EventDispatcher,
 * while the other tests call the subsystem directly over saved records or a clock they set.
 */
#include "activity/tasks/spare/DailyTask.h"

#include <gmock/gmock.h>

#include "activity/spare/ActivityEvents.h"
#include "activity/tasks/DailyTaskSubSystem.h"
#include "config/tables/MainDataConfigManager.h"
#include "core/events/EventDispatcher.h"
#include "engine/time/Clock.h"
#include "storage/records/StorageTovel.h"
#include "storage/resources/ResourceEvents.h"
#include "support/Global.h"
#include "support/Saves.h"
#include "ui/RedPointCenter.h"

namespace {

class Tasks : public Global<DailyTaskSubSystem> {
public:
    void AddTaskProgress(int, int count) override { progress += count; }
    int progress = 0;
};

class DailyTaskTest : public SaveTest {
protected:
    Tasks tasks;
};

TEST_F(DailyTaskTest, EachKindCountsItsOwnEvents) {
    const auto tell = [](auto event) { EventDispatcher::Instance().DispatchEvent(std::move(event)); };
    const std::pair<const char*, int> kinds[] = {
        {"CoinDailyTask", 30},       {"SpinDailyTask", 1},        {"BeforeLevelBoostDailyTask", 1},
        {"ProduceCoinDailyTask", 7}, {"ProduceTimeDailyTask", 1}, {"VideoDailyTask", 1},
        {"DecorationDailyTask", 1},  {"PartakeDailyTask", 0},     {"PassDailyTask", 1},
        {"BoostDailyTask", 2},       {"DoubleVideoDailyTask", 0}, {"CandyDailyTask", 0},
    };
    for (const auto& [kind, progress] : kinds) {
        tasks.progress = 0;
        // A new task is made for each kind and dies at the end of its round. If its listener
        // outlived it, the coin task would add its 30 to the count of the spin task as well.
        DailyTask task(5, kind);
        task.AddEventListener();
        // A second registration must not count twice: the coin task has to end at 30, not at 60.
        task.AddEventListener();
        // Spending is no step back: 30 and then -20 must leave 30, not 10.
        for (const int change : {30, -20}) tell(CoinChangedEvent(100, change, false));
        for (const auto location : {UseItemEvent::Location::BeforeLevel, UseItemEvent::Location::InLevel})
            tell(UseItemEvent(location));
        tell(MapProductionEvent(7));
        // The space at the end of the third key is part of it.
        for (const char* key : {"SPIN", "WATCH_ADS_VIDEO", "BUY_DECO_ITEM ", "PASS_CHECKPOINT"})
            tell(BaseEvent(key));
        Frame();
        EXPECT_EQ(tasks.progress, progress) << kind;
    }
}

TEST_F(DailyTaskTest, ADayBeginsAtItsHour) {
    files["Configs/Home/globaldata"] =
        R"({"global": [{"TaskRefreshTime": "05:00:00"}], "resource": [], "boosts": []})";
    MainDataConfigManager::Instance().InitConfigs();
    Start();
    tasks.Init();
    const auto nextAt = [&](const DateTime& time) {
        Clock::SetWallTime(time.Milliseconds());
        return tasks.GetNextRefreshTaskTime();
    };
    EXPECT_EQ(nextAt({2030, 4, 1, 4, 59, 59}), DateTime(2030, 4, 1, 5));
    // Five o'clock sharp already belongs to the new day, so the next refresh is a whole day off; a
    // second earlier it was one second off.
    EXPECT_EQ(nextAt({2030, 4, 1, 5}), DateTime(2030, 4, 2, 5));
    EXPECT_EQ(tasks.GetTodayString(), "4/1/2030");
}

// The next look at them counts up from there.
TEST_F(DailyTaskTest, TheirWindowKnowsHowFarTheyWereWhenItClosed) {
    Start();
    Manager().GetStorage<StorageTovel>()->TaskProcess.Set(5, 3);
    tasks.RecordLastProcess();
    // Moving the live count on after the record shows that GetLastProcess returns the 3 that was
    // kept, not the 4 of now.
    Manager().GetStorage<StorageTovel>()->TaskProcess.Set(5, 4);
    EXPECT_EQ(tasks.GetLastProcess(5), 3);
    EXPECT_EQ(tasks.GetLastProcess(6), 0);
    tasks.JumpTo(5);
    Forgive(testing::HasSubstr("task id = 5"));  // Nobody has any.
}

TEST_F(DailyTaskTest, TheRedDotSaysThatSomethingIsNew) {
    RedPointCenter::Instance().Init();
    tasks.SetHasNewTask(true);
    EXPECT_EQ(RedPointCenter::Instance().Get("daily_task"), 1);
    tasks.SetHasNewTask(false);
    EXPECT_EQ(RedPointCenter::Instance().Get("daily_task"), 0);
}

}  // namespace
