#pragma once

#include "engine/system/Pending.h"
#include "framework/SubSystem.h"

// Reminds players who were away for some days.
class NotificationSubsystem : public GlobalSystem<NotificationSubsystem>, public IOnApplicationPause {
public:
    void OnApplicationPause(bool pause) override { Pending("NotificationSubsystem::OnApplicationPause"); }
};
