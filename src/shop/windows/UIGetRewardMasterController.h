#pragma once

#include "shop/windows/RewardToSee.h"

// The diamonds of a purchase, and those that a coupon has added.
class UIGetRewardMasterController : public RewardToSee {
public:
    UIGetRewardMasterController() : RewardToSee(2) {}
    // Calls back when the player has seen them, or at once when there is no window.
    static void Show(int diamond_old, int diamond_add, Callback<> cb);
};
