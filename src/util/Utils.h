#pragma once

#include <string>

#include "engine/objects/Callback.h"

#include "engine/system/Pending.h"

// Small services of the client kit.
class Utils {
public:
    // Asks for the device's advertising identifier.
    static void GetADIDByPlatformAsync(Callback<const std::string&, bool, const std::string&> answer) { Pending("Utils::GetADIDByPlatformAsync"); }
};
