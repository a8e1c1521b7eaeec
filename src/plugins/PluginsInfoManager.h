#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Fields.h"
#include "framework/Singleton.h"

// A name and its token, or an advertisement's number and the least that it pays.
struct KVPair {
    std::string key, value;
    FIELDS(KVPair, key, value)
};

// What a service has to know. Most know it by themselves.
struct PluginsInfoBase {
    FIELDS(PluginsInfoBase)
};
struct AdjustConfigInfo {
    std::string appToken;
    std::vector<KVPair> events, trackers;
    std::string trackerUrl;  // Where links begin that lead new players here.
    FIELDS(AdjustConfigInfo, appToken, events, trackers, trackerUrl)
};
// A network of advertisers. Its weights are for videos and walls of offers, and for interstitials.
struct AdsPluginInfoBase {
    int adsWeight = 0, interstitialWeight = 0;
    std::vector<KVPair> AndroidInterstitialPlacementsWithEcpmFloor;
    FIELDS(AdsPluginInfoBase, adsWeight, interstitialWeight, AndroidInterstitialPlacementsWithEcpmFloor)
};
struct MAXConfigInfo {
    std::string SDKKey;
    std::vector<KVPair> AndroidInterstitialPlacementsWithEcpmFloor, AndroidRewardedPlacementsWithEcpmFloor;
    // May be missing.
    std::vector<KVPair> AndroidBannerPlacementsWithEcpmFloor, AndroidMRECPlacementsWithEcpmFloor;
    FIELDS(MAXConfigInfo, SDKKey, AndroidInterstitialPlacementsWithEcpmFloor,
           AndroidRewardedPlacementsWithEcpmFloor, AndroidBannerPlacementsWithEcpmFloor,
           AndroidMRECPlacementsWithEcpmFloor)
};

// The services of other makers that the game runs with. One that isn't named isn't used.
struct PluginConfigInfo {
    struct Plugins {
        std::optional<PluginsInfoBase> FireBase, FaceBook, Store, AndroidPerformanceTuner;
        std::optional<AdjustConfigInfo> Adjust;
        std::optional<MAXConfigInfo> MAX;
        std::optional<AdsPluginInfoBase> Admob, Chartboost, IronSource, UnityAds, AdColony, AudienceNetWork,
            AppLovin, Tapjoy;
        FIELDS(Plugins, FireBase, FaceBook, Store, AndroidPerformanceTuner, Adjust, MAX, Admob, Chartboost,
               IronSource, UnityAds, AdColony, AudienceNetWork, AppLovin, Tapjoy)
    } m_Map;
    FIELDS(PluginConfigInfo, m_Map)

    bool Has(std::string_view plugin) const;
};

// Reads which services there are, before the first of them starts: with LocalServices from
// "Settings/LocalPlugins", else from "Settings/PluginsConfig", which is enciphered, since it holds what the
// makers have agreed with each other. The game that anybody can build has no such file, and no such service.
class PluginsInfoManager : public Singleton<PluginsInfoManager> {
public:
    const PluginConfigInfo& GetPluginConfig() const { return m_ConfigInfo_; }

    // A file that can't be read is an error line, and names no service.
    static PluginConfigInfo LoadPluginConfig(bool autoDecrypt);

    // ---- Spare: the game does without these ----

    bool UsePlugin(std::string_view plugin) const { return m_ConfigInfo_.Has(plugin); }

private:
    friend class Singleton<PluginsInfoManager>;
    PluginsInfoManager();

    const PluginConfigInfo m_ConfigInfo_;
};
