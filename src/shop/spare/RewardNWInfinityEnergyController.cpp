/*
 * Opens a panel with a tween, and both its buttons lead to the same closing tween.
 */
#include "ui/UIWindow.h"
#include "util/CommonUtils.h"

namespace {

// Tells the player that his levels cost nothing for a while.
class RewardNWInfinityEnergyController : public UIWindowController {
    void PrivateAwake() override {
        for (const char* button : {"RewardNWInfinityEnergy/Button", "RewardNWInfinityEnergy/close"})
            BindWayOut(button, Bound(this, &RewardNWInfinityEnergyController::OnBtnOk));
    }
    void OnOpenWindow(const Args&) override {
        if (SceneObject* panel = GetItem("RewardNWInfinityEnergy")) CommonUtils::TweenOpen(*panel);
    }
    void OnBtnOk() {
        // The window itself closes in the tween's callback, so the panel isn't cut off while it is
        // still moving.
        if (SceneObject* panel = GetItem("RewardNWInfinityEnergy"))
            CommonUtils::TweenClose(*panel, Bound(this, [this] { CloseWindowWithinUIMgr(false); }));
    }
};
REGISTER_WINDOW(RewardNWInfinityEnergyController);

}  // namespace
