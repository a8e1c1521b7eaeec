// The date, and the services of others: what they do, and how those behave that stand in for them.

#include <stdexcept>

#include "config/ConfigurationController.h"
#include "debug/Shortcuts.h"
#include "debug/options/DebugOptions.h"
#include "engine/data/Json.h"
#include "engine/system/Program.h"
#include "engine/time/Clock.h"
#include "plugins/NotificationSubsystem.h"
#include "social/spare/GooglePlayReviewManager.h"
#include "standins/LocalAnalytics.h"
#include "standins/LocalMax.h"
#include "standins/LocalSocialNetwork.h"
#include "standins/LocalStore.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "ui/spare/HapticsManager.h"
#include "util/formats/TableDate.h"

namespace {

constexpr int hour = 60 * 60 * 1000;

// The wall time is read at the press and not when the table is built, so steps add up: NextDay
// twice moves the clock by 172800000 milliseconds, two days.
DebugOption::Action GoOn(std::int64_t milliseconds) {
    return [=] { Clock::SetWallTime(Clock::WallTime() + milliseconds); };
}

// Returns a reference into the saved record, so that assigning Network or Campaign changes the
// save.
StorageMarketing& Origin() { return StorageManager::Instance().GetStorage<StorageCommon>()->Marketing; }

std::string RemoteValues() { return Json::Write(LocalAnalytics::values); }
void SetRemoteValues(const std::string& text) {
    try {
        // The text is read in full before the assignment, so text that fails to parse leaves the
        // old values in place.
        LocalAnalytics::values = Json::Read<decltype(LocalAnalytics::values)>(text);
    } catch (const JsonError& error) {
        // Setters of other sections also refuse a value with invalid_argument, so a JSON error is
        // turned into that.
        throw std::invalid_argument(error.what());
    }
}

// HapticType chooses this and Haptics plays it. The action reads it at the press, so a later
// choice counts at once.
HapticTypes haptics = HapticTypes::Success;

// Init comes before every effect, so neither button relies on something else having set up the
// haptics.
DebugOption::Action Feel(void (*tremble)()) {
    return [tremble] {
        HapticsManager::Init();
        tremble();
    };
}

void AskForRating() {
    // The rating needs the local services and is refused without them, before the review manager
    // is touched.
    if (!ConfigurationController::Instance().LocalServices) throw UsageError("there is no store");
    GooglePlayReviewManager::Instance().Prepare();
    GooglePlayReviewManager::Instance().OpenReview();
}

const DebugOption options[] = {
    {"Date", "日期",
     DebugOption::Text([] { return TableDate::Of(DateTime::Now()).Text(); },
                       [](const std::string& date) { Clock::SetWallTime(Shortcuts::ReadMoment(date)); })},
    {"NextHour", "过一小时", GoOn(hour)},
    {"NextDay", "过一天", GoOn(24 * hour)},
    {"NextWeek", "过一周", GoOn(7LL * 24 * hour)},
    {"SendNotification", "五秒后通知", [] { NotificationSubsystem::Instance().CreateLocalNotification(5); }},
    {"Vibrate", "震动", Feel([] { HapticsManager::Vibrate(300); })},
    {"HapticType", "触感类型", DebugOption::Choice(haptics)},
    {"Haptics", "触感", Feel([] { HapticsManager::Haptics(haptics); })},
    {"Review", "商店评分", AskForRating},
    {"StoreMood", "商店", DebugOption::Choice(LocalStore::behaviour.LocalStoreMood)},
    {"StoreAsks", "商店询问", DebugOption::Toggle(LocalStore::behaviour.LocalStoreAsks)},
    {"AdMood", "广告", DebugOption::Choice(LocalMax::behaviour.LocalAds)},
    {"SignInMood", "登录", DebugOption::Choice(LocalSocialNetwork::mood)},
    {"Network", "来源",
     DebugOption::Text([] { return Origin().Network.Get(); },
                       [](const std::string& network) { Origin().Network = network; })},
    {"Campaign", "推广",
     DebugOption::Text([] { return Origin().Campaign.Get(); },
                       [](const std::string& campaign) { Origin().Campaign = campaign; })},
    {"RemoteValues", "远程配置", DebugOption::Text(RemoteValues, SetRemoteValues)},
};
const DebugOptions services("日期与服务 Services", options);

}  // namespace
