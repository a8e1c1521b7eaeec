/*
 * Checks the store's table section by section and reports to TableCheck what couldn't be sold,
 * shown or opened. Products come first, then the sections that refer to them: shop entries, packs,
 * offers, privileges and furniture. CheckOffer follows one offer into its packs and its opening
 * conditions, and calls CheckGoods to compare what the window draws with what the packs sell.
 * Where a reference finds no row, the tests that need that row are skipped.
 */
#include "shop/formats/IapTable.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <iterator>
#include <map>
#include <set>

#include "config/tables/formats/TableReader.h"
#include "storage/resources/formats/Present.h"
#include "util/PathManager.h"
#include "util/formats/ColumnText.h"

namespace {

REGISTER_TABLE(PathManager::IapDataConfigPath, IapTable);

// Resource numbers as they stand in bundleItemList.
constexpr int magnet = 2, diamond = 101, quietTime = 302;

// Some windows are drawn around what they sell, and show it whatever that is.
void CheckGoods(TableCheck& check, const PackGroupDataJson& row, const IapTable& table) {
    // The sets are exact: a window listed here fits neither fewer resources nor more.
    static const std::map<std::string, std::set<int>> drawn = {{"Shop/UIGift3", {diamond, magnet}},
                                                               {"Shop/UIGift4", {magnet}},
                                                               {"Shop/UIGift5", {quietTime}},
                                                               {"Shop/UIGift6", {diamond}}};
    const auto window = drawn.find(row.uiPath);
    if (window == drawn.end()) return;
    for (const int id : row.content) {
        const PackDataJson* pack = FindRow(table.pack, id);
        const ProductDataJson* product = pack ? FindRow(table.all, pack->shopItemId) : nullptr;
        // Skipped without a word, since CheckOffer reports a missing pack and Check a missing or
        // empty product.
        if (!product || product->bundleItemList.empty()) continue;
        // As sets, order and repeats don't count: 2, 101 fits UIGift3 as well as 101, 2, but 101
        // alone doesn't.
        const std::set<int> sold(product->bundleItemList.begin(), product->bundleItemList.end());
        check.ExpectOfMakers(sold == window->second,
                             "uiPath: \"{}\" always shows resource {}, and pack {} sells resource {}: "
                             "\"Shop/UIGift\" shows any",
                             window->first, fmt::join(window->second, " and "), id, fmt::join(sold, " and "));
    }
}

void CheckOffer(TableCheck& check, const PackGroupDataJson& row, const IapTable& table) {
    // What opens it, and how many values each occasion needs: PackGroupOpenCond.
    constexpr std::size_t values[] = {0, 1, 0, 1, 0, 1, 0, 2, 0};
    // Two of the occasions, which are also the indexes into values; their trigger values get a
    // closer look below.
    constexpr int everySoManyLevels = 3, eachWeek = 7;
    check.Expect(!row.content.empty(), "content: it sells nothing");
    check.ExpectRows("content", table.pack, row.content);
    CheckGoods(check, row, table);
    check.Expect(!row.openType.empty(), "openType: nothing opens it");
    const std::vector<int>& triggers = row.triggerLevel;
    for (const int occasion : row.openType) {
        // The order matters: the range is tested first, so values is read only at 1 to 8. Leaving
        // on a missing value also keeps the reads of front() and back() below from a list that is
        // too short. Occasion 7, for example, needs 2 values.
        if (!check.Expect(occasion >= 1 && occasion < int(std::size(values)), "openType: there is no {}",
                          occasion) ||
            !check.Expect(triggers.size() >= values[occasion], "triggerLevel: a value is missing"))
            continue;
        // front() is read only for this occasion, for which at least one value has just been made
        // sure of.
        check.Expect(occasion != everySoManyLevels || triggers.front() >= 1,
                     "triggerLevel: a number of levels is expected");
        if (occasion != eachWeek) continue;
        // Day and hour are the last two values: in 10, 3, 18 the day is 3 and the hour 18, while
        // 10 at the front serves everySoManyLevels.
        const int day = triggers.end()[-2], hour = triggers.back();
        check.ExpectOfMakers(day >= 0 && day <= 6, "triggerLevel: there is no such day");
        check.Expect(hour >= 0 && hour <= 23, "triggerLevel: there is no such hour");
    }
}

}  // namespace

