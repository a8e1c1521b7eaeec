#pragma once

#include <functional>
#include <string>

#include "engine/objects/Component.h"

// Tells analytics how often a button that offers a video is seen. Each time it becomes usable on screen
// counts once.
class AdRewardedVideoPlacementMonitor : public Component {
public:
    // An object that isn't there has none, and nobody has without advertising.
    // `customCheck` may say that the offer doesn't count now.
    static void Bind(SceneObject* button, const std::string& placement,
                     std::function<bool()> customCheck = {});

    void Created() override;
    // Looks whether the player sees it now.
    void Check();

private:
    bool IsSeen() const;

    std::string placementId_;
    std::function<bool()> customCheck_;
    bool wasSeen_ = false;
};
