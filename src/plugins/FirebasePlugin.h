#pragma once

#include <atomic>

#include "engine/objects/Ref.h"
#include "plugins/AnalyticsService.h"
#include "plugins/IDataStatProvider.h"

// Tells the outside service that counts what players do how far they come and what goes wrong, and what
// advertisements earn with them. Until the service is ready it hears nothing; earnings add up meanwhile.
class FirebasePlugin : public IDataStatProvider, public Object {
public:
    using Parameters = AnalyticsService::Parameters;

    explicit FirebasePlugin(AnalyticsService& service) : service_(service) {}

    void Initialize() override;
    bool IsInitialized() const { return isInitialized_; }

    void TrackEvent(const std::string& eventId, std::int64_t secondsInUTC, const std::string& info) override;
    void TrackEvent(const std::string& eventName, const Parameters& parameters);
    // Any thread may report an error.
    void RecordError(const std::string& kind, const std::string& message);
    // Values that the makers change from afar are kept there, too.
    AnalyticsService& GetService() const { return service_; }

    // An advertisement has paid so many dollars. Campaigns look for players who bring more than others, so
    // the service hears whenever a sum is reached.
    void TrackAdRevenue(float revenue, const std::string& network, const std::string& adUnit,
                        const std::string& placement, const std::string& adFormat);

    // ---- Spare: the game does without these ----

    std::string GetTrackeeID() override { return "firebase"; }

private:
    void TrackTotal(float revenue);
    void TrackDay(float revenue);
    void TrackSum(const std::string& eventName, const char* rule, float dollars);

    AnalyticsService& service_;
    std::atomic<bool> isInitialized_ = false;
};
