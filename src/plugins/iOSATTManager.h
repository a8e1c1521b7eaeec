#pragma once

#include "engine/data/Preferences.h"
#include "framework/Manager.h"

// Whether the device asks the player about tracking by itself. No desktop does.
class iOSATTManager : public Manager<iOSATTManager> {
public:
    void SetForbidAutoModeState(bool forbidden) { Preferences::SetInt("ATTFORBIDKeyVersion2", forbidden); }
};
