/*
 * Passes chosen game events on to Firebase, Adjust and Facebook. A table of rules, built at first
 * use from a fixed list of names, decides which service may hear of which event. Events come in
 * through ThirdPartyTrack, either directly or from onSendEvent, which reads the type out of a game
 * event that has just been queued for the game's server. An event without a rule ends at the
 * lookup, and a service must also be present to be told.
 */
#include <fmt/format.h>

#include <cctype>

#include "engine/data/Json.h"
#include "network/BIManager.h"
#include "plugins/AdjustPlugin.h"
#include "plugins/FirebasePlugin.h"
#include "plugins/SDK.h"
#include "plugins/SocialNetwork.h"
#include "protocol/ProtocolText.h"
#include "protocol/rovanti_bi.pb.h"

namespace {

constexpr const char* milestones[] = {"RV_DIDREWARD_STAGE_1",
                                      "RV_DIDREWARD_STAGE_2",
                                      "RV_DIDREWARD_STAGE_3",
                                      "RV_DIDREWARD_STAGE_4",
                                      "GAME_EVENT_PASS_LV10",
                                      "GAME_EVENT_PASS_LV30",
                                      "GAME_EVENT_PASS_LV50",
                                      "GAME_EVENT_PASS_LV70",
                                      "GAME_EVENT_PASS_LV100",
                                      "GAME_EVENT_PASS_LV120",
                                      "GAME_EVENT_PASS_LV150",
                                      "GAME_EVENT_PASS_LV200",
                                      "GAME_EVENT_PASS_LV300",
                                      "heart_beat",
                                      "social_login",
                                      "purchase",
                                      "marketing_purchase_probability_most_likely"};

// A comma goes before each member but the first: a parameter "level" of 3 gives {"level":3}, and
// no parameters give {}.
std::string TextOf(const AnalyticsService::Parameters& parameters) {
    std::string members;
    for (const auto& [name, value] : parameters)
        members += (members.empty() ? "" : ",") + Json::Write(name) + ":" +
                   std::visit([](const auto& known) { return Json::Write(known); }, value);
    return "{" + members + "}";
}

}  // namespace

// Drops underscores and lowers the rest, so "GAME_EVENT_PASS_LV10" and "GameEventPassLv10" both
// become "gameeventpasslv10". The cast is needed because tolower is undefined for a negative char.
std::string BIManager::KeyOf(std::string_view name) {
    std::string key;
    for (const char letter : name)
        if (letter != '_') key += char(std::tolower(static_cast<unsigned char>(letter)));
    return key;
}

std::map<std::string, ThirdPartyTrackingConfig>& BIManager::Rules() {
    // Built once, at the first call. The entries stand under their KeyOf form, so a lookup with a
    // raw name would miss them.
    static auto rules = [] {
        std::map<std::string, ThirdPartyTrackingConfig> rules;
        for (const char* name : milestones) rules[KeyOf(name)].eventName = name;
        return rules;
    }();
    return rules;
}

const ThirdPartyTrackingConfig* BIManager::GetThirdPartyTrackingConfig(std::string_view gameEvent) {
    const auto found = Rules().find(KeyOf(gameEvent));
    return found == Rules().end() ? nullptr : &found->second;
}

void BIManager::onSendEvent(const Message& message) {
    using QuorraKit::Network::API::Protocol::BiEventRovanti;
    // A message of another type gives null here and goes to no outside service.
    const auto* report = dynamic_cast<const BiEventRovanti*>(&message);
    if (report && report->has_game_event())
        ThirdPartyTrack(ValueText(report->game_event().game_event_type()));
}

void BIManager::ThirdPartyTrack(const std::string& eventName,
                                const AnalyticsService::Parameters& parameters) {
    const ThirdPartyTrackingConfig* rule = GetThirdPartyTrackingConfig(eventName);
    if (!rule) return;
    const SDK& services = SDK::Instance();
    if (rule->enableFirebase && services.firebasePlugin)
        services.firebasePlugin->TrackEvent(eventName, parameters);
    AdjustPlugin* adjust = services.adjustPlugin;
    // An event for which Adjust has no token is skipped, even when its rule allows Adjust.
    if (rule->enableAdjust && adjust && !adjust->GetTrackerToken(eventName).empty())
        adjust->TrackEvent(eventName, 0, TextOf(parameters));
    // enableFacebook starts as false, so a rule has to switch it on before anything gets past this
    // line.
    if (!rule->enableFacebook || !services.socialNetwork || !services.socialNetwork->IsInitialized()) return;
    SocialNetwork::Parameters texts;
    for (const auto& [name, value] : parameters)
        texts[name] = std::visit([](const auto& known) { return fmt::format("{}", known); }, value);
    services.socialNetwork->LogEvent(eventName, 0, texts);
}
