#pragma once

#include <map>
#include <string>

#include "engine/data/Fields.h"

struct PluginConfigInfo;

// How much the networks of advertisers count against each other, for each kind of advertisement. What is
// saved on the device comes before what the build names; a weight below 1 is none.
struct AdConfig {
    using Weights = NamedList<int>;
    Weights AdWeight, InterstitialWeight, OfferwallWeight;
    // What a unit pays at least, as the networks' records of interstitials say.
    std::map<std::string, float> AdUnitPlacementEcpmDic;

    // Reads them, and saves them for the next time.
    static AdConfig Load(const PluginConfigInfo& used);
    static Weights WithoutNone(Weights weights);  // Those that count.
    // Each network once: videos decide before interstitials, and walls of offers come last.
    Weights Merged() const;

    // ---- Spare: the game does without these ----

    // 0 for whoever isn't in the table.
    int GetAdWeightByPluginName(const std::string& name) const;
    int GetInterstitialWeightByPluginName(const std::string& name) const;
    float GetEcpmFloorByAdPlacementID(const std::string& placement) const;

    // Others take the place of one kind's weights, and all are saved. Without any above 0 nothing changes.
    void UpdateAdConfig(const Weights& newConfig) { Update(AdWeight, newConfig); }
    void UpdateInterstitialConfig(const Weights& newConfig) { Update(InterstitialWeight, newConfig); }
    void UpdateOfferwallConfig(const Weights& newConfig) { Update(OfferwallWeight, newConfig); }

private:
    void SyncAdConfig() const;

    // ---- Spare: the game does without these ----

    void Update(Weights& kind, const Weights& newConfig);
};
