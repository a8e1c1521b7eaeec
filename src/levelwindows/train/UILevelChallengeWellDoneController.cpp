/*
 * Lists the train's last rewards in copies of one pattern cell.
 */
#include "levelwindows/train/LastRewardWindow.h"
#include "levelwindows/train/TrainReward.h"

namespace {

class UILevelChallengeWellDoneController : public LastRewardWindow {
    void PrivateAwake() override {
        // The button goes through Leave, which hands the opener's callback on to the closing of
        // the window.
        BindWayOut("Root/ButtonClaim", Bound(this, [this] { Leave(); }));
    }
    void ShowRewards(const std::vector<ResData>& rewards) override {
        if (SceneObject* pattern = GetItem("Root/RewardGroup/Item1")) TrainReward::ShowAll(*pattern, rewards);
    }
};
REGISTER_WINDOW(UILevelChallengeWellDoneController);

}  // namespace
