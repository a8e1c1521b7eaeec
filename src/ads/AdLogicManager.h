#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "framework/Manager.h"

class AdPlacementMonitor;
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
    // at the most. The answer tells whether he has; a video that comes after a "no" is answered once more.
    void Play(AD_Type type, const std::string& placement, std::function<void()> seen, Callback<bool> answer);
    // The player touches the game, so nothing covers it: whatever was to be shown is over.
    void EndUnseen();

    // The game sends the player elsewhere, to an advertisement or to the makers' page.
    void SetSpecialOrder() { m_specialOrder_ = true; }

    // Buttons that offer an advertisement are asked several times a second whether the player can use them.
    void RegisterPlacementMonitor(AdPlacementMonitor& monitor);

    void Created() override;

    // ---- Spare: the game does without these ----

    // Shows one of any kind unless a rule speaks against it; the answer tells whether none does. Analytics
    // don't hear to which group the player belongs.
    bool TryShow(AD_Type type, const std::string& placement, Callback<bool> answer = {});
    // The same for a service's wall of offers. `before` hears when it has none, `after` whether it has paid.
    bool TryShowOfferWallInternal(const std::string& placement, const std::string& name,
                                  int wait_request_millisecond, Callback<bool> before, Callback<bool> after);
    // Whether the game has sent the player elsewhere since the last look: his coming back is no visit of its
    // own.
    bool specialOrder() { return std::exchange(m_specialOrder_, false); }

private:
    struct Request {
        AD_Type type;
        std::string placement;
        std::vector<std::string> group;  // As analytics hear it.
        std::function<void()> seen;
        Callback<bool> answer;
        bool isSeen = false, isAnswered = false;
    };

    void Ask(const std::shared_ptr<Request>& request);
    void End(Request& request, bool isSeen);
    Routine CheckMonitorPlacement();
    Routine CheckInterstitialLoad();

    std::map<AD_Type, std::map<int, Check>> fails_;
    std::shared_ptr<Request> running_;
    bool m_specialOrder_ = false;
    Signal<> looks_;  // Of those buttons.
};
