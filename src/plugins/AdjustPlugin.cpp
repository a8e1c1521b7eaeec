/*
 * Passes events, ad revenue, the push token and parameters on to the attribution service. Each
 * call is wrapped as a Word and given to Tell, which runs it at once after the start and queues it
 * before. Initialize must be called for the start to happen, and Begin then replays the queue in
 * order. In the other direction, OnAttributionChanged stores what the service reports and passes
 * its id on to BIManager.
 */
#include "plugins/AdjustPlugin.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <utility>

#include "network/BIManager.h"
#include "plugins/SDK.h"
#include "protocol/bi.pb.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "util/DebugUtil.h"
#include "util/StringUtils.h"

namespace {

using Event = AttributionService::Event;

std::map<std::string, std::string> TextsIn(const std::string& json) {
    std::map<std::string, std::string> texts;
    // Throws when the text isn't JSON or isn't an object; TrackEvent catches that. Strings lose
    // their quotes, other values keep their JSON form, so 4.99 becomes "4.99" and true becomes
    // "true".
    for (const auto& [name, value] : nlohmann::json::parse(json).get<nlohmann::json::object_t>())
        texts[name] = value.is_string() ? value.get<std::string>() : value.dump();
    return texts;
}

// A developer's purchase earns nothing.
void AddPurchase(Event& event) {
    // `at` throws on a missing fact, and all four are read before the test for a developer's
    // purchase. An incomplete purchase is therefore dropped by TrackEvent even if it was a test.
    const auto& facts = event.partnerParameters;
    const auto price = StringUtils::Parse<double>(facts.at("price"));
    const std::string &currency = facts.at("currency"), &transaction = facts.at("transactionId");
    const std::string& isTest = facts.at("isTest");
    // The event itself still goes out, but without revenue and transaction id.
    if (isTest == "true" || isTest == "True") return;
    event.revenue = {price, currency};
    event.transactionId = transaction;
}

}  // namespace

AdjustPlugin::AdjustPlugin(AttributionService& service, AdjustConfigInfo config)
    : service_(service), config_(std::move(config)) {}

void AdjustPlugin::Initialize() {
    m_PluginDefine = {config_.appToken, "Adjust", "1.0"};
    SDK::AfterConsent(Bound(this, &AdjustPlugin::Begin));
}

void AdjustPlugin::Begin() {
    service_.Start(config_.appToken, Bound(this, &AdjustPlugin::OnAttributionChanged));
    hasBegun_ = true;
    // The queue is moved out first, so the loop runs over a list of its own. As hasBegun_ is
    // already set, a word told meanwhile goes straight to the service.
    for (const Word& word : std::exchange(waiting_, {})) word(service_);
}

void AdjustPlugin::Tell(Word word) {
    if (hasBegun_)
        word(service_);
    else
        waiting_.push_back(std::move(word));
}

// ---- What the player does ----

std::string AdjustPlugin::TokenOf(const std::vector<KVPair>& tokens, const std::string& name) {
    const auto found = std::ranges::find(tokens, name, &KVPair::key);
    return found == tokens.end() ? "" : found->value;
}

std::string AdjustPlugin::GetTrackerToken(const std::string& eventName) const {
    const ThirdPartyTrackingConfig* rule = BIManager::GetThirdPartyTrackingConfig(eventName);
    const std::string token = TokenOf(config_.events, eventName);
    // The event's own name comes first; only when it has no token is the name from its third-party
    // rule tried.
    return token.empty() && rule ? TokenOf(config_.events, rule->eventName) : token;
}

void AdjustPlugin::TrackEvent(const std::string& eventName, std::int64_t, const std::string& info) {
    Event event{.token = GetTrackerToken(eventName)};
    // Events without a token end here, before their facts are parsed.
    if (event.token.empty()) return DebugUtil::LogWarning("config not contain the event : {0}", eventName);
    try {
        event.partnerParameters = TextsIn(info);
        if (eventName == "purchase") AddPurchase(event);
    } catch (const std::exception& error) {
        return DebugUtil::LogWarning("adjust send event invalid json. Error is {0}", error.what());
    }
    const auto saved = StorageManager::Instance().GetStorage<StorageCommon>();
    // An id of 0 means that there is no player yet, so the parameter is left out. It is read now,
    // not when a queued event is finally sent.
    if (saved && saved->PlayerId != 0) event.callbackParameters["playerId"] = std::to_string(saved->PlayerId);
    // Captures a copy, since the word may wait in the queue long after this call has returned.
    Tell([event](AttributionService& service) { service.TrackEvent(event); });
}

void AdjustPlugin::TrackAdRevenue(double revenue, const std::string& network, const std::string& adUnit,
                                  const std::string& placement) {
    // Negative amounts are dropped; 0 is passed on.
    if (revenue < 0) return;
    Tell([=](AttributionService& service) { service.TrackAdRevenue(revenue, network, adUnit, placement); });
}

// ---- Who he is ----

void AdjustPlugin::SetPushToken(const std::string& token) {
    // An empty token is ignored, so it can't replace one told earlier.
    if (!token.empty()) Tell([=](AttributionService& service) { service.SetPushToken(token); });
}

void AdjustPlugin::SetSessionParameter(const std::string& key, const std::string& value) {
    Tell([=](AttributionService& service) { service.SetSessionParameter(key, value); });
}

void AdjustPlugin::SetPartnerParameter(const std::string& key, const std::string& value) {
    Tell([=](AttributionService& service) { service.SetPartnerParameter(key, value); });
}

void AdjustPlugin::OnAttributionChanged(const Attribution& attribution) {
    DebugUtil::Log("Attribution changed! {0} {1}", attribution.network, attribution.campaign);
    attributionData = attribution;
    // Only an invite with a label sets the code; a later attribution of another kind leaves the
    // earlier code in place.
    if (attribution.trackerName == "Invite" && !attribution.clickLabel.empty())
        inviteCode = attribution.clickLabel;
    using QuorraKit::Network::API::Protocol::BiEventCommon;
    BIManager::Instance().SendCommonGameEvent(BiEventCommon::COMMON_GAME_EVENT_TYPE_ADJUST_ID_UPDATED,
                                              {attribution.adid});
}
