/*
 * Fills one row of the daily tasks. The constructor wraps the progress bar and the three reward
 * cells once, and Show can then be called again with new values.
 */
#include "activity/tasks/spare/UITaskItem.h"

#include <fmt/format.h>

#include "config/localization/LocalizeRichText.h"
#include "util/CommonUtils.h"

UITaskItem::UITaskItem(SceneObject* row)
    : UISceneObjectWrapper(row), _uiProgress_(row, "Slider/Fill Area/Fill", "Slider/Fill Area/Number") {
    // The cells are numbered from 1 in the scene, but from 0 in _uiItems_.
    for (int reward = 1; reward <= 3; ++reward)
        _uiItems_.push_back(std::make_unique<UIItemData>(
            GetItem(fmt::format("RewardsContent/DailyTaskItemRewardCell{}", reward)), "Icon", "", "Amount"));
}

void UITaskItem::Show(const std::string& text, int progress, int goal, const std::vector<ItemData>& rewards) {
    constexpr float seconds = 0.7f;
    if (auto* words = GetItem<LocalizeRichText>("TaskText")) words->SetText(text);
    const bool isDone = progress >= goal;
    CommonUtils::SetVisible(GetItem("CompletedMark"), isDone);
    // A finished task shows its mark in place of these parts, so the two are never seen together.
    for (const char* part : {"Slider", "RewardsContent", "Bottom"})
        CommonUtils::SetVisible(GetItem(part), !isDone);
    _uiProgress_.SetMax(goal);
    _uiProgress_.AnimateTo(progress, seconds);
    for (std::size_t i = 0; i < _uiItems_.size(); ++i) {
        // With two rewards the third cell is hidden; a fourth reward would be passed over, as the
        // loop runs over cells.
        _uiItems_[i]->SetActive(i < rewards.size());
        if (i < rewards.size()) _uiItems_[i]->SetData(rewards[i], UIItemData::Plain, true, false);
    }
}
