#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/objects/Ref.h"
#include "plugins/IAdsProvider.h"
#include "plugins/PluginsInfoManager.h"
#include "plugins/ads/MaxSdk.h"

struct AdsEventDispatcher;

// The advertisements of one service. It sees to it that the next one is always there or on its way, and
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

    // ---- Spare: the game does without these ----

    void ShowBanner() override { SetShown(AD_Type::Banner, true); }
    void HideBanner() override { SetShown(AD_Type::Banner, false); }
    void ShowMRec() override { SetShown(AD_Type::Mrec, true); }
    void HideMRec() override { SetShown(AD_Type::Mrec, false); }
    void UpdateBannerPosition(float x, float y) override { UpdatePosition(AD_Type::Banner, {x, y}); }
    void UpdateMRECPosition(float x, float y) override { UpdatePosition(AD_Type::Mrec, {x, y}); }
    void SetBannerWidth(float width) override;
    void SetMuted(bool muted) override { sdk_.SetMuted(muted); }
    bool IsMuted() const override { return sdk_.IsMuted(); }
    void SetTestDeviceAdvertisingIdentifiers(const std::string& adid) override {
        sdk_.SetTestDeviceAdvertisingIdentifiers({adid});
    }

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
    // Whoever asks for one unit again and again gets it once, a little later.
    void PlanToLoad(const std::string& adUnitId, std::function<void(MaxSdk&)> load);
    void TellPlayer();
    void TrackRevenue(const MaxReport& report) const;
    AdsUnitDefine Unit(AD_Type type) const;

    MaxSdk& sdk_;
    AdsEventDispatcher& reports_;
    const MAXConfigInfo m_ConfigInfo_;
    std::map<AD_Type, Kind> kinds_;
    std::map<AD_Type, std::string> standing_;  // The units of banner and rectangle, as far as there are any.

    // ---- Spare: the game does without these ----

    void SetShown(AD_Type type, bool isShown);
    void UpdatePosition(AD_Type type, Vec2 place);
};
