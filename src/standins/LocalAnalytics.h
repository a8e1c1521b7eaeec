#pragma once

#include <functional>
#include <map>
#include <string>
#include <utility>

#include "config/ConfigurationController.h"
#include "plugins/AnalyticsService.h"

// Stands in for a service that counts, for those who develop or try out the game: it writes down what it
// hears. Pushes would find this device by a token that it makes up at each start. What the makers change from
// afar is the setting RemoteValues, and holds from the next fetch on.
class LocalAnalytics : public AnalyticsService {
public:
    // `note` takes one line for each call that it hears.
    explicit LocalAnalytics(std::function<void(const std::string&)> note) : note_(std::move(note)) {
        values = ConfigurationController::Instance().RemoteValues;
    }

    void Start(Listeners listeners) override;
    void SetUserId(const std::string& id) override;
    void LogEvent(const std::string& name, const Parameters& parameters) override;
    void RecordError(const std::string& kind, const std::string& message) override;

    void FetchValues(int hours, Callback<bool> fetched) override;
    std::string ValueText(const std::string& key) const override;
    bool ValueFlag(const std::string& key) const override { return ValueText(key) == "true"; }

    // How a fetch ends, and what it brings. Both can be changed while the game runs.
    enum class Fetch { Succeeds, Fails, NeverEnds };
    Fetch fetch = Fetch::Succeeds;
    inline static std::map<std::string, std::string> values;

private:
    const std::function<void(const std::string&)> note_;
};
