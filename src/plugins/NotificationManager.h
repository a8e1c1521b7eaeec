#pragma once

#include "engine/system/Pending.h"
#include "framework/Singleton.h"

// The reminders that the device shows while the game is closed.
class NotificationManager : public Singleton<NotificationManager> {
public:
    // Schedules them for the time from now on.
    void PushLocalNotifications() { Pending("NotificationManager::PushLocalNotifications"); }
    void ClearNotifications() { Pending("NotificationManager::ClearNotifications"); }

private:
    friend class Singleton<NotificationManager>;
};
