/*
 * Clones one cell for each treasure in the level's winnings and lets a tap anywhere leave shortly
 * after the appear animation. The hint to leave is hidden until then and appears in the same step
 * that sets canLeave_.
 */
#include "levelwindows/LevelWindow.h"
#include "levelwindows/victory/RewardCell.h"
#include "tilegame/progression/LevelDataModel.h"
#include "util/CommonUtils.h"

namespace {

// What the treasure box between the seats has given in this level.
class UIChestLevelRewardController : public LevelWindow {
    void PrivateAwake() override {
        BindEvent("", Bound(this, &UIChestLevelRewardController::OnCloseClick), nullptr, false);
    }

    void OnOpenWindow(const Args&) override {
        CommonUtils::SetVisible(GetItem("Root/ReturnButton"), false);
        SceneObject* original = GetItem("Root/RewardGroup/PropsReward");
        // Without the original no cells are shown, yet the window can still be left, because
        // EnableSoon doesn't depend on them.
        if (!original) return;
        for (const ResData& treasure : LevelDataModel::Instance().Winnings().Treasures())
            RewardCell::Fill(original->Clone(original->Parent()), treasure, treasure.NumString("×"));
        original->SetActive(false);
    }

    void OnAppearAnimFinished() override { Start(EnableSoon()); }
    Routine EnableSoon() {
        co_await Seconds(0.2f);
        canLeave_ = true;
        CommonUtils::SetVisible(GetItem("Root/ReturnButton"), true);
    }
    void OnCloseClick() override {
        if (canLeave_) Leave();
    }

    bool canLeave_ = false;
};
REGISTER_WINDOW(UIChestLevelRewardController);

}  // namespace
