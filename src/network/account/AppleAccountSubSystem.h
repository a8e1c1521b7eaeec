#pragma once

#include "framework/SubSystem.h"

// Whether a login through that device maker is offered. It isn't on this platform.
class AppleAccountSubSystem : public GlobalSystem<AppleAccountSubSystem> {
public:
    bool SupportAppleLogin() const { return false; }
};
