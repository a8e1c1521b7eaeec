#include "deco/furnitureshop/UIFurnitureGetRewardController.h"

#include "engine/ui/Image.h"
#include "levelwindows/victory/RewardCell.h"
#include "storage/resources/Reward.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"

namespace {

REGISTER_WINDOW(UIFurnitureGetRewardController);

constexpr float secondsBetweenExtras = 0.2f;

}  // namespace

void UIFurnitureGetRewardController::Show(const FurnitureSale& sale, Callback<> closed) {
    auto* window = UIManager::Instance().OpenWindow<UIFurnitureGetRewardController>(
        UINameConst::UIFurnitureShopBuyReward);
    if (!window) return closed();
    window->sale_ = sale;
    window->closed_ = std::move(closed);
    UIUtils::ShowPicture(window->GetItem<Image>("Root/MiddleGroup/Mask/Icon"),
                         PlaceIn(sale.roomId, sale.nodeId));
}

void UIFurnitureGetRewardController::PrivateAwake() {
    BindWayOut("", Bound(this, &UIFurnitureGetRewardController::Leave), false);
}

Routine UIFurnitureGetRewardController::ShowExtras() {
    CommonUtils::SetVisible(GetItem("Root/TitleGroup"), true);
    co_await RealSeconds(secondsBetweenExtras);
    const SceneObject* pattern = GetItem("Root/RewardGroup/PropsReward");
    for (const ResData& extra : sale_.extras) {
        if (!pattern) break;
        SceneObject& cell = pattern->Clone(pattern->Parent());
        RewardCell::Fill(cell, extra, extra.NumString("×"));
        co_await RealSeconds(secondsBetweenExtras);
    }
    canClick_ = true;
    CommonUtils::SetVisible(GetItem("Root/TapButton"), true);
}

void UIFurnitureGetRewardController::Leave() {
    if (canClick_) CloseWindowWithinUIMgr(true, closed_);
}
