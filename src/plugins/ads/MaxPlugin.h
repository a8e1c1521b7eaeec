#pragma once

#include <map>
#include <string>

#include "engine/objects/Ref.h"
#include "plugins/IAdsProvider.h"
#include "plugins/PluginsInfoManager.h"
#include "plugins/ads/MaxSdk.h"

struct AdsEventDispatcher;

// Videos and interstitials of one service. It sees to it that the next one is always there or on its way, and
// that each that was asked for has an end.
class MaxPlugin : public IAdsProvider, public Object {
public:
    static constexpr const char* Name = "MAX";

    MaxPlugin(MaxSdk& sdk, AdsEventDispatcher& reports, MAXConfigInfo config);

    void Initialize() override;
    bool PlayAds(const AdsUnitDefine& unit, const std::string& placement) override;
    bool IsAdsReady(const AdsUnitDefine& unit) override;
    void HandleLoad(AD_Type type) override;
    void EndUnseen(AD_Type type) override;

private:
    struct Kind {
        std::string adUnitId;
        bool isAsked = false;      // To be shown, and nothing has been heard of its end.
        bool isDisplayed = false;  // The player has seen it,
        bool needsReward = false;  // and enough of it.
    };

    void OnReport(const MaxReport& report);
    void OnInitialized();
    void End(AD_Type type);
    void TellPlayer();
    void TrackRevenue(const MaxReport& report) const;
    AdsUnitDefine Unit(AD_Type type) const;

    MaxSdk& sdk_;
    AdsEventDispatcher& reports_;
    const MAXConfigInfo m_ConfigInfo_;
    std::map<AD_Type, Kind> kinds_;
};
