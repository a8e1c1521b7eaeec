// What the two shops for videos need of each other's rows.

#include <algorithm>

#include "ads/formats/AdTable.h"
#include "config/tables/formats/TableReader.h"
#include "storage/resources/formats/Present.h"

namespace {

void CheckGoods(TableCheck& check, const RVShopResDataJson& row, const AdTable& table) {
    const bool isTile = row.RewardType() == RVShopRewardType::Tile;
    if (row.RewardType() == RVShopRewardType::NodeItem) {
        const auto [piece, room] = row.RewardPiece();
        check.Expect(check.ThereIs("piece to win", fmt::format("{}/{}", room, piece)),
                     "rewardID: room {} has no piece to win {}", room, piece);
    } else if (check.Expect(isTile || row.RewardType() == RVShopRewardType::Resource,
                            "rewardType: there is no such kind")) {
        (isTile ? ExpectTiles : ExpectPresent)(check, "rewardID", row.RewardNumber());
        check.Expect(row.amount >= 1, "amount: it gives nothing");
    }
    const bool isForDiamonds = row.ConsumeType() == RVShopConsumeType::Diamond;
    check.Expect(isForDiamonds || row.ConsumeType() == RVShopConsumeType::Ad,
                 "consumeType: there is no such price");
    check.Expect(!isForDiamonds || row.consumeAmount >= 1, "consumeAmount: it costs nothing");
    if (!check.IsForMakers()) return;
    check.Expect(isTile || !row.icon.empty(), "icon: it is missing");
    check.Expect(
        std::ranges::any_of(table.rvshoplist,
                            [&](const auto& list) { return std::ranges::count(list.list, row.id) > 0; }),
        "id: no list has it");
}

}  // namespace

void AdTable::CheckShops(TableCheck& check) {
    check.Rows(rvshopresource, [&](const RVShopResDataJson& row) { CheckGoods(check, row, *this); });
    check.OneOfEach(rvshopresource, &RVShopResDataJson::id);
    check.Rows(rvshoplist, [&](const RVShopListDataJson& row) {
        check.Expect(!row.list.empty(), "list: it is empty");
        check.Expect(row.list.size() == row.colorlist.size(), "colorlist: each thing needs a colour");
        for (const int thing : row.list)
            check.Expect(FindRow(rvshopresource, thing), "list: there is no thing {}", thing);
    });
    check.OneOfEach(rvshoplist, &RVShopListDataJson::id);

    check.Rows(rvmarketbonus, [&](const RVMarketBonusDataJson& row) {
        const auto rewards = row.Rewards();
        check.Expect(!rewards.empty(), "rewards: it gives nothing");
        for (const auto& [resource, amount] : rewards) check.Expect(amount >= 1, "rewards: it gives nothing");
        ExpectPresents(check, "rewards", rewards);
        check.Expect(row.ad_count >= 1, "ad_count: it costs nothing");
    });
    check.OneOfEach(rvmarketbonus, &RVMarketBonusDataJson::id);
    check.Rows(rvmarketposition, [&](const RVMarketPositionDataJson& row) {
        check.Expect(row.Position() >= RVMarketPos::Start && row.Position() < RVMarketPos::End,
                     "pos: there is no such place");
        const auto days = row.Bonus();
        check.Expect(!days.empty(), "bonusList: it has no offers");
        for (const std::vector<int>& offers : days) {
            check.Expect(!offers.empty(), "bonusList: a day has no offers");
            for (const int offer : offers)
                check.Expect(FindRow(rvmarketbonus, offer), "bonusList: there is no offer {}", offer);
        }
    });
    check.OneOfEach(rvmarketposition, &RVMarketPositionDataJson::id);
}
