#pragma once

#include <functional>
#include <string>
#include <utility>

#include "plugins/AttributionService.h"

// Stands in for a service that knows where players come from, for those who develop or try out the game: it
// writes down what it hears. It knows nothing, unless the setting LocalAttribution names a network.
class LocalAttribution : public AttributionService {
public:
    // `note` takes one line for each call that it hears.
    explicit LocalAttribution(std::function<void(const std::string&)> note) : note_(std::move(note)) {}

    void Start(const std::string& appToken, Callback<const Attribution&> attributed) override;
    void TrackEvent(const Event& event) override;
    void TrackAdRevenue(double revenue, const std::string& network, const std::string& adUnit,
                        const std::string& placement) override;
    void SetPushToken(const std::string& token) override;
    void SetSessionParameter(const std::string& key, const std::string& value) override;
    void SetPartnerParameter(const std::string& key, const std::string& value) override;
    std::string Adid() const override { return adid_; }
    std::string Idfa() const override { return {}; }

private:
    const std::function<void(const std::string&)> note_;
    std::string adid_;  // None before its start.
};
