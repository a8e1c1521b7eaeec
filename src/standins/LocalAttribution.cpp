/*
 * Writes the calls of the attribution service as lines to `note_`, and reports an invented origin
 * of the player when the settings name a network. Start makes up the id that Adid returns and must
 * come before it is asked for.
 */
#include "standins/LocalAttribution.h"

#include <fmt/format.h>

#include <utility>

#include "config/ConfigurationController.h"
#include "core/timers/TimeScheduler.h"
#include "network/DeviceHelper.h"

namespace {

using Attribution = AttributionService::Attribution;

// Begins each pair with a space, so that the result can follow other text directly: a=1 and b=2
// give " a=1 b=2", and an empty map gives nothing.
std::string TextOf(const std::map<std::string, std::string>& facts) {
    std::string text;
    for (const auto& [key, value] : facts) text += fmt::format(" {}={}", key, value);
    return text;
}

}  // namespace

void LocalAttribution::Start(const std::string& appToken, Callback<const Attribution&> attributed) {
    note_("Adjust Start " + appToken);
    // The id is set before the check of the network, so it is there even when no attribution
    // follows.
    adid_ = "local-" + DeviceHelper::GetDeviceId();
    const auto& [network, campaign] = ConfigurationController::Instance().LocalAttribution;
    // Without a network `attributed` is never called; the caller can't count on an answer.
    if (network.empty()) return;
    const Attribution attribution{
        .trackerName = network, .network = network, .campaign = campaign, .adid = adid_};
    // The callback and the attribution move into the closure by value, because Start has returned
    // when the next frame comes.
    TimeScheduler::NextFrame([attributed = std::move(attributed), attribution] { attributed(attribution); });
}

void LocalAttribution::TrackEvent(const Event& event) {
    std::string line = "Adjust TrackEvent " + event.token + TextOf(event.partnerParameters) +
                       TextOf(event.callbackParameters);
    // Revenue and transaction appear only when the event has them, so a line without them means
    // that they weren't given.
    if (event.revenue) line += fmt::format(" revenue={} {}", event.revenue->amount, event.revenue->currency);
    if (!event.transactionId.empty()) line += " transaction=" + event.transactionId;
    note_(line);
}

void LocalAttribution::TrackAdRevenue(double revenue, const std::string& network, const std::string& adUnit,
                                      const std::string& placement) {
    note_(fmt::format("Adjust TrackAdRevenue {} {} {} {}", revenue, network, adUnit, placement));
}

void LocalAttribution::SetPushToken(const std::string& token) { note_("Adjust SetPushToken " + token); }

void LocalAttribution::SetSessionParameter(const std::string& key, const std::string& value) {
    note_(fmt::format("Adjust SetSessionParameter {}={}", key, value));
}

void LocalAttribution::SetPartnerParameter(const std::string& key, const std::string& value) {
    note_(fmt::format("Adjust SetPartnerParameter {}={}", key, value));
}
