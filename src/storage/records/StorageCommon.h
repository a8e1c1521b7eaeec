#pragma once

#include <string>

// Who the player is, on this device and for the server.
struct StorageCommon {
    std::string DeviceId;
};
