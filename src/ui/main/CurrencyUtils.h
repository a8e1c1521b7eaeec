#pragma once

#include "engine/objects/Geometry.h"
#include "engine/system/Pending.h"

class UICurrencyGroupController;

// The bar at the top that shows what the player owns, and the icons that fly to it.
class CurrencyUtils {
public:
    // The bar, while there is one.
    static UICurrencyGroupController* InsUi() { return Pending("CurrencyUtils::InsUi", nullptr); }
    // Lets icons of a resource fly from a point of the world to their place on the bar.
    static void flyRewardItem(int resourceId, Vec3 start) { Pending("CurrencyUtils::flyRewardItem"); }
};
