#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/objects/Ref.h"
#include "plugins/AttributionService.h"
#include "plugins/IDataStatProvider.h"
#include "plugins/PluginsInfoManager.h"

// Tells the outside service that knows through which advertisement the player came what has become of him.
// The service begins when the player has agreed, and hears then what was told before.
class AdjustPlugin : public IDataStatProvider, public Object {
public:
    using Attribution = AttributionService::Attribution;

    AdjustPlugin(AttributionService& service, AdjustConfigInfo config);

    std::string inviteCode;                      // Of the link that led the player here.
    std::optional<Attribution> attributionData;  // None until the service knows.

    void Initialize() override;

    // The facts are a JSON object. A "purchase" names price, currency, transactionId and isTest in it.
    void TrackEvent(const std::string& eventName, std::int64_t secondsInUTC,
                    const std::string& info) override;
    // The token by which the service knows an event; empty for those that it doesn't follow.
    std::string GetTrackerToken(const std::string& eventName) const;
    // An advertisement has paid so many dollars. What isn't known is empty.
    void TrackAdRevenue(double revenue, const std::string& network, const std::string& adUnit,
                        const std::string& placement);

    // Where pushes reach this device.
    void SetPushToken(const std::string& token);
    // What goes along with everything: to the makers' server, or to other services. It is told at every
    // start.
    void SetSessionParameter(const std::string& key, const std::string& value);
    void SetPartnerParameter(const std::string& key, const std::string& value);

    std::string GetTrackeeID() override { return service_.Adid(); }
    std::string GetIdfa() const { return service_.Idfa(); }

    // ---- Spare: the game does without these ----

    // As TrackEvent, for an event whose token is known, and without facts.
    void TrackEventWithToken(const std::string& eventToken);
    // Where a link leads that brings new players, by the name under which they are counted.
    std::string GetTrackerUrl(const std::string& name) const;

private:
    using Word = std::function<void(AttributionService&)>;

    void Begin();
    void Tell(Word word);
    static std::string TokenOf(const std::vector<KVPair>& tokens, const std::string& name);
    void OnAttributionChanged(const Attribution& attribution);

    AttributionService& service_;
    const AdjustConfigInfo config_;
    bool hasBegun_ = false;
    std::vector<Word> waiting_;  // Until it has.
};
