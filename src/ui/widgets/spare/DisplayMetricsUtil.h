#pragma once

#include "util/CommonUtils.h"

// Lengths that look alike on every screen, in whole pixels and back. The way back rounds down, so that what
// was measured surely fits.
class DisplayMetricsUtil {
public:
    static int DpToPixel(float dp) { return int(CommonUtils::Dp2Px(dp) + 0.5f); }
    static int PixelToDp(float px) { return int(CommonUtils::Px2Dp(px) - 0.5f); }
};
