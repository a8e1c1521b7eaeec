#include "shop/formats/IapTable.h"

#include <algorithm>
#include <iterator>

#include "config/tables/formats/TableReader.h"
#include "storage/resources/formats/Present.h"
#include "util/PathManager.h"
#include "util/formats/ColumnText.h"

namespace {

REGISTER_TABLE(PathManager::IapDataConfigPath, IapTable);

void CheckPack(TableCheck& check, const PackDataJson& row, const IapTable& table) {
    const ProductDataJson* product = FindRow(table.all, row.shopItemId);
    if (check.Expect(product, "shopItemId: there is no product {}", row.shopItemId))
        check.ExpectOfMakers(!product->bundleItemList.empty(), "shopItemId: product {} gives nothing",
                             row.shopItemId);
    check.Expect(row.discount >= 0 && row.discount <= 99, "discount: 0 to 99 per cent are expected");
}

void CheckOffer(TableCheck& check, const PackGroupDataJson& row, const IapTable& table) {
    // What opens it, and how many values each occasion needs: PackGroupOpenCond.
    constexpr std::size_t values[] = {0, 1, 0, 1, 0, 1, 0, 2, 0};
    constexpr int everySoManyLevels = 3, eachWeek = 7;
    check.Expect(!row.content.empty(), "content: it sells nothing");
    for (const int id : row.content)
        check.Expect(FindRow(table.pack, id), "content: there is no pack {}", id);
    check.Expect(!row.openType.empty(), "openType: nothing opens it");
    const std::vector<int>& triggers = row.triggerLevel;
    for (const int occasion : row.openType) {
        if (!check.Expect(occasion >= 1 && occasion < int(std::size(values)), "openType: there is no {}",
                          occasion) ||
            !check.Expect(triggers.size() >= values[occasion], "triggerLevel: a value is missing"))
            continue;
        check.Expect(occasion != everySoManyLevels || triggers.front() >= 1,
                     "triggerLevel: a number of levels is expected");
        if (occasion != eachWeek) continue;
        const int day = triggers.end()[-2], hour = triggers.back();
        check.ExpectOfMakers(day >= 0 && day <= 6, "triggerLevel: there is no such day");
        check.Expect(hour >= 0 && hour <= 23, "triggerLevel: there is no such hour");
    }
    check.Expect(row.unlockTime >= 0 && row.unlockTime <= 23, "unlockTime: there is no such hour");
    check.ExpectOfMakers(row.prePack < 1 || FindRow(table.packgroup, row.prePack),
                         "prePack: there is no offer {}", row.prePack);
}

}  // namespace

void IapTable::Check(TableCheck& check) {
    check.Within(all, {Limits::Amount("price"),
                       Limits::Amount("shopCouponDiamond"),
                       {"purchaseType", 0, 2, "the store couldn't sell it"}});
    check.Rows(all, [&](const ProductDataJson& row) {
        check.ExpectOfMakers(!row.product_id.empty(), "product_id: it couldn't be bought");
        check.Expect(
            row.bundleItemList.empty() || row.bundleItemList.size() == row.bundleItemCountList.size(),
            "bundleItemList and bundleItemCountList have different lengths");
        std::vector<std::pair<int, int>> goods;
        for (std::size_t i = 0; i < std::min(row.bundleItemList.size(), row.bundleItemCountList.size()); ++i)
            goods.emplace_back(row.bundleItemList[i], row.bundleItemCountList[i]);
        ExpectPresents(check, "bundleItemList, bundleItemCountList", goods);
    });
    check.OneOfEach(all, &ProductDataJson::id);
    check.OneOfEach(all, &ProductDataJson::product_id);

    check.Rows(shopmain, [&](const ShopDataJson& row) {
        const ProductDataJson* product = FindRow(all, row.shopItemId);
        if (!check.Expect(product, "shopItemId: there is no such product")) return;
        check.Expect(!product->bundleItemList.empty(), "shopItemId: this product gives nothing");
        check.ExpectOfMakers(!product->purchaseType, "shopItemId: it can be bought only once");
    });
    check.OneOfEach(shopmain, &ShopDataJson::bundleId, TableCheck::Stays::Last);

    check.Rows(pack, [&](const PackDataJson& row) { CheckPack(check, row, *this); });
    check.OneOfEach(pack, &PackDataJson::id);
    check.Within(packgroup, {{"existenceTime", 1, 60 * 86400, "it would close at once"},
                             Limits::Pause("repeatCD"),
                             Limits::Pause("showInterval"),
                             Limits::Pause("popupCD"),
                             Limits::Wins("showIntervalLevelThreshold"),
                             Limits::Amount("maxBuy")});
    check.Rows(packgroup, [&](const PackGroupDataJson& row) { CheckOffer(check, row, *this); });
    check.OneOfEach(packgroup, &PackGroupDataJson::id);

    check.Rows(privilege, [&](const PrivilegeDataJson& row) {
        check.Expect(std::ranges::count(all, row.product_id, &ProductDataJson::product_id),
                     "product_id: there is no product \"{}\"", row.product_id);
    });
    // A room has to be complete without money.
    check.Rows(furnitureshop, [&](const FurnitureShopDataJson& row) {
        ExpectPresents(check, "extra_bonus", row.extra_bonus);
        check.Expect(FindRow(all, row.purchase_item), "purchase_item: there is no such product");
        check.Expect(check.ThereIs("place to sell", fmt::format("{}/{}", row.room_res_id, row.node_id)),
                     "node_id: {} is no place of this room that can be won", row.node_id);
    });
}
