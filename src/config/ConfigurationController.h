#pragma once

#include <string>

#include "engine/system/Pending.h"

// Which servers the game talks to.
enum class VersionStatus { RELEASE = 0, DEBUG = 1, LOCAL = 2 };

// The settings that name the game's servers. Without an address the game is offline.
class ConfigurationController {
public:
    static const ConfigurationController& Instance() {
        static const ConfigurationController instance;
        return instance;
    }

    VersionStatus version = VersionStatus::DEBUG;
    // The resource server's address for this version, with "/" at its end.
    std::string ResServerURL() const {
        return Pending("ConfigurationController::ResServerURL", std::string());
    }
};
