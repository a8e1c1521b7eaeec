#include "deco/guide/GuideSubSystem.h"
#include "levelwindows/LevelWindow.h"
#include "levelwindows/train/TrainReward.h"
#include "levelwindows/victory/RewardCell.h"
#include "tilegame/progression/LevelDataModel.h"
#include "util/CommonUtils.h"

namespace {

// What the level of a day has brought. A tap anywhere leads home.
class PresentWindow : public LevelWindow {
protected:
    void PrivateAwake() override {
        BindEvent("", Bound(this, [this] { OnCloseClick(); }), nullptr, false);
    }
    void OnOpenWindow(const Args& objs) override {
        LevelWindow::OnOpenWindow(objs);
        const auto& present = LevelDataModel::Instance().Winnings().TrainPresent();
        CommonUtils::SetVisible(GetItem("Root/RewardGroup"), present.has_value());
        if (present) ShowPresent(*present);
    }
    void OnAppearAnimFinished() override { canLeave_ = true; }
    void OnCloseClick() override {
        if (canLeave_) Leave();
    }

    virtual void ShowPresent(const ResData& present) = 0;

private:
    bool canLeave_ = false;
};

class UILevelChallengeGetRewardController : public PresentWindow {
    void ShowPresent(const ResData& present) override {
        if (const SceneObject* cell = GetItem("Root/RewardGroup")) TrainReward::Show(*cell, present);
        constexpr int chestsAhead = 990303;
        GuideSubSystem::Instance().TriggerGuide(GuideTriggerType::Activity, {chestsAhead});
    }
};
REGISTER_WINDOW(UILevelChallengeGetRewardController);

// The same for those who know the train by its carriages.
class UIGameTrainGetRewardController : public PresentWindow {
    void ShowPresent(const ResData& present) override {
        if (SceneObject* cell = GetItem("Root/RewardGroup/PropsReward"))
            RewardCell::Fill(
                *cell, [&](Image& image) { TrainReward::ShowIcon(image, present); },
                ResData(present).NumString("×"));
        if (const SceneObject* carriage = GetItem("Root/TrainGroup/CarriageItem1"))
            TrainReward::Show(*carriage, present);
    }
};
REGISTER_WINDOW(UIGameTrainGetRewardController);

}  // namespace
