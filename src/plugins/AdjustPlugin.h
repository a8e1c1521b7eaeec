#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/system/Pending.h"

// The outside service that knows through which advertisement the player came.
class AdjustPlugin {
public:
    struct Attribution {
        std::string trackerName, network, campaign, adgroup, creative, clickLabel;
    };

    virtual ~AdjustPlugin() = default;

    std::string inviteCode;                      // Of the link that led the player here.
    std::optional<Attribution> attributionData;  // None until the service knows.

    // The number that the service has given this installation.
    virtual std::string GetTrackeeID() { return Pending("AdjustPlugin::GetTrackeeID", ""); }
    virtual std::string GetIdfa() { return Pending("AdjustPlugin::GetIdfa", ""); }
    // What the service is told about the player, on every start anew.
    virtual void SetSessionParameter(const std::string& key, const std::string& value) {
        Pending("AdjustPlugin::SetSessionParameter");
    }
    // Tells it of a milestone, with its time (0: now) and facts as JSON.
    virtual void TrackEvent(const std::string& name, std::int64_t seconds, const std::string& info) {
        Pending("AdjustPlugin::TrackEvent");
    }
    virtual void SetPushToken(const std::string& token) { Pending("AdjustPlugin::SetPushToken"); }
};
