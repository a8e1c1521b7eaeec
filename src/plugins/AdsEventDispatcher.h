#pragma once

#include "engine/objects/Callback.h"
#include "plugins/PluginStructs.h"

// Tells whoever manages advertising what has become of an advertisement. Everything comes on the main thread.
struct AdsEventDispatcher {
    Signal<const AdsUnitDefine&, const SDKError&> onAdsLoadFinish, onAdsPlayFinish;
    Signal<const AdsUnitDefine&> onAdsWatched;  // Follows onAdsPlayFinish when it was one that pays.
    Signal<const AdsUnitDefine&> onAdsImpression, onAdsClick;
    Signal<const AdsUnitDefine&, bool> onAdsAvailabilityChanged;
};
