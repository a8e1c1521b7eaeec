/*
 * Fills a cell with a reward's picture and amount, and makes a whole row out of one pattern cell.
 */
#include "levelwindows/train/TrainReward.h"

#include "config/localization/LocalizeRichText.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/Image.h"
#include "storage/resources/ResData.h"
#include "ui/popups/UIUtils.h"

void TrainReward::Show(const SceneObject& cell, const ResData& reward) {
    UIUtils::ShowPicture(cell.GetAt<Image>("Icon"), reward);
    if (SceneObject* amount = cell.Find("Text"))
        amount->GetOrAdd<LocalizeRichText>().SetText(reward.NumString("×"));
}

void TrainReward::ShowAll(SceneObject& pattern, const std::vector<ResData>& rewards) {
    for (const ResData& reward : rewards) {
        SceneObject& cell = pattern.Clone(pattern.Parent());
        cell.SetActive(true);
        Show(cell, reward);
    }
    // The pattern is hidden only after the copies are made, and with no rewards at all nothing
    // stays visible.
    pattern.SetActive(false);
}
