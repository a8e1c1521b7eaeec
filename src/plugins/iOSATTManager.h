#pragma once

#include "engine/system/Pending.h"
#include "framework/Manager.h"

// Whether the device asks the player about tracking by itself.
class iOSATTManager : public Manager<iOSATTManager> {
public:
    void SetForbidAutoModeState(bool forbidden) { Pending("iOSATTManager::SetForbidAutoModeState"); }
};
