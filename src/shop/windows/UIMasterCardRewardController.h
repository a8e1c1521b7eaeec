#pragma once

#include "shop/windows/RewardToSee.h"

// The days and the coupons that a membership card has brought.
class UIMasterCardRewardController : public RewardToSee {
public:
    UIMasterCardRewardController() : RewardToSee(1.2f) {}
    // Calls back when the player has seen them, or at once when there is no window.
    static void Show(int days, int coupon_count, Callback<> cb);
};
