#include "activity/formats/ActivityTable.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>
#include <stdexcept>

#include "config/tables/formats/TableReader.h"
#include "storage/resources/Reward.h"
#include "storage/resources/formats/Present.h"
#include "util/PathManager.h"
#include "util/formats/ColumnText.h"

namespace {

REGISTER_TABLE(PathManager::ActivityDataConfigPath, ActivityTable);

std::string FaultOfBeach(const SummerBeachConfig& row, const TableCheck& check) {
    constexpr int levels = SummerBeachConfig::Groups * SummerBeachConfig::LevelsPerGroup;
    if (!check.ThereIs("level of a group", fmt::format("{}/{}", row.levelGroup, levels)))
        return fmt::format("levelGroup: {} levels are expected", levels);
    if (!check.ThereIs("set of tiles", std::to_string(row.tileReward)))
        return "tileReward: there is no such set of tiles";
    if (!check.ThereIs("sprite", row.inGameBack)) return "inGameBack: there is no such sprite";
    if (row.enterWinNumber < 1) return "enterWinNumber: a lost group would cost nothing";
    return FaultOf([&] { CheckPresents(check, "levelPassRewards", row.levelPassRewards); });
}

std::string FaultOfBonuses(const std::vector<int>& ids, const std::vector<ActivityBonusJson>& bonuses) {
    for (const int id : ids)
        if (std::ranges::find(bonuses, id, &ActivityBonusJson::id) == bonuses.end())
            return fmt::format("there is no bonus {}", id);
    return {};
}

// What the gift shops of all events have in common. Their windows show three tickets at most.
std::string FaultOfGifts(const RoomEventConfig& row, const std::vector<ActivityBonusJson>& bonuses) {
    if (row.giftResetTime < 0 || row.giftResetTime > 23)
        return "giftResetTime: an hour of the day is expected";
    if (std::max(row.giftCenterBuyCount, row.giftRightRVCount) > 3)
        return "giftCenterBuyCount, giftRightRVCount: three is the most";
    std::vector<int> goods = row.giftCenterBonus;
    goods.insert(goods.end(), row.giftRightBonus.begin(), row.giftRightBonus.end());
    if (row.giftLeftBonus) goods.push_back(row.giftLeftBonus);
    return FaultOfBonuses(goods, bonuses);
}

std::string FaultOfPlaces(int room, const std::vector<int>& places, const TableCheck& check) {
    for (const int place : places)
        if (!check.ThereIs("place to win", fmt::format("{}/{}", room, place)))
            return fmt::format("{} is no place of this room that can be won", place);
    return {};
}

// Each place has its bonus, and there are enough others to fill the reels.
std::string FaultOfThanksgiving(const ThanksGiving2021Config& row,
                                const std::vector<ActivityBonusJson>& bonuses, const TableCheck& check) {
    constexpr std::size_t leastFields = 5;
    if (row.rewardNodes.empty() || row.rewardNodes.size() != row.nodesFallback.size())
        return "nodesFallback: one for each of rewardNodes is expected";
    if (std::set(row.lastBonuses.begin(), row.lastBonuses.end()).size() < leastFields)
        return "lastBonuses: five different ones are expected";
    if (row.progress1Count < 1 || row.progress1Count >= row.progress2Count)
        return "progress1Count, progress2Count: they have to rise";
    if (row.levelCountPerGain < 1 || row.levelGainCoinCount < 1)
        return "levelCountPerGain: no win would count";
    if (row.levelGainRefreshTime < 0 || row.levelGainRefreshTime > 23)
        return "levelGainRefreshTime: an hour of the day is expected";
    if (const std::string fault = FaultOfPlaces(row.roomID, row.rewardNodes, check); !fault.empty())
        return fault;
    std::vector<int> prizes = {row.leastBonus, row.normalProgressBonus, row.fullProgressBonus1,
                               row.fullProgressBonus2};
    prizes.insert(prizes.end(), row.nodesFallback.begin(), row.nodesFallback.end());
    prizes.insert(prizes.end(), row.lastBonuses.begin(), row.lastBonuses.end());
    return FaultOfBonuses(prizes, bonuses);
}

// Places and effects are found once. Something else must always be there, or there would be an empty egg.
std::string FaultOfEaster(const Easter2022Config& row, const std::vector<ActivityBonusJson>& bonuses,
                          const TableCheck& check) {
    if (row.eggWinLevel < 1 || row.eggFailLevel < 1)
        return "eggWinLevel, eggFailLevel: no egg would ever be smashed";
    if (const std::string fault = FaultOfPlaces(row.roomID, row.rewardNodes, check); !fault.empty())
        return fault;
    bool hasResource = false;
    for (const auto& [id, count] : row.Bonuses()) {
        const auto bonus = std::ranges::find(bonuses, id, &ActivityBonusJson::id);
        if (bonus == bonuses.end()) return fmt::format("rewardBonus: there is no bonus {}", id);
        hasResource |= !bonus->IsEffect() && count > 0;
    }
    return hasResource ? "" : "rewardBonus: a resource is expected";
}

// Each place needs levels of its own, and each has to be in the list.
void CheckChristmas(const Christmas2021Config& row, const TableCheck& check) {
    std::vector<int> won;
    const auto add = [&](const char* column, const std::string& text, int levels) {
        const std::vector<int> places = ReadNumbersOf(column, text);
        if (!places.empty() && !check.ThereIs("row of levels", fmt::format("{}/{}", levels, places.size())))
            throw std::invalid_argument(fmt::format("{}: there are fewer rows of so many levels", column));
        won.insert(won.end(), places.begin(), places.end());
    };
    add("NodesWithOneLevel", row.NodesWithOneLevel, 1);
    add("NodesWithTwoLevels", row.NodesWithTwoLevels, 2);
    add("NodesWithThreeLevels", row.NodesWithThreeLevels, 3);
    if (const std::string fault = FaultOfPlaces(row.roomID, won, check); !fault.empty())
        throw std::invalid_argument(fault);
    if (!std::ranges::is_permutation(ReadNumbersOf("NodeOrder", row.NodeOrder), won))
        throw std::invalid_argument("NodeOrder: the places that have levels are expected");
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
    check.Rows(bonus, [&](const ActivityBonusJson& row) -> std::string {
        if (row.num < 1) return "num: it gives nothing";
        return row.IsEffect() ? "" : FaultOfPresent(check, row.rewardid);
    });
    check.OneOfEach(bonus, &ActivityBonusJson::id);
    check.Rows(summerbeach, [&](const SummerBeachConfig& row) { return FaultOfBeach(row, check); });
    const auto checkGifts = [&](auto& section) {
        check.Rows(section, [&](const RoomEventConfig& row) { return FaultOfGifts(row, bonus); });
    };
    checkGifts(activity_thanksgiving2021);
    checkGifts(activity_christmas2021);
    checkGifts(activity_valentine2022);
    checkGifts(activity_easter2022);
    check.Rows(activity_thanksgiving2021,
               [&](const ThanksGiving2021Config& row) { return FaultOfThanksgiving(row, bonus, check); });
    check.Readable(activity_easter2022, [](const Easter2022Config& row) { row.Bonuses(); });
    check.Rows(activity_easter2022,
               [&](const Easter2022Config& row) { return FaultOfEaster(row, bonus, check); });
    check.Readable(activity_christmas2021,
                   [&](const Christmas2021Config& row) { CheckChristmas(row, check); });
}
