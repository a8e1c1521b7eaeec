/*
 * Hands notices to Notices and passes what comes back on to two signals. Init has to come first:
 * it registers the listeners, and until then SendNotification schedules nothing and answers 0.
 */
#include "plugins/spare/MobileNotificationManager.h"

#include "engine/system/Notices.h"
#include "engine/time/Clock.h"

static bool hasBegun = false;
static Notices::Notice last{.id = 0};

void MobileNotificationManager::Init() {
    if (hasBegun) return;
    hasBegun = true;
    Notices::Listen(
        [](const Notices::Notice& notice) {
            OnNotificationReceived({notice.id, notice.title, notice.text, notice.data});
        },
        [](const Notices::Notice& notice) {
            // Kept before the signal goes out, so a listener that asks for the last answered
            // notice already gets this one.
            last = notice;
            OnNotificationResponded(notice.id, notice.data);
        });
}

int MobileNotificationManager::SendNotification(int id, std::int64_t delayMs, const std::string& title,
                                                const std::string& message, const std::string& userData,
                                                bool repeats) {
    if (!hasBegun) return 0;
    // A repeating notice takes its first delay as its interval: 60000 comes after a minute and
    // then every minute.
    Notices::Add({.when = Clock::WallTime() + delayMs,
                  .title = title,
                  .text = message,
                  .id = id,
                  .data = userData,
                  .repeat = repeats ? delayMs : 0});
    return id;
}

void MobileNotificationManager::CancelScheduledNotification(int id) { Notices::TakeBack(id); }

int MobileNotificationManager::GetLastRespondedNotificationId() { return last.id; }
std::string MobileNotificationManager::GetLastRespondedNotificationData() { return last.data; }
