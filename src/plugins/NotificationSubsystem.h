#pragma once

#include "framework/SubSystem.h"

// Calls the player back while the game is in the background, if he has asked for it.
class NotificationSubsystem : public GlobalSystem<NotificationSubsystem> {
public:
    // The player's own choice, which is saved. At first nobody is called.
    bool IsNotificationOn() const;
    void SetNotification(bool on);

    // Plans all notices for a player who leaves now, in the place of the last plan. Whoever works on them
    // lets all come after so many seconds.
    void CreateLocalNotification(int seconds = 0);
    // The player is back, or wants no notices: none is left, whoever has sent it.
    void ClearNotifications();
};
