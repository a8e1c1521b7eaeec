#include "activity/tasks/DailyTaskSubSystem.h"

#include "config/tables/MainDataConfigManager.h"
#include "util/formats/ColumnText.h"

void DailyTaskSubSystem::Init() {
    refreshTime_ = 0;
    FaultOf([this] {
        const auto time = ReadNumbers(MainDataConfigManager::Instance().GlobalConfig().TaskRefreshTime, ':');
        if (time.size() == 3) refreshTime_ = ((time[0] * 60 + time[1]) * 60 + time[2]) * 1000LL;
    });
}
