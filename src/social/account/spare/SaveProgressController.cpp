/*
 * Runs the sign-in window with its Facebook and Apple buttons, each visible only where that login
 * is available. Both lead into the sign-in functions that other windows use too, with this window
 * as the one that waits. Their rewards are read from the global config at each opening.
 */
#include "social/account/SaveProgressController.h"

#include "config/tables/MainDataConfigManager.h"
#include "network/account/AppleAccountSubSystem.h"
#include "plugins/SDK.h"
#include "storage/resources/ItemData.h"
#include "ui/popups/spare/UIItemData.h"
#include "util/CommonUtils.h"

namespace {

REGISTER_WINDOW(SaveProgressController);

constexpr const char *facebookButton = "Root/FBSignButton", *appleButton = "Root/AppleSignButton";

}  // namespace

void SaveProgressController::PrivateAwake() {
    BindWayOut("Root/close");
    CommonUtils::SetVisible(BindEvent(facebookButton, Bound(this, [this] { SignInWithFacebook(*this, {}); })),
                            SDK::Instance().loginService);
    CommonUtils::SetVisible(BindEvent(appleButton, Bound(this, [this] { SignInWithApple(*this, {}); })),
                            AppleAccountSubSystem::Instance().SupportAppleLogin());
}

void SaveProgressController::OnOpenWindow(const Args&) {
    const auto& settings = MainDataConfigManager::Instance().GlobalConfig();
    ShowReward(facebookButton, settings.link_fb_reward);
    ShowReward(appleButton, settings.link_apple_reward);
}

// Only the first thing of a list has room there.
void SaveProgressController::ShowReward(const std::string& button, const std::string& reward) {
    // The same sub-path serves both buttons, as in Root/FBSignButton/Reward.
    SceneObject* place = GetItem(button + "/Reward");
    CommonUtils::SetVisible(place, !reward.empty());
    // The emptiness check also guards front(), which needs at least one item; any other setting
    // has to parse to one.
    if (place && !reward.empty())
        UIItemData(place, {}, {}, "AmountText")
            .SetData(ItemData::ParseList(reward).front(), UIItemData::Added, false, false);
}
