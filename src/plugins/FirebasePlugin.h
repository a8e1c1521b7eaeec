#pragma once

#include "engine/system/Pending.h"
#include "plugins/IDataStatProvider.h"

// The outside service that counts what players do.
class FirebasePlugin : public IDataStatProvider {
public:
    void Initialize() override { Pending("FirebasePlugin::Initialize"); }
    void TrackEvent(const std::string&, std::int64_t, const std::string&) override {
        Pending("FirebasePlugin::TrackEvent");
    }
    std::string GetTrackeeID() override { return "firebase"; }
};
