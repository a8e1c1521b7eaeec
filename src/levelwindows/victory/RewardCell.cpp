/*
 * Fills the cells in which windows show winnings, and plays the lid animation of a box.
 */
#include "levelwindows/victory/RewardCell.h"

#include "config/localization/LocalizeRichText.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Animator.h"
#include "engine/ui/Image.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"

void RewardCell::Fill(SceneObject& cell, const ResData& reward, const std::string& amount) {
    cell.SetActive(true);
    UIUtils::ShowPicture(cell.GetAt<Image>("Root/BG/PropsIcon"), reward);
    SceneObject* count = cell.Find("Root/BG/PropsCount");
    // The amount and UIBg exclude each other: "×3" shows the count and hides UIBg, an empty text
    // does the reverse.
    CommonUtils::SetVisible(count, !amount.empty());
    if (count) count->GetOrAdd<LocalizeRichText>().SetText(amount);
    CommonUtils::SetVisible(cell.Find("Root/BG/UIBg"), amount.empty());
}

float RewardCell::OpenBox(SceneObject& window) {
    auto* lid = window.Get<Animator>();
    // Zero stands for a lid that is missing or can't play, so a caller who waits that long isn't
    // held up.
    return lid && lid->Play("UIGameGetBoxReward_disappear") ? lid->Length() : 0;
}
