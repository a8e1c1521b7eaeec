#pragma once

#include "engine/data/Fields.h"

struct PluginConfigInfo;

// How much the networks of advertisers count against each other, for each kind of advertisement. What is
// saved on the device comes before what the build names; a weight below 1 is none.
struct AdConfig {
    using Weights = NamedList<int>;
    Weights AdWeight, InterstitialWeight, OfferwallWeight;

    // Reads them, and saves them for the next time.
    static AdConfig Load(const PluginConfigInfo& used);
    // Each network once: videos decide before interstitials, and walls of offers come last.
    Weights Merged() const;
};
