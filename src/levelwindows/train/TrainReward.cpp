#include "levelwindows/train/TrainReward.h"

#include "config/localization/LocalizeRichText.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/Image.h"
#include "storage/resources/UserData.h"
#include "ui/popups/UIUtils.h"

void TrainReward::ShowIcon(Image& image, const ResData& reward) {
    if (reward.sprite_name.empty())
        UIUtils::SetImage(&image, UserData::GetResourceIcon(reward.id));
    else
        UIUtils::SetAtlasImage(&image, "UICommonAtlas", reward.sprite_name);
}

void TrainReward::Show(const SceneObject& cell, ResData reward) {
    if (auto* icon = cell.GetAt<Image>("Icon")) ShowIcon(*icon, reward);
    if (SceneObject* amount = cell.Find("Text"))
        amount->GetOrAdd<LocalizeRichText>().SetText(reward.NumString("×"));
}

void TrainReward::ShowAll(SceneObject& pattern, const std::vector<ResData>& rewards) {
    for (const ResData& reward : rewards) {
        SceneObject& cell = pattern.Clone(pattern.Parent());
        cell.SetActive(true);
        Show(cell, reward);
    }
    pattern.SetActive(false);
}
