#pragma once

#include <functional>
#include <string>

class Image;
class SceneObject;

// Something that was won, in a cell of its own: its picture, and how much of it.
struct RewardCell {
    // An empty amount is for what comes once, such as furniture.
    static void Fill(SceneObject& cell, const std::function<void(Image&)>& showPicture,
                     const std::string& amount);
    // The picture of a resource, or of a set of tiles.
    static void ShowResource(Image& image, int id);
};
