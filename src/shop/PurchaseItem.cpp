#include "shop/PurchaseItem.h"

#include <algorithm>

#include "shop/formats/IapTable.h"

PurchaseItem::PurchaseItem(const ProductDataJson& row)
    : id(row.id),
      product_id(row.product_id),
      priceInUSD(row.price),
      purchaseType(row.purchaseType),
      shopCouponDiamond(row.shopCouponDiamond) {
    for (std::size_t i = 0; i < row.bundleItemList.size(); ++i) {
        ResData& reward = rewards.emplace_back();
        reward.id = row.bundleItemList[i];
        reward.num.min = reward.num.max = row.bundleItemCountList[i];
    }
}

bool PurchaseItem::ContainsReward(int resourceId) const {
    return std::ranges::find(rewards, resourceId, &ResData::id) != rewards.end();
}
