/*
 * Tells how long it is until a given day of the level train, and whether a running train is late
 * and still can't be finished.
 */
#include "tilegame/progression/InGameLevelSubSystem.h"

#include "ads/formats/AdTable.h"
#include "storage/records/StorageM3Game.h"
#include "util/CommonUtils.h"

std::string InGameLevelSubSystem::GetTime2TrainDay(int dayIndex) const {
    // Days count from the date of the start, not its hour: after a start at 15:00, day 1 begins at
    // the next midnight.
    const DateTime start = DateTime::FromMilliseconds(Saved().LevelTrainStartTime).Date();
    return CommonUtils::GetLeftTimeString(start.AddDays(dayIndex).Milliseconds() - CommonUtils::GetCurTime());
}

bool InGameLevelSubSystem::IsTrainHurry() const {
    return HasRunningTrain() && GetCurTrainDayIndex() >= LevelTrainDataJson::Days &&
           !CanCurTrainLevelFinish();
}
