/*
 * Counts the days since the first run.
 */
#include "util/CommonUtils.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"

// Both ends are midnights, so a first run yesterday at 23:59 gives 1 today. Without a stamp it's
// 0.
int CommonUtils::GetDayCountsFromInstallInLocal() {
    const auto saved = StorageManager::Instance().GetStorage<StorageMain>();
    if (!saved || saved->LocalFirstRunTimeStamp == 0) return 0;
    const DateTime firstDay = ConvertFromUnixTimestamp(saved->LocalFirstRunTimeStamp).ToLocal().Date();
    return int((GetTodayZero().Milliseconds() - firstDay.Milliseconds()) / (24 * 3600 * 1000));
}
