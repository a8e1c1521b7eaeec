#pragma once

#include "engine/system/Pending.h"
#include "framework/Singleton.h"

// Links that open the game and may carry a coupon.
class DeepLinkModel : public Singleton<DeepLinkModel> {
public:
    void TryClaimCoupon() { Pending("DeepLinkModel::TryClaimCoupon"); }

private:
    friend class Singleton<DeepLinkModel>;
};
