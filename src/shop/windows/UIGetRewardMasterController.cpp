/*
 * Opens a window with two diamond amounts and leaves the callback with it for the closing; when a
 * tap may close it is settled by RewardToSee.
 */
#include "shop/windows/UIGetRewardMasterController.h"

#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

REGISTER_WINDOW(UIGetRewardMasterController);

}  // namespace

void UIGetRewardMasterController::Show(int diamond_old, int diamond_add, Callback<> cb) {
    auto* window =
        UIManager::Instance().OpenWindow<UIGetRewardMasterController>(UINameConst::UIShopMasterReward);
    // cb is moved only after this test, so it is still whole here.
    if (!window) return cb();
    window->CloseCB = std::move(cb);
    window->SetText("Root/RewardGroup/PropsReward/Root/BG/PropsCount", "×" + std::to_string(diamond_old));
    window->SetText("Root/RewardGroup/PropRewardMaaster/PropsRewardMaster/Root/BG/PropsCount",
                    "×" + std::to_string(diamond_add));
}
