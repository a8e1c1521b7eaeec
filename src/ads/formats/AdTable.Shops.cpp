// What the two shops for videos need of each other's rows.

#include <algorithm>

#include "ads/formats/AdTable.h"
#include "config/tables/formats/TableReader.h"
#include "storage/resources/formats/Present.h"

namespace {

// Tests one thing on sale: what it gives, what it costs, and whether a list offers it.
void CheckGoods(TableCheck& check, const RVShopResDataJson& row, const AdTable& table) {
    const bool isTile = row.RewardType() == RVShopRewardType::Tile;
    if (row.RewardType() == RVShopRewardType::NodeItem) {
        // A piece is looked up by room and then piece, the other way round from how RewardPiece
        // returns them. Its amount isn't tested, unlike that of tiles and resources.
        const auto [piece, room] = row.RewardPiece();
        check.ExpectThere("rewardID", "piece to win", fmt::format("{}/{}", room, piece));
    } else {
        check.ExpectThere("rewardID", isTile ? "set of tiles" : "resource", row.RewardNumber());
        check.Expect(row.amount >= 1, "amount: it gives nothing");
    }
    // Only a price in something other than videos needs an amount.
    check.Expect(row.ConsumeType() == RVShopConsumeType::Ad || row.consumeAmount >= 1,
                 "consumeAmount: it costs nothing");
    check.ExpectOfMakers(isTile || !row.icon.empty(), "icon: it is missing");
    // The lists name things by id, so something that none of them holds could not be reached
    // through them.
    const auto hasIt = [&](const auto& list) { return std::ranges::count(list.list, row.id) > 0; };
    check.ExpectOfMakers(std::ranges::any_of(table.rvshoplist, hasIt), "id: no list has it");
}

}  // namespace

// Limits the kinds before CheckGoods chooses by them, then goes from things to their lists and
// from offers to their places.
void AdTable::CheckShops(TableCheck& check) {
    check.NeedsWithin(rvshopresource, {{"rewardType", 1, 3, "there is no such kind"},
                                       {"consumeType", 1, 2, "there is no such price"}});
    check.Rows(rvshopresource, [&](const RVShopResDataJson& row) { CheckGoods(check, row, *this); });
    check.Rows(rvshoplist, [&](const RVShopListDataJson& row) {
        check.Expect(!row.list.empty(), "list: it is empty");
        // The two lists run side by side, one colour for each thing.
        check.Expect(row.list.size() == row.colorlist.size(), "colorlist: each thing needs a colour");
        check.ExpectRows("list", rvshopresource, row.list);
    });

    check.NeedsWithin(rvmarketbonus, {{"ad_count", 1, 1e6, "it would cost nothing"}});
    check.Rows(rvmarketbonus, [&](const RVMarketBonusDataJson& row) {
        const auto rewards = row.Rewards();
        check.Expect(!rewards.empty(), "rewards: it gives nothing");
        for (const auto& [resource, amount] : rewards) check.Expect(amount >= 1, "rewards: it gives nothing");
        ExpectPresents(check, "rewards", rewards);
    });
    // IsWhole counts different values of pos against End, so a number outside would pass for a
    // place.
    check.NeedsWithin(rvmarketposition, {{"pos", 0, int(RVMarketPos::End) - 1, "there is no such place"}});
    check.Rows(rvmarketposition, [&](const RVMarketPositionDataJson& row) {
        const auto days = row.Bonus();
        check.Expect(!days.empty(), "bonusList: it has no offers");
        // One list of offers for each day; an empty day is reported even if others have offers.
        for (const std::vector<int>& offers : days) {
            check.Expect(!offers.empty(), "bonusList: a day has no offers");
            check.ExpectRows("bonusList", rvmarketbonus, offers);
        }
    });
    check.OneOfEach(rvshopresource, rvshoplist, rvmarketbonus, rvmarketposition);
}
