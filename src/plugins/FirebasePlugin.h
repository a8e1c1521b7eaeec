#pragma once

#include <exception>

#include "engine/system/Pending.h"
#include "plugins/AnalyticsService.h"
#include "plugins/IDataStatProvider.h"

// The outside service that counts what players do.
class FirebasePlugin : public IDataStatProvider {
public:
    using Parameters = AnalyticsService::Parameters;

    void Initialize() override { Pending("FirebasePlugin::Initialize"); }
    void TrackEvent(const std::string&, std::int64_t, const std::string&) override {
        Pending("FirebasePlugin::TrackEvent");
    }
    virtual void TrackEvent(const std::string& eventName, const Parameters& parameters) {
        Pending("FirebasePlugin::TrackEvent");
    }
    // Any thread may report an error.
    virtual void RecordException(const std::exception& error) { Pending("FirebasePlugin::RecordException"); }
    std::string GetTrackeeID() override { return "firebase"; }
};
