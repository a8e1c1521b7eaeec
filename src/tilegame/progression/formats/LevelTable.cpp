#include "tilegame/progression/formats/LevelTable.h"

#include <algorithm>

#include "config/tables/formats/TableReader.h"
#include "storage/resources/formats/Present.h"
#include "util/PathManager.h"
#include "util/formats/ColumnText.h"

namespace {

REGISTER_TABLE(PathManager::LevelConfigPath, LevelTable);

}  // namespace

static constexpr const char* EffectFolder = "Prefabs/UI/Tile/";

static std::vector<FastCrashComboRes> ReadCombos(const std::string& text) {
    std::vector<FastCrashComboRes> combos;
    for (const std::string& row : ReadParts(text, '#')) {
        const std::vector<std::string> values = ReadParts(row, ',');
        if (values.size() != 6) throw std::invalid_argument("\"" + row + "\": six values are expected");
        combos.push_back({ReadNumber(values[0]), ReadNumber(values[1]), EffectFolder + values[2],
                          ReadNumber(values[3]) == 1, EffectFolder + values[4], values[5]});
    }
    return combos;
}

std::vector<FastCrashComboRes> LevelGlobalJson::Combos() const {
    return ReadColumn("FastCrashCombo", FastCrashCombo, ReadCombos);
}

std::vector<int> LevelGlobalJson::TimeTips() const {
    return ReadNumbersOf("FastCrashTimeTip1", FastCrashTimeTip1);
}

std::vector<int> HomeTileLevelConfig::BannerBlocks() const {
    return ReadNumbersOf("blockBanner", blockBanner);
}

std::optional<DiffLowParam> HomeTileLevelConfig::GetLowerParam(int playerGroup) const {
    const std::string& own = playerGroup == 700 ? diff_700 : playerGroup == 200 ? diff_200 : difficultyLow;
    return ReadColumn("difficultyLow", own.empty() ? difficultyLow : own, DiffLowParam::Read);
}

// A row whose texts can't be read is left out like one with a wrong number.
void LevelTable::Check(TableCheck& check) {
    check.Rows(global, [](const auto& row) { return FaultOf([&] { row.Combos(), row.TimeTips(); }); });
    check.NeedsFirstRow(global, "global");

    check.Rows(level_config, [](const auto& row) {
        return FaultOf([&] {
            row.BannerBlocks();
            for (const int players : {0, 200, 700}) row.GetLowerParam(players);
        });
    });
    check.OneOfEach(level_config, &HomeTileLevelConfig::id);
    check.NeedsRows(level_config, "level_config");

    check.Rows(level_group, [](const auto& row) { return FaultOf([&] { LevelGroupData{row}; }); });
    check.OneOfEach(level_group, &LevelGroupJson::id);
    check.NeedsRows(level_group, "level_group");

    check.Rows(level_count,
               [](const auto& row) { return FaultOf([&] { row.JumpGroups(0), row.JumpGroups(1); }); });
    check.OneOfEach(level_count, &LevelCountDataJson::levelCount);
    check.NeedsRows(level_count, "level_count");

    check.Rows(simple_levels, [](const auto& row) { return FaultOf([&] { row.Levels(); }); });
    check.OneOfEach(simple_levels, &SimpleLevelsJson::id);
    check.Rows(balloon, [](const auto& row) { return FaultOf([&] { row.Rewards(); }); });
    check.Rows(balloonbonus, [&](const auto& row) { return FaultOfPresent(check, row.rewardid); });
    check.OneOfEach(balloonbonus, &BalloonBonusDataJson::id);
    check.Rows(levelrush, [&](const auto& row) -> std::string {
        if (row.levelActive < 1) return "levelActive: a number of wins is expected";
        if (std::min({row.count1, row.count2, row.count3, row.count4}) < 1) return "each phase needs a win";
        if (std::min({row.bonus1.size(), row.bonus2.size(), row.bonus3.size(), row.bonus4.size()}) == 0)
            return "each phase needs a reward";
        return FaultOf([&] {
            CheckPresents(check, "bonus1", row.bonus1);
            CheckPresents(check, "bonus2", row.bonus2);
            CheckPresents(check, "bonus3", row.bonus3);
            CheckPresents(check, "bonus4", row.bonus4);
        });
    });
    check.OneOfEach(levelrush, &LevelRushDataJson::levelActive);
    check.Rows(levelitems, [&](const auto& row) {
        switch (LevelItemType(row.type)) {
            case LevelItemType::BannerBlock:
                return FaultOf([&] { LevelBannerBlockData{row}; });
            case LevelItemType::BannerTreasure:
                return FaultOf([&] {
                    for (const int resource : LevelBannerTreasureData(row).GetAllTreasure2Get())
                        ExpectPresent(check, resource);
                });
        }
        return "type: there is no type " + std::to_string(row.type);
    });
}
