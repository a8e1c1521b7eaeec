#pragma once

#include <string>

#include "plugins/PluginStructs.h"

// A service that shows advertisements. It reports through SDK::m_AdsDispather.
class IAdsProvider {
public:
    virtual ~IAdsProvider() = default;

    virtual void Initialize() = 0;
    // Shows one at this place of the game. False when there is none.
    virtual bool PlayAds(const AdsUnitDefine& unit, const std::string& placement) = 0;
    virtual bool IsAdsReady(const AdsUnitDefine& unit) = 0;
    // Fetches the next one of a kind.
    virtual void HandleLoad(AD_Type type) = 0;
    // The player touches the game, so none covers it: one whose end was never reported is reported now.
    virtual void EndUnseen(AD_Type type) = 0;
};
