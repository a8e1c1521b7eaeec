#pragma once

#include <memory>
#include <string>
#include <vector>

#include "ui/popups/spare/UIItemData.h"
#include "ui/widgets/spare/UIProgress.h"

// A row of the daily tasks: what is to be done, how far the player has come, and what it brings.
class UITaskItem : public UISceneObjectWrapper {
public:
    explicit UITaskItem(SceneObject* row);

    // Runs to this progress. Whoever has reached the goal sees that it is done. Three rewards are the most.
    void Show(const std::string& text, int progress, int goal, const std::vector<ItemData>& rewards);

private:
    UIProgress _uiProgress_;
    std::vector<std::unique_ptr<UIItemData>> _uiItems_;
};
