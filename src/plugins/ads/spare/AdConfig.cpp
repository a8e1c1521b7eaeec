/*
 * Looks up weights by service name and price floors by placement, where an unknown name gives 0,
 * and takes in new weights.
 */
#include "plugins/ads/AdConfig.h"

#include <algorithm>
#include <utility>

static int WeightOf(const AdConfig::Weights& weights, const std::string& name) {
    const auto network = std::ranges::find(weights, name, &AdConfig::Weights::value_type::first);
    return network == weights.end() ? 0 : network->second;
}

// New weights replace the old ones as a whole and aren't merged. If WithoutNone leaves nothing of
// them, the old ones stay and SyncAdConfig isn't called.
void AdConfig::Update(Weights& kind, const Weights& newConfig) {
    Weights counting = WithoutNone(newConfig);
    if (counting.empty()) return;
    kind = std::move(counting);
    SyncAdConfig();
}

int AdConfig::GetAdWeightByPluginName(const std::string& name) const { return WeightOf(AdWeight, name); }

int AdConfig::GetInterstitialWeightByPluginName(const std::string& name) const {
    return WeightOf(InterstitialWeight, name);
}

float AdConfig::GetEcpmFloorByAdPlacementID(const std::string& placement) const {
    const auto price = AdUnitPlacementEcpmDic.find(placement);
    return price == AdUnitPlacementEcpmDic.end() ? 0 : price->second;
}
