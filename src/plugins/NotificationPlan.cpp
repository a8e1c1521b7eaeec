#include "plugins/NotificationPlan.h"

#include <stdexcept>

#include "config/tables/formats/GlobalTable.h"
#include "util/DateTime.h"
#include "util/DebugUtil.h"
#include "util/Utils.h"
#include "util/formats/ColumnText.h"

namespace {

// The moment on the player's own clock, so many days later at this time of day, as "19:00:00".
std::int64_t TimeOfDay(const DateTime& today, int days, const std::string& time) {
    const std::vector<int> parts = ReadNumbers(time, ':');
    if (parts.size() != 3) throw std::invalid_argument("\"" + time + "\" is no time like 19:00:00");
    const DateTime day = today.AddDays(days);
    return DateTime(day.Year(), day.Month(), day.Day(), parts[0], parts[1], parts[2]).ToUtc().Milliseconds();
}

std::vector<PlannedNotice> AfterDays(std::int64_t now, const GlobalDataJson& config, RandomSource& chance) {
    const DateTime today = DateTime::FromMilliseconds(now).ToLocal();
    const std::vector<int> days = ReadNumbers(config.notification_days);
    const std::vector<int> texts = Utils::GetRandomList(1, int(days.size()), chance);
    std::vector<PlannedNotice> notices;
    for (std::size_t i = 0; i < days.size(); ++i)
        notices.push_back({TimeOfDay(today, days[i], config.notification_time), "&key.Game_Name",
                           "Noti_Text_" + std::to_string(texts[i])});
    return notices;
}

}  // namespace

std::vector<PlannedNotice> PlanNotices(std::int64_t now, std::int64_t untilEnergyIsFull,
                                       const std::vector<NotificationConfig>& rows,
                                       const GlobalDataJson& config, RandomSource& chance) {
    std::vector<PlannedNotice> notices;
    try {
        notices = AfterDays(now, config, chance);
    } catch (const std::exception& error) {
        DebugUtil::LogError("the reminders after some days: {0}", error.what());
    }
    for (const NotificationConfig& row : rows) {
        if (row.type == 1) notices.push_back({now + row.timeInSecond * 1000LL, "&key.NAME", row.text});
        if (row.type == 2) notices.push_back({now + untilEnergyIsFull, "&key.NAME", row.text});
    }
    std::erase_if(notices, [now](const PlannedNotice& notice) { return notice.when <= now; });
    return notices;
}
