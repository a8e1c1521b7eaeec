/*
 * Puts the won present into its cell and then triggers a guide step.
 */
#include "deco/guide/GuideSubSystem.h"
#include "levelwindows/train/PresentWindow.h"
#include "levelwindows/train/TrainReward.h"

namespace {

class UILevelChallengeGetRewardController : public PresentWindow {
    void ShowPresent(const ResData& present) override {
        if (const SceneObject* cell = GetItem("Root/RewardGroup")) TrainReward::Show(*cell, present);
        constexpr int chestsAhead = 990303;
        // PresentWindow calls ShowPresent only when there is a present, so without one this guide
        // isn't triggered.
        GuideSubSystem::Instance().TriggerGuide(GuideTriggerType::Activity, {chestsAhead});
    }
};
REGISTER_WINDOW(UILevelChallengeGetRewardController);

}  // namespace
