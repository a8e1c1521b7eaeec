#pragma once

#include <functional>
#include <string>

#include "engine/system/Pending.h"

class SceneObject;

// Tells analytics how often a button that offers a video is seen.
class AdRewardedVideoPlacementMonitor {
public:
    // Once for each button; an object that isn't there has none. `customCheck` may say that the offer doesn't
    // count now.
    static void Bind(SceneObject* button, const std::string& placement,
                     std::function<bool()> customCheck = {}) {
        Pending("AdRewardedVideoPlacementMonitor::Bind");
    }
};
