#pragma once

#include <string>

#include "engine/system/Pending.h"

// The few things that the game asks of the device's own system.
class QuorraNativeBridge {
public:
    static std::string AndroidDeviceType() { return Pending("QuorraNativeBridge::AndroidDeviceType", ""); }
    // The device's name in the game's first years.
    static std::string getDeivceId() { return Pending("QuorraNativeBridge::getDeivceId", ""); }
    // The number of this version of the program.
    static int AndroidVersionCode();
    static void InitSound(const std::string& path) { Pending("QuorraNativeBridge::InitSound"); }
    static void PauseAllSound() { Pending("QuorraNativeBridge::PauseAllSound"); }
    static void ResumeAllSound() { Pending("QuorraNativeBridge::ResumeAllSound"); }
};
