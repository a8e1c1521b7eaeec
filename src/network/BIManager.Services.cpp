#include <fmt/format.h>

#include <cctype>

#include "network/BIManager.h"
#include "plugins/AdjustPlugin.h"
#include "plugins/FirebasePlugin.h"
#include "plugins/SDK.h"
#include "plugins/SocialNetwork.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"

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

std::string KeyOf(std::string_view name) {
    std::string key;
    for (const char letter : name)
        if (letter != '_') key += char(std::tolower(static_cast<unsigned char>(letter)));
    return key;
}

}  // namespace

const ThirdPartyTrackingConfig* BIManager::GetThirdPartyTrackingConfig(std::string_view gameEvent) {
    static const auto rules = [] {
        std::map<std::string, ThirdPartyTrackingConfig> rules;
        for (const char* name : milestones) rules[KeyOf(name)].eventName = name;
        return rules;
    }();
    const auto found = rules.find(KeyOf(gameEvent));
    return found == rules.end() ? nullptr : &found->second;
}

void BIManager::onThirdPartyTracking(const std::string& gameEvent) { ThirdPartyTrack(gameEvent); }

void BIManager::ThirdPartyTrack(const std::string& eventName, std::optional<double> dollars) {
    const ThirdPartyTrackingConfig* rule = GetThirdPartyTrackingConfig(eventName);
    if (!rule) return;
    const SDK& services = SDK::Instance();
    if (rule->enableFirebase && services.firebasePlugin) {
        FirebasePlugin::Parameters parameters;
        if (dollars) parameters = {{"value", *dollars}, {"currency", "USD"}};
        services.firebasePlugin->TrackEvent(eventName, parameters);
    }
    AdjustPlugin* adjust = services.adjustPlugin;
    if (rule->enableAdjust && adjust && !adjust->GetTrackerToken(eventName).empty())
        adjust->TrackEvent(eventName, 0,
                           dollars ? fmt::format(R"({{"value":{},"currency":"USD"}})", *dollars) : "{}");
    if (rule->enableFacebook && services.socialNetwork && services.socialNetwork->IsInitialized())
        services.socialNetwork->LogEvent(eventName, 0, {});
}

void BIManager::TrackIAPLTV(const std::string& eventName, std::uint64_t revenue, std::uint64_t threshold,
                            int day) {
    constexpr std::uint64_t dayLength = 24 * 60 * 60 * 1000;  // Milliseconds.
    const auto saved = StorageManager::Instance().GetStorage<StorageCommon>();
    if (!saved) return;
    const std::uint64_t installed = saved->InstalledAt, now = saved->UpdatedAt,
                        total = saved->RevenueUSDCents;
    if (installed < now && now - installed >= std::uint64_t(day) * dayLength) return;
    if (total < threshold || total < revenue) return;
    const bool isCrossed = total - revenue < threshold;
    ThirdPartyTrack(eventName, double(isCrossed ? total : revenue) / 100);
}
