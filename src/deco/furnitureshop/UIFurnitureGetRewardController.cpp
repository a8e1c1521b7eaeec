#include "deco/furnitureshop/UIFurnitureGetRewardController.h"

#include "engine/ui/Image.h"
#include "home/rooms/RoomManager.h"
#include "levelwindows/victory/RewardCell.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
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
    if (auto* icon = window->GetItem<Image>("Root/MiddleGroup/Mask/Icon"))
        icon->sprite = RoomManager::Instance().GetNodeIcon4Chest(sale.roomId, sale.nodeId);
}

void UIFurnitureGetRewardController::PrivateAwake() {
    BindWayOut("", Bound(this, &UIFurnitureGetRewardController::Leave), false);
}

Routine UIFurnitureGetRewardController::ShowExtras() {
    CommonUtils::SetVisible(GetItem("Root/TitleGroup"), true);
    co_await RealSeconds(secondsBetweenExtras);
    const SceneObject* pattern = GetItem("Root/RewardGroup/PropsReward");
    for (const ItemData& extra : sale_.extras) {
        if (!pattern) break;
        SceneObject& cell = pattern->Clone(pattern->Parent());
        RewardCell::Fill(
            cell, [&](Image& image) { RewardCell::ShowResource(image, int(extra.id)); },
            "×" + ItemData::GetValueTextFormat(extra));
        co_await RealSeconds(secondsBetweenExtras);
    }
    canClick_ = true;
    CommonUtils::SetVisible(GetItem("Root/TapButton"), true);
}

void UIFurnitureGetRewardController::Leave() {
    if (canClick_) CloseWindowWithinUIMgr(true, closed_);
}
