/*
 * Works out when to remind the player and with which text keys, without scheduling anything.
 * Reminders after some days come from the global configuration, the others from table rows: type 1
 * after a fixed time, type 2 when energy is full.
 */
#include "plugins/NotificationPlan.h"

#include "config/tables/formats/GlobalTable.h"
#include "util/DateTime.h"
#include "util/DebugUtil.h"
#include "util/Utils.h"
#include "util/formats/ColumnText.h"

namespace {

std::vector<PlannedNotice> AfterDays(std::int64_t now, const GlobalDataJson& config, RandomSource& chance) {
    const std::vector<int> days = ReadNumbers(config.notification_days);
    if (days.empty()) return {};
    // Local midnight plus the configured time of day. Days are added before the change to UTC, so
    // the local hour is kept.
    const DateTime then = DateTime::FromMilliseconds(now).ToLocal().Date().AddMilliseconds(
        ReadTime(config.notification_time) * 1000LL);
    const std::vector<int> texts = Utils::GetRandomList(1, int(days.size()), chance);
    std::vector<PlannedNotice> notices;
    for (std::size_t i = 0; i < days.size(); ++i)
        notices.push_back({then.AddDays(days[i]).ToUtc().Milliseconds(), "&key.Game_Name",
                           "Noti_Text_" + std::to_string(texts[i])});
    return notices;
}

}  // namespace

std::vector<PlannedNotice> PlanNotices(std::int64_t now, std::int64_t untilEnergyIsFull,
                                       const std::vector<NotificationConfig>& rows,
                                       const GlobalDataJson& config, RandomSource& chance) {
    std::vector<PlannedNotice> notices;
    // Unreadable settings cost only these reminders; the rows below are still planned.
    try {
        notices = AfterDays(now, config, chance);
    } catch (const std::exception& error) {
        DebugUtil::LogError("the reminders after some days: {0}", error.what());
    }
    for (const NotificationConfig& row : rows) {
        if (row.type == 1) notices.push_back({now + row.timeInSecond * 1000LL, "&key.NAME", row.text});
        if (row.type == 2) notices.push_back({now + untilEnergyIsFull, "&key.NAME", row.text});
    }
    // Drops day 0 if its hour has passed, and the energy notice if energy is full already, since
    // now + 0 is not ahead.
    std::erase_if(notices, [now](const PlannedNotice& notice) { return notice.when <= now; });
    return notices;
}
