#pragma once

#include "ads/AdPlacementMonitor.h"

// Of a button that leads to a wall of offers. It asks neither the screen nor the rules of advertising.
class AdOfferWallPlacementMonitor : public AdPlacementMonitor {
public:
    static void Bind(SceneObject& button, const std::string& placement, CustomCheck customCheck = {});

private:
    int Event() const override;
};
