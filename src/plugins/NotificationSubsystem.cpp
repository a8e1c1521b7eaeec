/*
 * Keeps the player's choice about notices in the main storage and hands the device a translated
 * plan. CreateLocalNotification takes times and text keys from PlanNotices, looks up the words and
 * passes everything to Notices in one go.
 */
#include "plugins/NotificationSubsystem.h"

#include <utility>
#include <vector>

#include "config/localization/LocalizationManager.h"
#include "config/tables/MainDataConfigManager.h"
#include "engine/system/Notices.h"
#include "engine/time/Clock.h"
#include "plugins/NotificationPlan.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/EnergyModel.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"

bool NotificationSubsystem::IsNotificationOn() const {
    // Without a saved record the answer is no.
    const auto saved = StorageManager::Instance().GetStorage<StorageMain>();
    return saved && saved->CommonData.NotifitionOn;
}

void NotificationSubsystem::SetNotification(bool on) {
    if (const auto saved = StorageManager::Instance().GetStorage<StorageMain>())
        saved->CommonData.NotifitionOn = on;
    // Switching off takes back what is planned; switching on plans nothing until
    // CreateLocalNotification is called.
    if (!on) ClearNotifications();
}

void NotificationSubsystem::CreateLocalNotification(int seconds) {
    std::vector<Notices::Notice> notices;
    if (IsNotificationOn()) {
        const auto& tables = MainDataConfigManager::Instance();
        const auto& texts = LocalizationManager::Instance();
        // If seconds is above 0 it replaces each planned time: 5 brings every notice 5000
        // milliseconds from now.
        for (const PlannedNotice& notice :
             PlanNotices(Clock::WallTime(), EnergyModel::Instance().MilisecondsBeforeEnergyFull(),
                         tables.GetAllNotification(), tables.GlobalConfig(), CommonUtils::GetRandomer()))
            notices.push_back({seconds > 0 ? Clock::WallTime() + seconds * 1000 : notice.when,
                               texts.GetLocalizedString(notice.title),
                               texts.GetLocalizedString(notice.text)});
    }
    for (const Notices::Notice& notice : notices)
        DebugUtil::Log("notification at {0}: {1}", notice.when, notice.text);
    // Reached with an empty list, too, when notices are off, so that no earlier plan stays.
    Notices::Plan(std::move(notices));
}

void NotificationSubsystem::ClearNotifications() {
    DebugUtil::Log("Clearing Local Notifications");
    Notices::TakeAllBack();
}
