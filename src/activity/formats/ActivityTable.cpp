#include "activity/formats/ActivityTable.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "config/tables/formats/TableReader.h"
#include "storage/resources/Reward.h"
#include "storage/resources/formats/Present.h"
#include "util/PathManager.h"
#include "util/formats/ColumnText.h"

namespace {

REGISTER_TABLE(PathManager::ActivityDataConfigPath, ActivityTable);

void CheckBeach(TableCheck& check, const SummerBeachConfig& row) {
    constexpr int levels = SummerBeachConfig::Groups * SummerBeachConfig::LevelsPerGroup;
    check.Expect(check.ThereIs("level of a group", fmt::format("{}/{}", row.levelGroup, levels)),
                 "levelGroup: {} levels are expected", levels);
    ExpectTiles(check, "tileReward", row.tileReward);
    check.Expect(row.enterWinNumber >= 1, "enterWinNumber: a lost group would cost nothing");
    ExpectPresents(check, "levelPassRewards", row.levelPassRewards);
}

void ExpectBonuses(TableCheck& check, const char* columns, const std::vector<int>& ids,
                   const ActivityTable& table) {
    for (const int id : ids) check.Expect(FindRow(table.bonus, id), "{}: there is no bonus {}", columns, id);
}

// What the gift shops of all events have in common. Their windows show three tickets at most.
void CheckGifts(TableCheck& check, const RoomEventConfig& row, const ActivityTable& table) {
    check.Expect(row.giftResetTime >= 0 && row.giftResetTime <= 23,
                 "giftResetTime: an hour of the day is expected");
    check.Expect(std::max(row.giftCenterBuyCount, row.giftRightRVCount) <= 3,
                 "giftCenterBuyCount, giftRightRVCount: three is the most");
    if (row.giftLeftBonus) ExpectBonuses(check, "giftLeftBonus", {row.giftLeftBonus}, table);
    ExpectBonuses(check, "giftCenterBonus", row.giftCenterBonus, table);
    ExpectBonuses(check, "giftRightBonus", row.giftRightBonus, table);
    if (!check.IsForMakers()) return;

    const auto isFree = [&](const char* place, int product, int coins, int diamonds) {
        check.Expect(coins >= 0, "{}CoinCount: below 0 it brings some", place);
        check.Expect(diamonds >= 0, "{}DiamondCount: below 0 it brings some", place);
        check.Expect(!product || check.ThereIs("product for many times", product),
                     "{}IAPID: there is no product {} that can be bought each year", place, product);
        return !product && !coins && !diamonds;
    };
    check.Expect(isFree("giftLeft", row.giftLeftIAPID, row.giftLeftCoinCount, row.giftLeftDiamondCount) ||
                     row.giftLeftBonus,
                 "giftLeftBonus: he would pay for nothing");
    const bool isCenterFree =
        isFree("giftCenter", row.giftCenterIAPID, row.giftCenterCoinCount, row.giftCenterDiamondCount);
    check.Expect(isCenterFree || !row.giftCenterBonus.empty(), "giftCenterBonus: he would pay for nothing");
    check.Expect(isCenterFree || row.giftCenterBuyCount > 0,
                 "giftCenterBuyCount: its countdown would never end");
    check.Expect(!row.giftRightRVCount || !row.giftRightBonus.empty(),
                 "giftRightBonus: he would watch a video for nothing");
    check.Expect(check.ThereIs("room", row.roomID), "roomID: there is no room {}", row.roomID);
}

void ExpectPlaces(TableCheck& check, const char* column, int room, const std::vector<int>& places) {
    for (const int place : places)
        check.Expect(check.ThereIs("place to win", fmt::format("{}/{}", room, place)),
                     "{}: {} is no place of this room that can be won", column, place);
}

// Each place has its bonus, and there are enough others to fill the reels.
void CheckThanksgiving(TableCheck& check, const ThanksGiving2021Config& row, const ActivityTable& table) {
    check.Expect(!row.rewardNodes.empty() && row.rewardNodes.size() == row.nodesFallback.size(),
                 "nodesFallback: one for each of rewardNodes is expected");
    check.Expect(std::set(row.lastBonuses.begin(), row.lastBonuses.end()).size() >=
                     ThanksGiving2021Config::FewestFields,
                 "lastBonuses: five different ones are expected");
    check.Expect(row.progress1Count >= 1 && row.progress1Count < row.progress2Count,
                 "progress1Count, progress2Count: they have to rise");
    check.Expect(row.levelCountPerGain >= 1 && row.levelGainCoinCount >= 1,
                 "levelCountPerGain: no win would count");
    check.Expect(row.levelGainRefreshTime >= 0 && row.levelGainRefreshTime <= 23,
                 "levelGainRefreshTime: an hour of the day is expected");
    ExpectPlaces(check, "rewardNodes", row.roomID, row.rewardNodes);
    ExpectBonuses(check, "leastBonus, normalProgressBonus, fullProgressBonus1, fullProgressBonus2",
                  {row.leastBonus, row.normalProgressBonus, row.fullProgressBonus1, row.fullProgressBonus2},
                  table);
    ExpectBonuses(check, "nodesFallback", row.nodesFallback, table);
    ExpectBonuses(check, "lastBonuses", row.lastBonuses, table);
    if (check.IsForMakers())
        check.Expect(row.baseHitProb + row.baseHitAccProb > 0 && row.hitProbFurniture > 0,
                     "baseHitProb, baseHitAccProb, hitProbFurniture: furniture would come only at the end");
}

// Places and effects are found once. Something else must always be there, or there would be an empty egg.
void CheckEaster(TableCheck& check, const Easter2022Config& row, const ActivityTable& table) {
    check.Expect(row.eggWinLevel >= 1 && row.eggFailLevel >= 1,
                 "eggWinLevel, eggFailLevel: no egg would ever be smashed");
    ExpectPlaces(check, "rewardNodes", row.roomID, row.rewardNodes);
    bool hasResource = false;
    for (const auto& [id, count] : row.Bonuses()) {
        const ActivityBonusJson* bonus = FindRow(table.bonus, id);
        check.Expect(bonus, "rewardBonus: there is no bonus {}", id);
        hasResource |= bonus && !bonus->IsEffect() && count > 0;
    }
    check.Expect(hasResource, "rewardBonus: a resource is expected");
}

// Each place needs levels of its own, and each has to be in the list.
void CheckChristmas(TableCheck& check, const Christmas2021Config& row) {
    std::vector<int> won;
    const auto add = [&](const char* column, const std::string& text, int levels) {
        const std::vector<int> places = ReadNumbersOf(column, text);
        check.Expect(
            places.empty() || check.ThereIs("row of levels", fmt::format("{}/{}", levels, places.size())),
            "{}: there are fewer rows of so many levels", column);
        ExpectPlaces(check, column, row.roomID, places);
        won.insert(won.end(), places.begin(), places.end());
    };
    add("NodesWithOneLevel", row.NodesWithOneLevel, 1);
    add("NodesWithTwoLevels", row.NodesWithTwoLevels, 2);
    add("NodesWithThreeLevels", row.NodesWithThreeLevels, 3);
    check.Expect(std::ranges::is_permutation(ReadNumbersOf("NodeOrder", row.NodeOrder), won),
                 "NodeOrder: the places that have levels are expected");
    if (!check.IsForMakers()) return;

    check.Expect(std::ranges::count(won, Christmas2021Config::FirstPlace), "NodesWithOneLevel: {} is missing",
                 Christmas2021Config::FirstPlace);
    for (const int place : row.shrinkNodes)
        check.Expect(std::ranges::count(won, place), "shrinkNodes: {} has no levels", place);
    for (const int layer : row.homeLayers)
        check.Expect(!layer || check.ThereIs("sub-room", fmt::format("{}/{}", row.roomID, layer)),
                     "homeLayers: there is no sub-room {}", layer);
}

}  // namespace

