/*
 * Works out how much each network counts for videos, interstitials and walls of offers. Load calls
 * Read for each of the three tables, and Read takes the saved one if it is usable, else the
 * weights in the plugin config. Both ways lead through WithoutNone, so Load never gets a weight
 * below 1. Load then saves the three, and from then on they come before the config. The least
 * prices aren't saved: they are read from the config each time.
 */
#include "plugins/ads/AdConfig.h"

#include <algorithm>
#include <exception>
#include <optional>
#include <span>
#include <string>

#include "engine/data/Json.h"
#include "plugins/PluginsInfoManager.h"
#include "util/DebugUtil.h"
#include "util/StringUtils.h"
#include "util/Utils.h"

namespace {

using Plugins = PluginConfigInfo::Plugins;
using Weights = AdConfig::Weights;

// Pairs a name with the member of Plugins that holds its record, so that one loop can go through
// them all.
struct Network {
    const char* name;
    std::optional<AdsPluginInfoBase> Plugins::*record;
};
constexpr Network networks[] = {
    {"Admob", &Plugins::Admob},           {"Chartboost", &Plugins::Chartboost},
    {"IronSource", &Plugins::IronSource}, {"UnityAds", &Plugins::UnityAds},
    {"AdColony", &Plugins::AdColony},     {"AudienceNetWork", &Plugins::AudienceNetWork},
    {"AppLovin", &Plugins::AppLovin}};
// IronSource stands in both lists, so its adsWeight counts for videos and for walls.
constexpr Network wallNetworks[] = {{"Tapjoy", &Plugins::Tapjoy}, {"IronSource", &Plugins::IronSource}};

constexpr const char *forVideos = "ad/global", *forInterstitials = "ad/globalinterstitial",
                     *forWalls = "ad/globalofferwall";

// None when nothing usable was saved. An empty table is usable: then no network counts.
std::optional<Weights> Saved(const char* key) {
    try {
        const std::string text = Utils::ReadFromLocal(key, "");
        if (text.empty()) return {};
        // Text that can't be read as weights throws, ends as none below, and so sends Read to the
        // config.
        return AdConfig::WithoutNone(Json::Read<Weights>(text));
    } catch (const std::exception& error) {
        DebugUtil::LogError("{0}: {1}", key, error.what());
        return {};
    }
}

// `weight` chooses which number of a record counts, adsWeight or interstitialWeight.
Weights Read(const char* key, const PluginConfigInfo& used, std::span<const Network> all,
             int AdsPluginInfoBase::*weight) {
    if (const auto saved = Saved(key)) return *saved;
    Weights weights;
    for (const auto& [name, record] : all)
        if (const auto& network = used.m_Map.*record) weights.emplace_back(name, (*network).*weight);
    return AdConfig::WithoutNone(std::move(weights));
}

std::map<std::string, float> LeastPrices(const PluginConfigInfo& used) {
    std::map<std::string, float> prices;
    for (const auto& [name, record] : networks) {
        if (!(used.m_Map.*record)) continue;
        for (const auto& [unit, price] : (used.m_Map.*record)->AndroidInterstitialPlacementsWithEcpmFloor)
            try {
                // The right side is worked out first, so a price that is no number leaves no entry
                // for its unit, and the loop goes on. If two networks name the same unit, the
                // later one's price stays.
                prices[unit] = StringUtils::Parse<float>(price);
            } catch (const std::exception& error) {
                DebugUtil::LogError("placement {0} ecpm value format error. value is {1}. error is {2}", unit,
                                    price, error.what());
            }
    }
    return prices;
}

}  // namespace

Weights AdConfig::WithoutNone(Weights weights) {
    std::erase_if(weights, [](const auto& network) { return network.second < 1; });
    return weights;
}

AdConfig AdConfig::Load(const PluginConfigInfo& used) {
    const AdConfig config{Read(forVideos, used, networks, &AdsPluginInfoBase::adsWeight),
                          Read(forInterstitials, used, networks, &AdsPluginInfoBase::interstitialWeight),
                          Read(forWalls, used, wallNetworks, &AdsPluginInfoBase::adsWeight),
                          LeastPrices(used)};
    config.SyncAdConfig();
    return config;
}

void AdConfig::SyncAdConfig() const {
    Utils::SaveToLocal(forVideos, Json::Write(AdWeight));
    Utils::SaveToLocal(forInterstitials, Json::Write(InterstitialWeight));
    Utils::SaveToLocal(forWalls, Json::Write(OfferwallWeight));
}

// The first entry for a name stays. Admob 5 for videos, then Admob 9 and Chartboost 3 for
// interstitials, give Admob 5 and Chartboost 3.
Weights AdConfig::Merged() const {
    Weights merged;
    for (const Weights* kind : {&AdWeight, &InterstitialWeight, &OfferwallWeight})
        for (const auto& network : *kind)
            if (std::ranges::find(merged, network.first, &Weights::value_type::first) == merged.end())
                merged.push_back(network);
    return merged;
}
