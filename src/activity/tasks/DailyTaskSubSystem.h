#pragma once

#include <map>
#include <string>
#include <vector>

#include "framework/SubSystem.h"
#include "util/DateTime.h"

class DailyTask;

// The daily tasks are closed: nobody gets any, and nothing leads to their window. Whoever asks hears so. Only
// their clock runs, which begins a new day at the time "TaskRefreshTime", UTC.
class DailyTaskSubSystem : public GlobalSystem<DailyTaskSubSystem> {
public:
    void Init();
    bool IsOpen() const { return false; }

    // ---- Spare: the game does without these ----

    // Whether something new waits; the red dot "daily_task" says so.
    bool HasNewTask() const { return hasNewTask_; }
    void SetHasNewTask(bool hasNewTask);
    void UpdateRedPoint() const;

    DateTime GetNextRefreshTaskTime() const;
    DateTime GetPreRefreshTaskTime() const { return GetNextRefreshTaskTime().AddDays(-1); }
    std::string GetTodayString() const { return GetPreRefreshTaskTime().Text("M/d/yyyy"); }

    // How far the tasks were when their window last closed: the next one counts up from there.
    void RecordLastProcess();
    int GetLastProcess(int taskId) const;

    std::vector<DailyTask*> GetCurrentTask() const { return {}; }
    void JumpTo(int taskId) const;
    virtual void AddTaskProgress(int taskId, int count) {}
    int GetTaskProgress(int taskId) const { return 0; }
    bool IsTaskFinished(int taskId) const { return false; }
    bool IsTaskGotReward(int taskId) const { return false; }
    bool HasAnyFinishedTaskUnReward() const { return false; }

private:
    bool hasNewTask_ = false;
    std::int64_t refreshTime_ = 0;  // Milliseconds after midnight.
    std::map<int, int> lastProcess_;
};
