#pragma once

#include "engine/system/Pending.h"
#include "framework/Singleton.h"

// Starts the services of other makers, in their fixed order.
class SDK : public Singleton<SDK> {
public:
    void Initialize(bool isLowPowerDevice) { Pending("SDK::Initialize"); }

private:
    friend class Singleton<SDK>;
};
