#pragma once

#include <string>

class SceneObject;
struct ResData;

// Something that was won, in a cell of its own: its picture, and how much of it.
struct RewardCell {
    // An empty amount is for what comes once, such as furniture.
    static void Fill(SceneObject& cell, const ResData& reward, const std::string& amount);

    // Raises the lid of a window's box, and answers how many seconds that takes. On the way it tells the
    // window that its cells may come, one after the other.
    static float OpenBox(SceneObject& window);
    static constexpr float SecondsBetween = 0.5f;
};
