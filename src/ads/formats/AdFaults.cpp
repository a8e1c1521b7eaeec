/*
 * Checks what one table can't tell by itself: whether its rows fit those of other tables, and
 * whether the wheel gives back too many diamonds. AdFaults looks at advertising and levels,
 * TileFaults at the tiles of the home, SaleFaults at the products and offers of the shop. Each
 * goes on after a fault and returns a line of text for each one found, so an empty list means that
 * none was. Nothing in the tables is changed.
 */
#include "ads/formats/AdFaults.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "ads/formats/AdTable.h"
#include "home/formats/HomeTable.h"
#include "shop/formats/IapTable.h"
#include "tilegame/progression/formats/LevelTable.h"

// A group that isn't in the table counts as one without levels, so the caller reports both cases
// in the same way.
static std::size_t LevelsIn(const LevelTable& levels, int group) {
    const auto found = std::ranges::find(levels.simple_levels, group, &SimpleLevelsJson::id);
    return found == levels.simple_levels.end() ? 0 : found->Levels().size();
}

// A field can bring its own prize or the fallback. The larger sum counts, so the estimate is
// rather too high than too low. Prizes other than diamonds are worth 0 here.
static double DiamondsOf(const SpinRewardDataJson& prize) {
    constexpr int diamond = 101;
    const auto diamonds = [](const SpinRewardDataJson::Prize& won) {
        return won.type == SpinRewardType::Resource && won.id == diamond ? double(won.num) : 0;
    };
    return std::max(diamonds(prize.Own()), diamonds(prize.Fallback()));
}

// What a turn brings on the average to whoever has all tiles already.
static double DiamondsOfATurn(const AdTable& table, const SpinDataJson& wheel, int turnsToJackpot) {
    // Chances are weights and needn't add up to 1, as the sum is divided by their total. With
    // weights 1 and 3 for 100 and 20 diamonds, a turn brings 160 / 4 = 40. If the jackpot comes
    // after 50 turns, 100 / 50 = 2 is added: 42.
    const std::vector<double> chances = wheel.Chances();
    double all = 0, won = 0, jackpot = 0;
    std::size_t field = 0;
    for (const int id : wheel.Rewards()) {
        const double diamonds = DiamondsOf(*std::ranges::find(table.spinreward, id, &SpinRewardDataJson::id));
        // The jackpot is the first field, so the order of the wheel's rewards matters. It counts
        // twice: by its chance, and spread over the turns until it comes.
        if (field == 0) jackpot = diamonds;
        all += chances[field];
        won += chances[field++] * diamonds;
    }
    return won / all + jackpot / turnsToJackpot;
}

// The market has six places.
static bool IsWhole(const std::vector<int>& market, const AdTable& table) {
    // A set, since several rows can stand for one place, and a place must count once. Numbers in
    // the market that have no row add nothing, so they show up as a place that is lacking.
    std::set<int> places;
    for (const RVMarketPositionDataJson& place : table.rvmarketposition)
        if (std::ranges::find(market, place.id) != market.end()) places.insert(place.pos);
    return places.size() == std::size_t(RVMarketPos::End);
}

std::vector<std::string> AdFaults(const AdTable& table, const LevelTable& levels) {
    std::vector<std::string> faults;
    // A group with the market needs both lists whole, the free one and the master one; groups
    // without it are passed over.
    for (const ControlDataJson& group : table.control)
        if (group.UseRVMarket() &&
            !(IsWhole(group.rvmarket_free, table) && IsWhole(group.rvmarket_master, table)))
            faults.push_back(fmt::format("control: the market of group {} lacks a place", group.platform));
    // These numbers are the values of CommercialUserType. A kind added there must be added here
    // too, or a group without a row for it goes unnoticed.
    for (const ControlDataJson& group : table.control)
        for (const int player : {101, 201, 301, 302, 303, 304, 401})
            if (std::ranges::none_of(table.common, [&](const AdCommonDataJson& row) {
                    return row.platform == group.platform && row.userGroup == player;
                }))
                faults.push_back(
                    fmt::format("common: group {} has no row for players {}", group.platform, player));
    // Diamonds can't be made at the wheel.
    const int price = table.global.empty() ? 0 : table.global.front().Spin_Once_Diamond;
    // The start of the jackpot range is taken as the number of turns. At a price of 80 the limit
    // is 40: a turn worth 42 is a fault, one worth exactly 40 isn't. Without a global row the
    // price is 0, and any diamonds are too many.
    for (const AdCommonDataJson& player : table.common)
        for (const SpinDataJson& wheel : table.spin)
            if (DiamondsOfATurn(table, wheel, player.SpinJackpotRange().first) > price / 2.0)
                faults.push_back(
                    fmt::format("spin {}: a turn gives back more than half of its price", wheel.id));
    for (const LevelTrainDataJson& train : table.leveltrain) {
        // The main group needs a level for each of the Days; the odd and even groups only have to
        // hold one.
        const std::pair<int, std::size_t> groups[] = {{train.level_group, LevelTrainDataJson::Days},
                                                      {train.level_group_odd, 1},
                                                      {train.level_group_even, 1}};
        for (const auto& [group, fewest] : groups)
            if (LevelsIn(levels, group) < fewest)
                faults.push_back(
                    fmt::format("leveltrain {}: group {} has fewer than {} levels", train.id, group, fewest));
    }
    return faults;
}

std::vector<std::string> TileFaults(const AdTable& table, const HomeTable& home) {
    std::vector<std::string> faults;
    // Only for a tile reward is the number looked up among the tiles; rows with other rewards are
    // skipped.
    for (const RVShopResDataJson& row : table.rvshopresource)
        if (row.RewardType() == RVShopRewardType::Tile &&
            std::ranges::find(home.tile, row.RewardNumber(), &TileDataJson::id) == home.tile.end())
            faults.push_back(
                fmt::format("rvshopresource {}: there are no tiles {}", row.id, row.RewardNumber()));
    return faults;
}

std::vector<std::string> SaleFaults(const AdTable& table, const IapTable& shop) {
    std::vector<std::string> faults;
    // The place goes into the message, so that it names the column or row to look at.
    const auto needsProduct = [&](const std::string& place, int product) {
        if (std::ranges::find(shop.all, product, &ProductDataJson::id) == shop.all.end())
            faults.push_back(fmt::format("{}: there is no product {}", place, product));
    };
    for (const AdGlobalDataJson& row : table.global) {
        needsProduct("global: MasterCard_7_Days_PurchaseItem", row.MasterCard_7_Days_PurchaseItem);
        needsProduct("global: MasterCard_30_Days_PurchaseItem", row.MasterCard_30_Days_PurchaseItem);
        needsProduct("global: MasterCard_7_Days_First", row.MasterCard_7_Days_First);
        needsProduct("global: MasterCard_30_Days_First", row.MasterCard_30_Days_First);
    }
    // Only a piggy bank of type Bought has its iapID checked.
    for (const PiggyBankDataJson& row : table.piggybank)
        if (row.type == PiggyBankDataJson::Bought)
            needsProduct(fmt::format("piggybank {}: iapID", row.id), row.iapID);
    // A group that leaves packGroupOpen out counts as having no offers. These are looked up in
    // packgroup, not among the products, so the same number may be right in one place and wrong in
    // the other.
    for (const ControlDataJson& row : table.control)
        for (const int offer : row.packGroupOpen.value_or(std::vector<int>()))
            if (std::ranges::find(shop.packgroup, offer, &PackGroupDataJson::id) == shop.packgroup.end())
                faults.push_back(fmt::format("control: packGroupOpen: there is no offer {}", offer));
    return faults;
}
