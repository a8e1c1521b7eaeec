#pragma once

#include <string>

#include "plugins/IServiceProvider.h"

// A service that shows advertisements. It reports through SDK::m_AdsDispather.
class IAdsProvider : public IServiceProvider {
public:
    virtual void Initialize() = 0;
    // Shows one at this place of the game. False when there is none.
    virtual bool PlayAds(const AdsUnitDefine& unit, const std::string& placement) = 0;
    virtual bool IsAdsReady(const AdsUnitDefine& unit) = 0;
    // Fetches the next one of a kind.
    virtual void HandleLoad(AD_Type type) = 0;
    // The player touches the game, so none covers it: one whose end was never reported is reported now.
    virtual void EndUnseen(AD_Type type) = 0;

    // ---- Spare: the game does without these ----

    // A banner at the lower edge and a rectangle in the middle stay as long as the game wants them. A place
    // is that of the upper left corner, from the screen's. Not every service has them.
    virtual void ShowBanner() {}
    virtual void HideBanner() {}
    virtual void ShowMRec() {}
    virtual void HideMRec() {}
    virtual void UpdateBannerPosition(float x, float y) {}
    virtual void UpdateMRECPosition(float x, float y) {}
    virtual void SetBannerWidth(float width) {}

    virtual void SetMuted(bool muted) {}
    virtual bool IsMuted() const { return false; }
    // The player has spent something that the service counts.
    virtual void SpendCurrency() {}
    // A device of the makers, by its number with advertisers: it is shown samples, which nobody pays for.
    virtual void SetTestDeviceAdvertisingIdentifiers(const std::string& adid) {}
};
