#pragma once

#include <map>
#include <optional>
#include <string>

#include "engine/objects/Callback.h"

// A service that knows through which advertisement the player came, and what such a player is worth, as far
// as the game needs one. It calls back on the main thread.
class AttributionService {
public:
    struct Attribution {
        std::string trackerName, network, campaign, adgroup, creative, clickLabel;
        std::string adid;  // The number that the service has given this installation.
    };
    struct Price {
        double amount = 0;
        std::string currency;
    };
    struct Event {
        std::string token;  // By which the service knows it.
        std::map<std::string, std::string> partnerParameters, callbackParameters;
        std::optional<Price> revenue;
        std::string transactionId;
    };

    virtual ~AttributionService() = default;

    // `attributed` hears where the player came from, as soon as the service knows, and each time that
    // changes.
    virtual void Start(const std::string& appToken, Callback<const Attribution&> attributed) = 0;
    virtual void TrackEvent(const Event& event) = 0;
    // An advertisement has paid so many dollars. What isn't known is empty.
    virtual void TrackAdRevenue(double revenue, const std::string& network, const std::string& adUnit,
                                const std::string& placement) = 0;
    virtual void SetPushToken(const std::string& token) = 0;
    // What goes along with everything from now on: to the makers' server, or to other services.
    virtual void SetSessionParameter(const std::string& key, const std::string& value) = 0;
    virtual void SetPartnerParameter(const std::string& key, const std::string& value) = 0;
    // Empty until the service knows them.
    virtual std::string Adid() const = 0;
    virtual std::string Idfa() const = 0;
};
