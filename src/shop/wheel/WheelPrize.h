#pragma once

#include "ads/formats/AdTable.h"
#include "storage/resources/ResData.h"

// What a wheel brings, as windows show it.
struct WheelPrize {
    // With the picture of the whole set, or of the tile that the player has got last; while the prize isn't
    // his, that is the one that he would have then.
    static ResData Entry(const SpinRewardDataJson::Prize& prize, bool isHis = true);
    // "×2", or a time such as "30m".
    static std::string AmountText(const SpinRewardDataJson::Prize& prize);
};
