#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <utility>

#include "framework/Manager.h"

class AdRewardedVideoPlacementMonitor;
enum class AD_Type;

// Stands between the rules of advertising and the services that show it. It asks the rules in their order,
// and sees to it that each request has one answer.
class AdLogicManager : public Manager<AdLogicManager> {
public:
    using Check = std::function<bool(const std::string& placement)>;
    // Something that speaks against an advertisement. It has the number that analytics know it by, a
    // CommonMonetizationAdEventFailedReason, and the lowest is asked first.
    void RegisterFailDelegate(AD_Type type, int reason, Check fails);
    // Whether nothing does. Analytics hear of a "no" that keeps something from the player.
    bool ShouldShow(AD_Type type, const std::string& placement, bool withAnalytics);

    // Shows one. `seen` runs when the player has seen enough of a video, or anything of an interstitial: once
    // at the most, and maybe after the answer. That comes once, and tells whether he has.
    void Play(AD_Type type, const std::string& placement, std::function<void()> seen, Callback<bool> answer);
    // The player touches the game, so nothing covers it: whatever was to be shown is over.
    void EndUnseen();

    // Whether the game has sent the player elsewhere since the last look, to an advertisement or to the
    // makers' page: his coming back is no visit of its own.
    bool specialOrder() { return std::exchange(m_specialOrder_, false); }
    void SetSpecialOrder() { m_specialOrder_ = true; }

    // Buttons that offer videos are asked several times a second whether the player sees them.
    void RegisterPlacementMonitor(AdRewardedVideoPlacementMonitor& monitor);

    void Created() override;

private:
    struct Request;

    void End(Request& request, bool isSeen);
    Routine CheckMonitorPlacement();
    Routine CheckInterstitialLoad();

    std::map<AD_Type, std::map<int, Check>> fails_;
    std::shared_ptr<Request> running_;
    bool m_specialOrder_ = false;
    Signal<> looks_;  // Of the buttons that offer videos.
};
