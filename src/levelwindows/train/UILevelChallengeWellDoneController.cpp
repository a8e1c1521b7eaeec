#include <vector>

#include "levelwindows/train/TrainReward.h"
#include "levelwindows/victory/RewardCell.h"
#include "storage/resources/ResData.h"
#include "ui/UIWindow.h"

namespace {

// The days of a train are over, and this was left in it. All of it is the player's already. Whoever opens it
// gives the rewards, and what follows when it has gone.
class LastRewardWindow : public UIWindowController {
protected:
    void OnOpenWindow(const Args& objs) override {
        closed_ = objs.Get(1, Callback<>());
        ShowRewards(objs.Get(0, std::vector<ResData>()));
    }
    void Leave() { CloseWindowWithinUIMgr(true, closed_); }

    virtual void ShowRewards(const std::vector<ResData>& rewards) = 0;

private:
    Callback<> closed_;
};

class UILevelChallengeWellDoneController : public LastRewardWindow {
    void PrivateAwake() override {
        BindWayOut("Root/ButtonClaim", Bound(this, [this] { Leave(); }));
    }
    void ShowRewards(const std::vector<ResData>& rewards) override {
        if (SceneObject* pattern = GetItem("Root/RewardGroup/Item1")) TrainReward::ShowAll(*pattern, rewards);
    }
};
REGISTER_WINDOW(UILevelChallengeWellDoneController);

// The same for those who know the train by its carriages. A tap anywhere ends it.
class UITrainGetRewardController : public LastRewardWindow {
    void PrivateAwake() override { BindWayOut("", Bound(this, &UITrainGetRewardController::OnClick), false); }
    void OnAppearAnimFinished() override { canLeave_ = true; }
    void OnClick() {
        if (canLeave_) Leave();
    }
    void ShowRewards(const std::vector<ResData>& rewards) override {
        SceneObject* pattern = GetItem("Root/RewardGroup/PropsReward");
        if (!pattern) return;
        for (ResData reward : rewards)
            RewardCell::Fill(
                pattern->Clone(pattern->Parent()),
                [&](Image& image) { TrainReward::ShowIcon(image, reward); }, reward.NumString("×"));
        pattern->SetActive(false);
    }

    bool canLeave_ = false;
};
REGISTER_WINDOW(UITrainGetRewardController);

}  // namespace
