#pragma once

#include <string>
#include <vector>

#include "storage/resources/ResData.h"

struct ProductDataJson;

// Something that can be bought for money, and what it gives.
struct PurchaseItem {
    explicit PurchaseItem(const ProductDataJson& row);

    int id;
    std::string product_id;  // Its name in the store.
    std::vector<ResData> rewards;
    float priceInUSD;       // Where the store doesn't tell its own price.
    int purchaseType;       // 0: can be bought again and again, 1: once, 2: a subscription.
    int shopCouponDiamond;  // More diamonds for those who have a coupon.

    bool ContainsReward(int resourceId) const;
};
