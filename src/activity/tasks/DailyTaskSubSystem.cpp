/*
 * Sets the clock time at which a new task day begins.
 */
#include "activity/tasks/DailyTaskSubSystem.h"

#include "config/tables/MainDataConfigManager.h"
#include "util/formats/ColumnText.h"

void DailyTaskSubSystem::Init() {
    // Stays 0, midnight, if reading the time throws.
    refreshTime_ = 0;
    FaultOf([this] {
        refreshTime_ = ReadTime(MainDataConfigManager::Instance().GlobalConfig().TaskRefreshTime) * 1000LL;
    });
}
