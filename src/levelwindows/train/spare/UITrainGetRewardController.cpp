/*
 * Shows what was won as a row of cells, each cloned from one pattern in the scene, and lets a tap
 * anywhere leave once the appear animation has finished.
 */
#include "levelwindows/train/LastRewardWindow.h"
#include "levelwindows/train/TrainReward.h"
#include "levelwindows/victory/RewardCell.h"
#include "storage/resources/ResData.h"

namespace {

// For those who know the train by its carriages. A tap anywhere ends it.
class UITrainGetRewardController : public LastRewardWindow {
    void PrivateAwake() override { BindWayOut("", Bound(this, &UITrainGetRewardController::OnClick), false); }
    void OnAppearAnimFinished() override { canLeave_ = true; }
    void OnClick() {
        if (canLeave_) Leave();
    }
    void ShowRewards(const std::vector<ResData>& rewards) override {
        SceneObject* pattern = GetItem("Root/RewardGroup/PropsReward");
        if (!pattern) return;
        for (const ResData& reward : rewards)
            RewardCell::Fill(pattern->Clone(pattern->Parent()), reward, reward.NumString("×"));
        // The pattern is hidden even when there are no rewards, so no unfilled cell stays behind.
        // The clones have been switched on by Fill.
        pattern->SetActive(false);
    }

    bool canLeave_ = false;
};
REGISTER_WINDOW(UITrainGetRewardController);

}  // namespace
