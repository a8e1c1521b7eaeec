#pragma once

#include <cstdint>
#include <string>

#include "engine/objects/Callback.h"

// Single notices, each with a number of its own, beside those that call the player back
// (NotificationSubsystem). Like all of them they come while the game runs, and go when the player returns to
// it.
struct MobileNotificationManager {
    struct MobileNotification {
        int id = 0;
        std::string title, message, userData;
    };
    inline static Signal<const MobileNotification&> OnNotificationReceived;
    // A click on one has brought the player back.
    inline static Signal<int /*id*/, const std::string& /*userData*/> OnNotificationResponded;

    // Begins; before that nothing is sent.
    static void Init();
    // Shows one after so many milliseconds, and again each time that they have passed. Answers its number, or
    // 0 when nobody could be called.
    static int SendNotification(int id, std::int64_t delayMs, const std::string& title,
                                const std::string& message, const std::string& userData = {},
                                bool repeats = false);
    static void CancelScheduledNotification(int id);

    // Of the last one that brought the player back: 0 and no text when none has.
    static int GetLastRespondedNotificationId();
    static std::string GetLastRespondedNotificationData();
};