std::vector<std::pair<int, int>> Easter2022Config::Bonuses() const {
    return ReadColumn("rewardBonus", rewardBonus, [](const std::string& text) {
        std::vector<std::pair<int, int>> bonuses;
        for (const std::string& item : ReadParts(text, ',')) {
            const std::vector<int> values = ReadNumbers(item, '#');
            if (values.size() != 2) throw std::invalid_argument("\"" + item + "\": two values are expected");
            bonuses.emplace_back(values[0], values[1]);
        }
        return bonuses;
    });
}

ResData ActivityBonusJson::ToResData() const {
    return IsEffect() ? ResData{.id = rewardid, .kind = ResData::Kind::Effect} : RewardOf(rewardid, num);
}

void ActivityTable::Check(TableCheck& check) {
    check.Rows(bonus, [&](const ActivityBonusJson& row) {
        check.Expect(row.num >= 1, "num: it gives nothing");
        if (row.IsEffect())
            check.Expect(check.ThereIs("effect", row.rewardid), "rewardid: there is no effect {}",
                         row.rewardid);
        else
            ExpectPresent(check, "rewardid", row.rewardid);
        // The slot machine has an atlas of its own.
        check.Expect(row.icon_res.empty() || check.ThereIs("sprite", "UICommonAtlas/" + row.icon_res) ||
                         check.ThereIs("sprite", "ThanksGivingAtlas/" + row.icon_res),
                     "icon_res: there is no sprite \"{}\"", row.icon_res);
    });
    check.OneOfEach(bonus, &ActivityBonusJson::id);
    check.Within(summerbeach, {{"extraClaimDiamondNum", 1, 1000, "he would watch a video for nothing"},
                               Limits::Pause("popupInterval")});
    check.Rows(summerbeach, [&](const SummerBeachConfig& row) { CheckBeach(check, row); });
    const auto checkGifts = [&](auto& section) {
        check.Rows(section, [&](const RoomEventConfig& row) { CheckGifts(check, row, *this); });
    };
    checkGifts(activity_thanksgiving2021);
    checkGifts(activity_christmas2021);
    checkGifts(activity_valentine2022);
    checkGifts(activity_easter2022);

    check.Within(activity_thanksgiving2021,
                 {Limits::Amount("dailyBonusThanksGivingCoin"),
                  Limits::Amount("dailyBonusThanksGivingCoinMasterCard"), Limits::Amount("initPumpkinCoin")});
    check.Rows(activity_thanksgiving2021,
               [&](const ThanksGiving2021Config& row) { CheckThanksgiving(check, row, *this); });
    check.Within(activity_easter2022, {{"eggLimitPerDay", 1, 1000, "playing would bring no eggs"},
                                       Limits::Amount("dailyBonusEgg"),
                                       Limits::Amount("dailyBonusEggMasterCard")});
    check.Rows(activity_easter2022, [&](const Easter2022Config& row) { CheckEaster(check, row, *this); });
    check.Within(activity_christmas2021,
                 {Limits::Amount("initBellCount"), Limits::Amount("dailyBonusXrimasCoin"),
                  Limits::Amount("dailyBonusXrimasCoinMasterCard")});
    check.Rows(activity_christmas2021, [&](const Christmas2021Config& row) { CheckChristmas(check, row); });
    check.Within(activity_valentine2022, {{"levelFlower", 1, 1000, "playing would bring no flowers"},
                                          Limits::Amount("initFlowerCount"),
                                          Limits::Amount("dailyBonusFlower"),
                                          Limits::Amount("dailyBonusFlowerMasterCard"),
                                          Limits::Pause("popUpEnterInterval")});
}
