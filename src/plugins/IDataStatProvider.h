#pragma once

#include <cstdint>
#include <string>

#include "plugins/IServiceProvider.h"

// A service that hears what players do.
class IDataStatProvider : public IServiceProvider {
public:
    virtual void Initialize() = 0;
    // Tells it of a milestone, with its time (0: now) and facts as JSON.
    virtual void TrackEvent(const std::string& eventId, std::int64_t secondsInUTC,
                            const std::string& info) = 0;
    // The number that the service has given this installation.
    virtual std::string GetTrackeeID() = 0;
};
