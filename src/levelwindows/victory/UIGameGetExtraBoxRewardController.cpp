/*
 * Offers a box that opens for a video. Giving up leaves the window, and so does a video that
 * wasn't watched. A watched one has LevelWinBox::Open fill a shared list, which the answer passes
 * to OpenBox; the lid goes up, the cells follow one by one, and only then may a tap anywhere
 * leave. Once the video is asked for, neither button starts anything more.
 */
#include <memory>
#include <utility>
#include <vector>

#include "ads/AdRewardedVideoPlacementMonitor.h"
#include "ads/AdSubSystem.h"
#include "levelwindows/LevelWindow.h"
#include "levelwindows/victory/LevelWinBox.h"
#include "levelwindows/victory/RewardCell.h"
#include "ui/UIRoot.h"
#include "ui/popups/UIGetRewardController.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

namespace {

// A box that opens for a video. The coins of the level come after it, however it is left.
class UIGameGetExtraBoxRewardController : public LevelWindow {
public:
    // Told by the opening of the box.
    void PropsRewardAppear() {
        // The animation and the timer in OpenAtLast may both call this. Whichever comes first
        // clears the flag, so the cells are shown once.
        if (std::exchange(isOpening_, false)) Start(ShowRewards());
    }
    METHODS(UIGameGetExtraBoxRewardController, PropsRewardAppear)

private:
    void PrivateAwake() override {
        // This cell is only the pattern for the clones, and Fill switches each clone on.
        CommonUtils::SetVisible(GetItem(cellPath), false);
        BindEvent("", Bound(this, &UIGameGetExtraBoxRewardController::OnCloseClick), nullptr, false);
        BindEvent("Root/ButtonGiveUp", Bound(this, &UIGameGetExtraBoxRewardController::OnGiveUp));
        AdRewardedVideoPlacementMonitor::Bind(
            BindEvent("Root/ButtonPlayOn", Bound(this, &UIGameGetExtraBoxRewardController::OnWatch)),
            ConstDefine::LevelWinRV);
    }
    void OnOpenWindow(const Args&) override {
        CommonUtils::SetVisible(GetItem("Root/ReturnButton"), false);
        UIRoot::Instance().TriggerWindowEvent(ConstDefine::LevelWinRV, true);
    }

    // ---- To watch or not ----

    bool OnBack() override {
        OnGiveUp();
        return LevelWindow::OnBack();
    }
    void OnGiveUp() {
        // Once the video has been asked for, its answer reports the giving up, so it must not be
        // reported here as well.
        if (isAsked_) return;
        AdSubSystem::Instance().GiveUpLevelRV();
        Leave();
    }
    void OnWatch() {
        if (std::exchange(isAsked_, true)) return;
        // Shared by both callbacks: the one that opens the box fills it, and the answer reads it,
        // so the filling has to come first. It doesn't belong to the window and outlives it if
        // need be.
        const auto content = std::make_shared<std::vector<ResData>>();
        const auto answer = [window = Ref(this), content](bool isWatched) {
            // The window may be closed or gone by the time the video ends, so both are checked
            // before it is touched.
            const bool isOpen = window && window->IsWindowOpened();
            if (!isWatched) AdSubSystem::Instance().GiveUpLevelRV();
            // The rewards of a watched video are the player's already. If the window is no longer
            // open they are shown by UIGetRewardController instead. An unwatched video only closes
            // the window, if it's still there.
            if (isWatched && isOpen)
                window->OpenBox(*content);
            else if (isWatched)
                UIGetRewardController::ShowGiven(*content, {});
            else if (isOpen)
                window->Leave();
        };
        AdSubSystem::Instance().PlayRV(ConstDefine::LevelWinRV, answer,
                                       [content] { *content = LevelWinBox::Open(); });
    }

    // ---- The box ----

    void OpenBox(const std::vector<ResData>& rewards) {
        isOpening_ = true;
        // Kept in the window, because ShowRewards reads the list across many pauses, when the
        // answer has long returned.
        rewards_ = rewards;
        for (const char* button : {"Root/ButtonGiveUp", "Root/ButtonPlayOn"})
            CommonUtils::SetVisible(GetItem(button), false);
        Start(OpenAtLast(RewardCell::OpenBox(Owner())));
    }
    Routine OpenAtLast(float seconds) {
        co_await RealSeconds(seconds);
        PropsRewardAppear();
    }
    Routine ShowRewards() {
        const SceneObject* original = GetItem(cellPath);
        // Without the original the loop ends at once, and with an empty list too. Either way the
        // lines below still run, so the player can leave.
        for (std::size_t i = 0; original && i < rewards_.size(); ++i) {
            const ResData& reward = rewards_[i];
            RewardCell::Fill(original->Clone(original->Parent()), reward, reward.NumString("×"));
            co_await RealSeconds(RewardCell::SecondsBetween);
        }
        canLeave_ = true;
        CommonUtils::SetVisible(GetItem("Root/ReturnButton"), true);
    }
    void OnCloseClick() override {
        if (canLeave_) Leave();
    }

    static constexpr const char* cellPath =
        "Root/Box/UIVisitGetBox/VisitReawrdContentGroup/RewardGroup/PropsReward";
    std::vector<ResData> rewards_;
    bool isAsked_ = false, isOpening_ = false, canLeave_ = false;
};
REGISTER_WINDOW(UIGameGetExtraBoxRewardController);

}  // namespace
