#include "activity/formats/ActivityTable.h"

#include <fmt/format.h>

#include "config/tables/formats/TableReader.h"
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
    return FaultOf([&] { CheckRewardsOf("levelPassRewards", row.levelPassRewards); });
}

}  // namespace

ResData ActivityBonusJson::ToResData() const {
    ResData reward;
    reward.id = rewardid;
    reward.num.min = reward.num.max = num;
    return reward;
}

void ActivityTable::Check(TableCheck& check) {
    check.Rows(bonus,
               [](const ActivityBonusJson& row) { return row.num < 1 ? "num: it gives nothing" : ""; });
    check.OneOfEach(bonus, &ActivityBonusJson::id);
    check.Rows(summerbeach, [&](const SummerBeachConfig& row) { return FaultOfBeach(row, check); });
}