void IapTable::Check(TableCheck& check) {
    check.Within(all, {Limits::Amount("price"),
                       Limits::Amount("shopCouponDiamond"),
                       {"purchaseType", 0, 2, "the store couldn't sell it"}});
    check.Rows(all, [&](const ProductDataJson& row) {
        check.ExpectOfMakers(!row.product_id.empty(), "product_id: it couldn't be bought");
        // A product without resources passes here, whatever its counts; the sections that sell it
        // complain about it.
        check.Expect(
            row.bundleItemList.empty() || row.bundleItemList.size() == row.bundleItemCountList.size(),
            "bundleItemList and bundleItemCountList have different lengths");
        std::vector<std::pair<int, int>> goods;
        // Stops at the shorter list, so that different lengths, reported above, don't lead past an
        // end: 3 resources with 2 counts give 2 pairs.
        for (std::size_t i = 0; i < std::min(row.bundleItemList.size(), row.bundleItemCountList.size()); ++i)
            goods.emplace_back(row.bundleItemList[i], row.bundleItemCountList[i]);
        ExpectPresents(check, "bundleItemList, bundleItemCountList", goods);
    });
    // Both columns serve as keys: packs and shop entries find a product by id, privileges by
    // product_id.
    check.OneOfEach(all);
    check.OneOfEach(all, &ProductDataJson::product_id);

    check.Rows(shopmain, [&](const ShopDataJson& row) {
        const ProductDataJson* product = check.ExpectRow("shopItemId", all, row.shopItemId);
        // Without a product or its resources the two tests below would have nothing to judge.
        if (!product ||
            !check.Expect(!product->bundleItemList.empty(), "shopItemId: this product gives nothing"))
            return;
        check.ExpectOfMakers(!product->purchaseType, "shopItemId: it can be bought only once");
        // Compares the whole list, so 101 together with anything else, even a second 101, is
        // reported.
        check.ExpectOfMakers(product->bundleItemList == std::vector{diamond},
                             "shopItemId: the shop always shows diamonds, and this product gives resource {}",
                             fmt::join(product->bundleItemList, " and "));
    });
    check.OneOfEach(shopmain, &ShopDataJson::bundleId, TableCheck::Stays::Last);

    check.NeedsWithin(pack, {{"discount", 0, 99, "it would bring money"}});
    check.Rows(pack, [&](const PackDataJson& row) {
        const ProductDataJson* product = check.ExpectRow("shopItemId", all, row.shopItemId);
        // A missing product was reported by ExpectRow just above and isn't reported twice.
        check.ExpectOfMakers(!product || !product->bundleItemList.empty(),
                             "shopItemId: this product gives nothing");
    });
    check.NeedsWithin(packgroup, {{"unlockTime", 0, 23, "a day has no such hour"}});
    // The upper end is 60 * 86400 = 5184000, which is sixty days in seconds.
    check.Within(packgroup, {{"existenceTime", 1, 60 * 86400, "it would close at once"},
                             Limits::Pause("repeatCD"),
                             Limits::Pause("showInterval"),
                             Limits::Pause("popupCD"),
                             Limits::Wins("showIntervalLevelThreshold"),
                             Limits::Amount("maxBuy")});
    // The whole table goes along, because an offer leads to pack and from there to all.
    check.Rows(packgroup, [&](const PackGroupDataJson& row) { CheckOffer(check, row, *this); });
    check.OneOfEach(pack, packgroup);

    check.Rows(privilege, [&](const PrivilegeDataJson& row) {
        // Any count above 0 will do. Only product_id is compared, not product_id_ios.
        check.Expect(std::ranges::count(all, row.product_id, &ProductDataJson::product_id),
                     "product_id: there is no product \"{}\"", row.product_id);
    });
    // A room has to be complete without money.
    check.Rows(furnitureshop, [&](const FurnitureShopDataJson& row) {
        ExpectPresents(check, "extra_bonus", row.extra_bonus);
        check.ExpectRow("purchase_item", all, row.purchase_item);
        // Room 5 and node 12 are looked up as "5/12".
        check.ExpectThere("node_id", "place to sell", fmt::format("{}/{}", row.room_res_id, row.node_id));
    });
}
