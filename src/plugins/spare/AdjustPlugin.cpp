/*
 * Reports an event by its token alone, and builds a tracker's address from the configured base and
 * the token of its name.
 */
#include "plugins/AdjustPlugin.h"

void AdjustPlugin::TrackEventWithToken(const std::string& eventToken) {
    Tell([event = AttributionService::Event{.token = eventToken}](AttributionService& service) {
        service.TrackEvent(event);
    });
}

std::string AdjustPlugin::GetTrackerUrl(const std::string& name) const {
    return config_.trackerUrl + TokenOf(config_.trackers, name);
}
