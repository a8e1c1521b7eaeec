#include "levelwindows/victory/RewardCell.h"

#include "config/localization/LocalizeRichText.h"
#include "deco/inventory/InventorySubSystem.h"
#include "engine/time/Animator.h"
#include "engine/ui/Image.h"
#include "storage/resources/UserData.h"
#include "ui/popups/UIGetRewardController.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"

void RewardCell::Fill(SceneObject& cell, const std::function<void(Image&)>& showPicture,
                      const std::string& amount) {
    cell.SetActive(true);
    if (auto* image = cell.GetAt<Image>("Root/BG/PropsIcon")) showPicture(*image);
    SceneObject* count = cell.Find("Root/BG/PropsCount");
    CommonUtils::SetVisible(count, !amount.empty());
    if (count) count->GetOrAdd<LocalizeRichText>().SetText(amount);
    CommonUtils::SetVisible(cell.Find("Root/BG/UIBg"), amount.empty());
}

void RewardCell::ShowResource(Image& image, int id) {
    const bool isTile = id >= UIGetRewardController::RandomChestTileRewardID;
    UIUtils::SetImage(
        &image, isTile ? InventorySubSystem::Instance().GetTileIcon(id) : UserData::GetResourceIcon(id));
}

float RewardCell::OpenBox(SceneObject& window) {
    auto* lid = window.Get<Animator>();
    return lid && lid->Play("UIGameGetBoxReward_disappear") ? lid->Length() : 0;
}
