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
    // Rewards from this number on, such as tiles out of a chest, are only shown: their givers grant them.
    static constexpr int RandomChestTileRewardID = 100000;

    // Grants the rewards, reported with the reason and its texts, and shows them. Calls back when the player
    // has left, or at once when there is no window. What comes while others are shown joins them.
    static UIGetRewardController* Show(const std::vector<ResData>& reward, Callback<> cb, UserData::Reason r,
                                       const std::string& data1 = {}, const std::string& data2 = {},
                                       const std::string& data3 = {}, const std::string& data4 = {});
    // The two halves of it, for what is the player's some time before he sees it. Giving answers the rewards
    // as they were: amounts are drawn once, for the purse and for the eye.
    static std::vector<ResData> Give(std::vector<ResData> rewards, UserData::Reason r,
                                     const std::string& data1 = {}, const std::string& data2 = {},
                                     const std::string& data3 = {}, const std::string& data4 = {});
    static UIGetRewardController* ShowGiven(const std::vector<ResData>& rewards, Callback<> cb,
                                            const std::string& path = {});
    // For whoever wants more: rays behind the rewards, other words above and below them.
    void ShowEffect();
    void SetCustomeTitle(const std::string& title, const std::string& sub_title);

private:
    void PrivateAwake() override;
    void OnAppearAnimFinished() override { appearing_.Release(); }

    void AddCell(ResData reward);
    Routine ShowReward();
    void SetCanClick(bool canClick);
    void OnCloseClick();

    std::vector<Ref<Animator>> coming_;  // Cells that have their places, and can't be seen yet.
    RoutineHandle showing_;
    Signal<> finished_;
    TouchMaskHold appearing_;
    bool canClick_ = false;
};
