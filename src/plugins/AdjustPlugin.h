#pragma once

#include <optional>

#include "engine/system/Pending.h"
#include "plugins/AttributionService.h"
#include "plugins/IDataStatProvider.h"

// The outside service that knows through which advertisement the player came.
class AdjustPlugin : public IDataStatProvider {
public:
    using Attribution = AttributionService::Attribution;

    std::string inviteCode;                      // Of the link that led the player here.
    std::optional<Attribution> attributionData;  // None until the service knows.

    void Initialize() override { Pending("AdjustPlugin::Initialize"); }
    std::string GetTrackeeID() override { return Pending("AdjustPlugin::GetTrackeeID", ""); }
    virtual std::string GetIdfa() { return Pending("AdjustPlugin::GetIdfa", ""); }
    // What the service is told about the player, on every start anew.
    virtual void SetSessionParameter(const std::string& key, const std::string& value) {
        Pending("AdjustPlugin::SetSessionParameter");
    }
    void TrackEvent(const std::string&, std::int64_t, const std::string&) override {
        Pending("AdjustPlugin::TrackEvent");
    }
    // By which the service knows an event; empty for those that it doesn't follow.
    virtual std::string GetTrackerToken(const std::string& eventName) {
        return Pending("AdjustPlugin::GetTrackerToken", "");
    }
    virtual void SetPushToken(const std::string& token) { Pending("AdjustPlugin::SetPushToken"); }
};
