#include "shop/formats/IapTable.h"

#include <algorithm>

#include "config/tables/formats/TableReader.h"
#include "util/PathManager.h"
#include "util/formats/ColumnText.h"

namespace {

REGISTER_TABLE(PathManager::IapDataConfigPath, IapTable);

}  // namespace

void IapTable::Check(TableCheck& check) {
    check.OneOfEach(shopmain, &ShopDataJson::bundleId, TableCheck::Stays::Last);
    check.Rows(all, [](const ProductDataJson& row) {
        const bool fits =
            row.bundleItemList.empty() || row.bundleItemList.size() == row.bundleItemCountList.size();
        return fits ? "" : "bundleItemList and bundleItemCountList have different lengths";
    });
    check.OneOfEach(all, &ProductDataJson::id);
    check.OneOfEach(all, &ProductDataJson::product_id);
    check.Rows(shopmain, [this](const ShopDataJson& row) {
        const auto product = std::ranges::find(all, row.shopItemId, &ProductDataJson::id);
        if (product == all.end()) return "shopItemId: there is no such product";
        return product->bundleItemList.empty() ? "shopItemId: this product gives nothing" : "";
    });
    check.OneOfEach(pack, &PackDataJson::id);
    check.OneOfEach(packgroup, &PackGroupDataJson::id);
    check.Readable(furnitureshop,
                   [](const FurnitureShopDataJson& row) { CheckRewardsOf("extra_bonus", row.extra_bonus); });
    check.Rows(furnitureshop, [this](const FurnitureShopDataJson& row) {
        const bool isSold = std::ranges::count(all, row.purchase_item, &ProductDataJson::id) > 0;
        return isSold ? "" : "purchase_item: there is no such product";
    });
}
