#pragma once

#include <functional>
#include <string>
#include <utility>

#include "plugins/AnalyticsService.h"

// Stands in for a service that counts, for those who develop or try out the game: it writes down what it
// hears. Pushes would find this device by a token that it makes up at each start.
class LocalAnalytics : public AnalyticsService {
public:
    // `note` takes one line for each call that it hears.
    explicit LocalAnalytics(std::function<void(const std::string&)> note) : note_(std::move(note)) {}

    void Start(Listeners listeners) override;
    void SetUserId(const std::string& id) override;
    void LogEvent(const std::string& name, const Parameters& parameters) override;
    void RecordError(const std::string& kind, const std::string& message) override;

private:
    const std::function<void(const std::string&)> note_;
};
