#include "shop/formats/IapTable.h"

#include <algorithm>
#include <iterator>

#include "config/tables/formats/TableReader.h"
#include "storage/resources/formats/Present.h"
#include "util/PathManager.h"
#include "util/formats/ColumnText.h"

namespace {

REGISTER_TABLE(PathManager::IapDataConfigPath, IapTable);

template <class Row>
bool Has(const std::vector<Row>& rows, int id) {
    return std::ranges::find(rows, id, &Row::id) != rows.end();
}

std::string FaultOfPack(const PackDataJson& row, const IapTable& table, const TableCheck& check) {
    if (!Has(table.all, row.shopItemId)) return "shopItemId: there is no such product";
    if (row.discount < 0 || row.discount > 99) return "discount: 0 to 99 per cent are expected";
    const std::string picture = "UICommonAtlas/" + row.img;
    const bool isThere = row.img.empty() || check.ThereIs("sprite", picture);
    return isThere ? "" : "img: there is no sprite \"" + picture + "\"";
}

std::string FaultOfOffer(const PackGroupDataJson& row, const IapTable& table) {
    // What opens it, and how many values each occasion needs: PackGroupOpenCond.
    constexpr std::size_t values[] = {0, 1, 0, 1, 0, 1, 0, 2, 0};
    constexpr int everySoManyLevels = 3, eachWeek = 7;
    if (row.content.empty()) return "content: it sells nothing";
    for (const int id : row.content)
        if (!Has(table.pack, id)) return "content: there is no pack " + std::to_string(id);
    if (row.openType.empty()) return "openType: nothing opens it";
    const std::vector<int>& triggers = row.triggerLevel;
    for (const int occasion : row.openType) {
        if (occasion < 1 || occasion >= int(std::size(values)))
            return "openType: there is no " + std::to_string(occasion);
        if (triggers.size() < values[occasion]) return "triggerLevel: a value is missing";
        if (occasion == everySoManyLevels && triggers.front() < 1)
            return "triggerLevel: a number of levels is expected";
        if (occasion == eachWeek && (triggers.back() < 0 || triggers.back() > 23))
            return "triggerLevel: there is no such hour";
    }
    return row.unlockTime < 0 || row.unlockTime > 23 ? "unlockTime: there is no such hour" : "";
}

}  // namespace

void IapTable::Check(TableCheck& check) {
    check.OneOfEach(shopmain, &ShopDataJson::bundleId, TableCheck::Stays::Last);
    check.Rows(all, [&](const ProductDataJson& row) -> std::string {
        if (!row.bundleItemList.empty() && row.bundleItemList.size() != row.bundleItemCountList.size())
            return "bundleItemList and bundleItemCountList have different lengths";
        return FaultOfPresents(check, row.bundleItemList);
    });
    check.OneOfEach(all, &ProductDataJson::id);
    check.OneOfEach(all, &ProductDataJson::product_id);
    check.Rows(shopmain, [this](const ShopDataJson& row) {
        const auto product = std::ranges::find(all, row.shopItemId, &ProductDataJson::id);
        if (product == all.end()) return "shopItemId: there is no such product";
        return product->bundleItemList.empty() ? "shopItemId: this product gives nothing" : "";
    });
    check.Rows(pack, [&](const PackDataJson& row) { return FaultOfPack(row, *this, check); });
    check.OneOfEach(pack, &PackDataJson::id);
    check.Rows(packgroup, [this](const PackGroupDataJson& row) { return FaultOfOffer(row, *this); });
    check.OneOfEach(packgroup, &PackGroupDataJson::id);
    check.Readable(furnitureshop, [&](const FurnitureShopDataJson& row) {
        CheckPresents(check, "extra_bonus", row.extra_bonus);
    });
    check.Rows(furnitureshop, [this](const FurnitureShopDataJson& row) {
        const bool isSold = std::ranges::count(all, row.purchase_item, &ProductDataJson::id) > 0;
        return isSold ? "" : "purchase_item: there is no such product";
    });
}
