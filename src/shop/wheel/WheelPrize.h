#pragma once

#include "ads/formats/AdTable.h"
#include "storage/resources/ResData.h"

// What a wheel brings, as windows show it.
struct WheelPrize {
    // Tiles with the picture of their set; a single one with its own, also while the prize isn't his yet.
    static ResData Entry(const SpinRewardDataJson::Prize& prize, bool isHis = true);
    // "×2", or a time such as "30m".
    static std::string AmountText(const SpinRewardDataJson::Prize& prize);
};
