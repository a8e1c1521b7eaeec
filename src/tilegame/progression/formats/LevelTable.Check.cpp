#include <algorithm>
#include <set>

#include "config/tables/formats/TableReader.h"
#include "storage/resources/formats/Present.h"
#include "tilegame/progression/formats/LevelTable.h"
#include "util/PathManager.h"
#include "util/formats/ColumnText.h"

namespace {

REGISTER_TABLE(PathManager::LevelConfigPath, LevelTable);

// ---- For those who make tables: what spoils a level although its row can be read ----

void CheckGlobal(TableCheck& check, const LevelGlobalJson& row) {
    for (const FastCrashComboRes& combo : row.Combos()) {
        for (const std::string& effect : {combo.res_path, combo.merge_effect})
            check.Expect(check.ThereIs("template", effect), "FastCrashCombo: there is no template {}",
                         effect);
        check.Expect(check.ThereIs("sound", "Audios/Sound/" + combo.sound_fp),
                     "FastCrashCombo: there is no sound {}", combo.sound_fp);
    }
}

void ExpectLevels(TableCheck& check, const std::vector<int>& levels, const LevelTable& table) {
    check.Expect(!levels.empty(), "groupLevel: it has no levels");
    for (const int level : levels)
        check.Expect(FindRow(table.level_config, level), "groupLevel: there is no level {}", level);
}

bool HasItem(const LevelTable& table, LevelItemType type, int key) {
    return std::ranges::any_of(table.levelitems, [&](const LevelItemsJson& item) {
        return LevelItemType(item.type) == type && item.param == key;
    });
}

// With more of its seven seats taken there is no room to play.
void CheckSeats(TableCheck& check, const HomeTileLevelConfig& row, const LevelTable& table) {
    constexpr std::size_t most = 4;
    const std::vector<int> blockers = row.BannerBlocks();
    for (const int blocker : blockers)
        check.Expect(HasItem(table, LevelItemType::BannerBlock, blocker),
                     "blockBanner: there is no blocker {}", blocker);
    check.Expect(blockers.size() <= most, "blockBanner: {} seats are taken, more than {}", blockers.size(),
                 most);
    if (row.bannerTreasure <= 0) return;
    check.Expect(HasItem(table, LevelItemType::BannerTreasure, row.bannerTreasure),
                 "bannerTreasure: there is no treasure {}", row.bannerTreasure);
    check.Expect(blockers.empty(), "blockBanner: no triple reaches blockers behind a treasure");
}

void CheckLevel(TableCheck& check, const HomeTileLevelConfig& row, const LevelTable& table) {
    constexpr int againstTheClock = 1, shortest = 20;
    const int lowest = table.global.empty() ? 1 : table.global[0].LevelDiff_Lowest;
    check.Expect(check.ThereIs("layout", row.layout), "layout: there is no layout {}", row.layout);
    check.Expect(row.difficulty >= lowest, "difficulty: {} is below the lowest, {}", row.difficulty, lowest);
    int easiest = row.difficulty;
    for (const int players : {0, 200, 700})
        if (const auto lowering = row.GetLowerParam(players))
            easiest = std::min(easiest, lowering->Lower(row.difficulty, lowering->max_lower_times));
    check.Expect(easiest == row.difficulty || easiest >= lowest,
                 "difficultyLow: it ends at difficulty {}, below the lowest, {}", easiest, lowest);
    check.Expect(row.type != againstTheClock || row.matchTime >= shortest,
                 "matchTime: it would be lost at once");
    check.Expect(row.firstStageLevelGroup <= 0 || FindRow(table.level_group, row.firstStageLevelGroup),
                 "firstStageLevelGroup: there is no group {}", row.firstStageLevelGroup);
    CheckSeats(check, row, table);
}

void CheckCount(TableCheck& check, const LevelCountDataJson& row, const LevelTable& table) {
    const auto place = &row - table.level_count.data();
    check.Expect(row.levelCount == place + 1, "levelCount: {} stands in the place of {}", row.levelCount,
                 place + 1);
    std::set<int> groups;
    for (int difficulty = 0; difficulty <= LevelCountDataJson::Hardest; ++difficulty) {
        groups.insert(row.LevelGroup(difficulty));
        for (const int group : row.JumpGroups(difficulty)) groups.insert(group);
    }
    for (const int group : groups)
        check.Expect(FindRow(table.level_group, group), "level_group, gotoGroup: there is no group {}",
                     group);
}

void CheckBalloon(TableCheck& check, const BalloonDataJson& row, const LevelTable& table) {
    constexpr int byChance = 0, everywhere = -1, diamonds = 1, money = 3;
    for (const int group : row.levelGroups)
        check.Expect(group == everywhere || FindRow(table.level_group, group),
                     "levelGroups: there is no group {}", group);
    check.Expect(row.startTime < row.endTime, "startTime, endTime: it would never come");
    check.Expect(row.buyType != money || check.ThereIs("product for many times", row.buyParam),
                 "buyParam: there is no product {} that can be bought again", row.buyParam);
    check.Expect(row.buyType == diamonds ? row.buyParam >= 0 : row.buyParam > 0,
                 "buyParam: it would bring something, or couldn't be had");
    check.Expect(row.type != byChance || !row.rewards.empty(), "rewards: he would pay for an empty parcel");
    for (const std::vector<int>& group : row.Rewards())
        for (const int bonus : group)
            check.Expect(FindRow(table.balloonbonus, bonus),
                         "rewards: there is no bonus {}: he would pay for an empty parcel", bonus);
}

}  // namespace

