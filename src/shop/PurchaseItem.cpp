/*
 * Builds a product from its table row and finds a reward by its resource.
 */
#include "shop/PurchaseItem.h"

#include <algorithm>

#include "shop/formats/IapTable.h"
#include "storage/resources/Reward.h"

PurchaseItem::PurchaseItem(const ProductDataJson& row)
    : id(row.id),
      product_id(row.product_id),
      priceInUSD(row.price),
      purchaseType(row.purchaseType),
      shopCouponDiamond(row.shopCouponDiamond) {
    // Items and counts belong together by index, so there must be at least as many counts as
    // items.
    for (std::size_t i = 0; i < row.bundleItemList.size(); ++i)
        rewards.push_back(RewardOf(row.bundleItemList[i], row.bundleItemCountList[i]));
}

bool PurchaseItem::ContainsReward(int resourceId) const {
    return std::ranges::find(rewards, resourceId, &ResData::id) != rewards.end();
}
