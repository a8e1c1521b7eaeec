#pragma once

#include <string>
#include <vector>

#include "storage/resources/ResData.h"
#include "storage/resources/UserData.h"
#include "ui/UIWindow.h"

// Shows what the player has got, one thing after the other, until he taps it away. All of it is his before
// the first thing is shown, so nothing is lost with the window.
class UIGetRewardController : public UIWindowController {
public:
    // Gives the rewards and shows what has come of them. Calls back when the player has left, or at once when
    // there is no window. What comes while others are shown joins them.
    static UIGetRewardController* Show(const std::vector<ResData>& reward, Callback<> cb,
                                       const UserData::Cause& cause);
    // For what is the player's already.
    static UIGetRewardController* ShowGiven(const std::vector<ResData>& rewards, Callback<> cb,
                                            const std::string& path = {});
    // For whoever wants more: rays behind the rewards, other words above and below them.
    void ShowEffect();
    void SetCustomeTitle(const std::string& title, const std::string& sub_title);

private:
    void PrivateAwake() override;
    void OnAppearAnimFinished() override { appearing_.Release(); }

    void AddCell(const ResData& reward);
    Routine ShowReward();
    void SetCanClick(bool canClick);
    void OnCloseClick();

    std::vector<Ref<Animator>> coming_;  // Cells that have their places, and can't be seen yet.
    RoutineHandle showing_;
    Signal<> finished_;
    TouchMaskHold appearing_;
    bool canClick_ = false;
};
