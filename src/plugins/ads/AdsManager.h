#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/objects/Callback.h"
#include "plugins/IAdsProvider.h"

struct AdsEventDispatcher;

// Knows which advertisements are there, and shows the one that pays best.
class AdsManager : public Object {
public:
    explicit AdsManager(AdsEventDispatcher& reports);

    void Register(const std::string& name, std::unique_ptr<IAdsProvider> provider);

    bool IsReady(AD_Type type) const;
    // Shows one at this place of the game; false when there is none. `ended` hears whether the player has
    // seen enough of a video, or anything of an interstitial: as often as the service says so, which may be
    // late, twice or never.
    bool Play(AD_Type type, Callback<bool> ended, const std::string& placement);
    // The player touches the game, so none covers it: one that hasn't ended yet does so now.
    void EndUnseen(AD_Type type);

    // Fetches the next one of a kind.
    void HandleLoad(AD_Type type);

    // ---- Spare: the game does without these ----

    // Shows none any more, and hears no more of what becomes of them, only of those that are seen or tapped.
    void Clear();

    int RewardBufferCount() const { return BufferCount(AD_Type::RewardVideo); }
    int InterstitialBufferCount() const { return BufferCount(AD_Type::Interstitial); }
    // For developers: a line for each that is there, with its service, what it pays at least and its weight.
    std::string StatusOf(AD_Type type) const;

    // A service's wall of offers, each of which pays the player for something that he does elsewhere. `pre`
    // hears when there is none; what follows is up to the service, which has so long to open it.
    bool ShowOfferwall(const std::string& name, int wait_request_millisecond, Callback<bool> pre,
                       Callback<bool> post);
    bool IsOfferwallReady(const std::string& name) const;

    // For all services, as IAdsProvider describes them.
    void ShowBanner();
    void HideBanner();
    void ShowMrec();
    void HideMrec();
    void UpdateBannerPosition(float x, float y);
    void UpdateMRECPosition(float x, float y);
    void SetBannerWidth(float width);
    void SetMuted(bool muted);
    bool IsMuted() const;
    void SpendCurrency();
    void SetTestDeviceAdvertisingIdentifiers(const std::string& adid);

private:
    struct Kind {
        std::vector<AdsUnitDefine> ready;  // The best one first.
        Callback<bool> ended;              // Of the last one that was shown.
    };

    void OnAdsLoadFinish(const AdsUnitDefine& unit, const SDKError& error);
    void OnAdsPlayFinish(const AdsUnitDefine& unit, const SDKError& error);
    void OnAdsWatched(const AdsUnitDefine& unit);
    void OnAdsAvailabilityChanged(const AdsUnitDefine& unit, bool available);

    std::map<std::string, std::unique_ptr<IAdsProvider>> m_PluginsMap_;
    std::map<AD_Type, Kind> kinds_;

    // ---- Spare: the game does without these ----

    int BufferCount(AD_Type type) const;
    template <class... A>
    void TellAll(void (IAdsProvider::*operation)(A...), A... arguments);
    AdsEventDispatcher& reports_;
};
