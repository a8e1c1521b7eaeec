#pragma once

#include "engine/system/Pending.h"

// The device's own list of reminders.
class MobileNotificationManager {
public:
    // Looks which reminders the device still has.
    static void Refresh(bool hasFocus) { Pending("MobileNotificationManager::Refresh"); }
};