// A row whose texts can't be read is left out like one with a wrong number.
void LevelTable::Check(TableCheck& check) {
    check.Within(global, {{"LevelDiff_Lowest", 1, 20, "levels would be dealt with no kinds at all"},
                          {"Revive_Back_Number", 2, 7, "one tile would be taken for a step back"},
                          {"FastCrashAddTimeAtTimeUp", 1, 600, "he would pay for no time"},
                          Limits::Amount("FastCrashAddTimeAtRevive"),
                          Limits::Amount("FastCrashTimeUpDiamond")});
    check.Rows(global, [&](const LevelGlobalJson& row) {
        row.Combos(), row.TimeTips();
        if (check.IsForMakers()) CheckGlobal(check, row);
    });
    check.NeedsFirstRow(global, "global");

    check.Rows(level_config, [&](const HomeTileLevelConfig& row) {
        row.BannerBlocks();
        for (const int players : {0, 200, 700}) row.GetLowerParam(players);
        if (check.IsForMakers()) CheckLevel(check, row, *this);
    });
    check.OneOfEach(level_config, &HomeTileLevelConfig::id);
    check.NeedsRows(level_config, "level_config");

    check.Rows(level_group, [&](const LevelGroupJson& row) {
        const LevelGroupData group(row);
        if (!check.IsForMakers()) return;
        ExpectLevels(check, group.levels, *this);
        for (const auto& [type, wins] : group.type2num)
            check.Expect(std::ranges::count(LevelGroupTypeValues, type), "groupType: there is no type {}",
                         int(type));
    });
    check.OneOfEach(level_group, &LevelGroupJson::id);
    check.NeedsRows(level_group, "level_group");

    check.Rows(level_count, [&](const LevelCountDataJson& row) {
        row.JumpGroups(0), row.JumpGroups(1);
        if (check.IsForMakers()) CheckCount(check, row, *this);
    });
    check.OneOfEach(level_count, &LevelCountDataJson::levelCount);
    check.NeedsRows(level_count, "level_count");

    check.Rows(simple_levels, [&](const SimpleLevelsJson& row) {
        const std::vector<int> levels = row.Levels();
        if (check.IsForMakers()) ExpectLevels(check, levels, *this);
    });
    check.OneOfEach(simple_levels, &SimpleLevelsJson::id);

    check.Within(balloon, {{"type", 0, 1, "it would bring nothing"},
                           {"chance", 1, 100, "it would never come"},
                           {"time", 1, 3600, "it would leave at once"},
                           {"maxCount", 1, 100, "it would never come"},
                           {"buyType", 1, 3, "it would have no button"}});
    check.Rows(balloon, [&](const BalloonDataJson& row) {
        row.Rewards();
        if (check.IsForMakers()) CheckBalloon(check, row, *this);
    });
    check.Within(balloonbonus, {Limits::Present("num")});
    check.Rows(balloonbonus,
               [&](const BalloonBonusDataJson& row) { ExpectPresent(check, "rewardid", row.rewardid); });
    check.OneOfEach(balloonbonus, &BalloonBonusDataJson::id);

    check.Rows(levelrush, [&](const LevelRushDataJson& row) {
        check.Expect(row.levelActive >= 1, "levelActive: a number of wins is expected");
        check.Expect(std::min({row.count1, row.count2, row.count3, row.count4}) >= 1,
                     "count1 to count4: each phase needs a win");
        for (const auto& [column, bonus] : {std::pair("bonus1", &row.bonus1),
                                            {"bonus2", &row.bonus2},
                                            {"bonus3", &row.bonus3},
                                            {"bonus4", &row.bonus4}}) {
            const std::size_t presents = ReadParts(*bonus, '#').size();
            check.Expect(presents >= 1, "{}: each phase needs a reward", column);
            check.ExpectOfMakers(presents <= 1, "{}: only the first present would come", column);
            ExpectPresents(check, column, *bonus);
        }
    });
    check.OneOfEach(levelrush, &LevelRushDataJson::levelActive);

    check.Rows(levelitems, [&](const LevelItemsJson& row) {
        switch (LevelItemType(row.type)) {
            case LevelItemType::BannerBlock:
                for (const std::string& face : LevelBannerBlockData(row).m_ResList)
                    check.Expect(check.ThereIs("sprite", "UITileAtlas/" + face), "res: there is no face {}",
                                 face);
                break;
            case LevelItemType::BannerTreasure:
                // The box has counters for resources, and half of one is a chance.
                for (const TreasureGiveOnce& treasure : LevelBannerTreasureData(row).m_RewardList) {
                    check.Expect(check.ThereIs("present", treasure.id), "res: there is no present {}",
                                 treasure.id);
                    check.ExpectOfMakers(treasure.count > 0, "res: {} of {} is nothing", treasure.count,
                                         treasure.id);
                }
                break;
            default:
                check.Expect(false, "type: there is no type {}", row.type);
        }
    });
}
