#pragma once

#include "ads/AdPlacementMonitor.h"

// Of a button that offers a video. It counts when the player can see it, and could have one.
class AdRewardedVideoPlacementMonitor : public AdPlacementMonitor {
public:
    // An object that isn't there has none, and nobody has without advertising.
    // `customCheck` may say that the offer doesn't count now.
    static void Bind(SceneObject* button, const std::string& placement, CustomCheck customCheck = {});

private:
    bool IsSeen() const override;
    int Event() const override;
};
