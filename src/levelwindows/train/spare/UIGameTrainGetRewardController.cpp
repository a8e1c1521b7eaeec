/*
 * Shows the won present in two places, a reward cell and a carriage.
 */
#include "levelwindows/train/PresentWindow.h"
#include "levelwindows/train/TrainReward.h"
#include "levelwindows/victory/RewardCell.h"
#include "storage/resources/ResData.h"

namespace {

// For those who know the train by its carriages.
class UIGameTrainGetRewardController : public PresentWindow {
    void ShowPresent(const ResData& present) override {
        // The two places are looked up separately, so a layout that lacks one still fills the
        // other.
        if (SceneObject* cell = GetItem("Root/RewardGroup/PropsReward"))
            RewardCell::Fill(*cell, present, present.NumString("×"));
        if (const SceneObject* carriage = GetItem("Root/TrainGroup/CarriageItem1"))
            TrainReward::Show(*carriage, present);
    }
};
REGISTER_WINDOW(UIGameTrainGetRewardController);

}  // namespace
