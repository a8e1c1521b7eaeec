// What the two shops for videos need of each other's rows.

#include <fmt/format.h>

#include <algorithm>

#include "ads/formats/AdTable.h"
#include "config/tables/formats/TableReader.h"
#include "storage/resources/formats/Present.h"
#include "util/formats/ColumnText.h"

namespace {

template <class Row>
bool HasAll(const std::vector<Row>& rows, const std::vector<int>& ids) {
    return std::ranges::all_of(ids,
                               [&](int id) { return std::ranges::find(rows, id, &Row::id) != rows.end(); });
}

std::string FaultOfPicture(const std::string& icon, const TableCheck& check) {
    return check.ThereIs("sprite", "UICommonAtlas/" + icon) ? "" : "there is no sprite \"" + icon + "\"";
}

std::string FaultOfGoods(const RVShopResDataJson& row, const TableCheck& check) {
    switch (row.RewardType()) {
        case RVShopRewardType::Resource:
        case RVShopRewardType::Tile:
            row.RewardNumber();
            if (row.amount < 1) return "amount: it gives nothing";
            break;
        case RVShopRewardType::NodeItem: {
            const auto [piece, room] = row.RewardPiece();
            if (!check.ThereIs("piece to win", fmt::format("{}/{}", room, piece)))
                return fmt::format("rewardID: room {} has no piece to win {}", room, piece);
            break;
        }
        default:
            return "rewardType: there is no such kind";
    }
    if (row.ConsumeType() != RVShopConsumeType::Ad && row.ConsumeType() != RVShopConsumeType::Diamond)
        return "consumeType: there is no such price";
    if (row.ConsumeType() == RVShopConsumeType::Diamond && row.consumeAmount < 1)
        return "consumeAmount: it costs nothing";
    if (row.RewardType() == RVShopRewardType::Tile) return {};
    if (row.RewardType() == RVShopRewardType::Resource)
        if (const std::string fault = FaultOfPresent(check, row.RewardNumber()); !fault.empty()) return fault;
    return FaultOfPicture(row.icon, check);
}

std::string FaultOfList(const RVShopListDataJson& row, const AdTable& table) {
    if (row.list.empty()) return "list: it is empty";
    if (row.list.size() != row.colorlist.size()) return "colorlist: each thing needs a colour";
    return HasAll(table.rvshopresource, row.list) ? "" : "list: it names something that isn't there";
}

std::string FaultOfOffer(const RVMarketBonusDataJson& row, const TableCheck& check) {
    if (row.Rewards().empty()) return "rewards: it gives nothing";
    for (const auto& [resource, amount] : row.Rewards())
        if (amount < 1) return "rewards: it gives nothing";
    if (row.ad_count < 1) return "ad_count: it costs nothing";
    const std::string fault = FaultOfPresents(check, row.Rewards(), &std::pair<int, int>::first);
    return fault.empty() ? FaultOfPicture(row.icon, check) : fault;
}

std::string FaultOfPlace(const RVMarketPositionDataJson& row, const AdTable& table) {
    if (row.Position() < RVMarketPos::Start || row.Position() >= RVMarketPos::End)
        return "pos: there is no such place";
    const auto days = row.Bonus();
    if (days.empty()) return "bonusList: it has no offers";
    for (const std::vector<int>& offers : days)
        if (offers.empty() || !HasAll(table.rvmarketbonus, offers))
            return "bonusList: it names an offer that isn't there";
    return {};
}

}  // namespace

void AdTable::CheckShops(TableCheck& check) {
    const auto ask = [&](auto& section, auto faultOf, const auto& about) {
        check.Rows(section, [&](const auto& row) {
            std::string fault;
            const std::string unreadable = FaultOf([&] { fault = faultOf(row, about); });
            return unreadable.empty() ? fault : unreadable;
        });
    };
    ask(rvshopresource, FaultOfGoods, check);
    check.OneOfEach(rvshopresource, &RVShopResDataJson::id);
    ask(rvshoplist, FaultOfList, *this);
    check.OneOfEach(rvshoplist, &RVShopListDataJson::id);
    ask(rvmarketbonus, FaultOfOffer, check);
    check.OneOfEach(rvmarketbonus, &RVMarketBonusDataJson::id);
    ask(rvmarketposition, FaultOfPlace, *this);
    check.OneOfEach(rvmarketposition, &RVMarketPositionDataJson::id);
    check.Rows(common, [this](const AdCommonDataJson& row) -> std::string {
        if (row.rvshopOpenType != 1) return "rvshopOpenType: there is no such way to open it";
        return HasAll(rvshoplist, row.rvshopList) ? "" : "rvshopList: it names a list that isn't there";
    });
}
