#include "plugins/ads/AdConfig.h"

#include <algorithm>
#include <exception>
#include <optional>
#include <span>
#include <string>

#include "engine/data/Json.h"
#include "plugins/PluginsInfoManager.h"
#include "util/DebugUtil.h"
#include "util/Utils.h"

namespace {

using Plugins = PluginConfigInfo::Plugins;
using Weights = AdConfig::Weights;

struct Network {
    const char* name;
    std::optional<AdsPluginInfoBase> Plugins::*record;
};
constexpr Network networks[] = {
    {"Admob", &Plugins::Admob},           {"Chartboost", &Plugins::Chartboost},
    {"IronSource", &Plugins::IronSource}, {"UnityAds", &Plugins::UnityAds},
    {"AdColony", &Plugins::AdColony},     {"AudienceNetWork", &Plugins::AudienceNetWork},
    {"AppLovin", &Plugins::AppLovin}};
constexpr Network wallNetworks[] = {{"Tapjoy", &Plugins::Tapjoy}, {"IronSource", &Plugins::IronSource}};

// None when nothing usable was saved. An empty table is usable: then no network counts.
std::optional<Weights> Saved(const char* key) {
    try {
        const std::string text = Utils::ReadFromLocal(key, "");
        if (text.empty()) return {};
        Weights weights = Json::Read<Weights>(text);
        std::erase_if(weights, [](const auto& network) { return network.second < 1; });
        return weights;
    } catch (const std::exception& error) {
        DebugUtil::LogError("{0}: {1}", key, error.what());
        return {};
    }
}

Weights Read(const char* key, const PluginConfigInfo& used, std::span<const Network> all,
             int AdsPluginInfoBase::*weight) {
    std::optional<Weights> weights = Saved(key);
    if (!weights) {
        weights.emplace();
        for (const auto& [name, record] : all)
            if (const auto& network = used.m_Map.*record; network && (*network).*weight > 0)
                weights->emplace_back(name, (*network).*weight);
    }
    Utils::SaveToLocal(key, Json::Write(*weights));
    return *weights;
}

}  // namespace

AdConfig AdConfig::Load(const PluginConfigInfo& used) {
    return {Read("ad/global", used, networks, &AdsPluginInfoBase::adsWeight),
            Read("ad/globalinterstitial", used, networks, &AdsPluginInfoBase::interstitialWeight),
            Read("ad/globalofferwall", used, wallNetworks, &AdsPluginInfoBase::adsWeight)};
}

Weights AdConfig::Merged() const {
    Weights merged;
    for (const Weights* kind : {&AdWeight, &InterstitialWeight, &OfferwallWeight})
        for (const auto& network : *kind)
            if (std::ranges::find(merged, network.first, &Weights::value_type::first) == merged.end())
                merged.push_back(network);
    return merged;
}
