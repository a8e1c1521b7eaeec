/*
 * Holds what the daily tasks share: whether there is a new one, when the next ones come, and a
 * copy of the progress as it was last recorded. The red point follows the flag with every change
 * of it.
 */
#include "activity/tasks/DailyTaskSubSystem.h"

#include "network/APIManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageTovel.h"
#include "ui/RedPointCenter.h"
#include "util/DebugUtil.h"

void DailyTaskSubSystem::SetHasNewTask(bool hasNewTask) {
    hasNewTask_ = hasNewTask;
    UpdateRedPoint();
}

void DailyTaskSubSystem::UpdateRedPoint() const { RedPointCenter::Instance().Set("daily_task", hasNewTask_); }

DateTime DailyTaskSubSystem::GetNextRefreshTaskTime() const {
    const DateTime now = DateTime::FromMilliseconds(APIManager::Instance().GetServerTime());
    // refreshTime_ counts milliseconds from midnight. With 18000000, which is 05:00, a call at
    // 04:00 gives today 05:00, and one at 05:00 sharp gives tomorrow, since only a later moment
    // counts as today's.
    const DateTime today = now.Date().AddMilliseconds(refreshTime_);
    return today > now ? today : today.AddDays(1);
}

void DailyTaskSubSystem::RecordLastProcess() {
    // Emptied first, or tasks that storage no longer holds would keep their old progress here.
    lastProcess_.clear();
    for (const auto& [task, progress] : StorageManager::Instance().GetStorage<StorageTovel>()->TaskProcess)
        lastProcess_[task] = progress;
}

int DailyTaskSubSystem::GetLastProcess(int taskId) const {
    const auto known = lastProcess_.find(taskId);
    return known == lastProcess_.end() ? 0 : known->second;
}

void DailyTaskSubSystem::JumpTo(int taskId) const {
    DebugUtil::LogError("DailyTaskSubSystem.JumpTo, cannot find active task, task id = {0}", taskId);
}
