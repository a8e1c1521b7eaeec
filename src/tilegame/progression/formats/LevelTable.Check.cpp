/*
 * Registers the level table under its config path and checks its rows. LevelTable::Check goes
 * through the tables one after another: it holds numbers to limits, parses text columns so that a
 * bad one throws, and looks up the things that rows refer to. The helpers before it go deeper,
 * into references between the tables and levels that can't be played; Check calls them only when
 * IsForMakers() is true.
 */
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

void ExpectLevels(TableCheck& check, const std::vector<int>& levels, const LevelTable& table) {
    check.Expect(!levels.empty(), "groupLevel: it has no levels");
    check.ExpectRows("groupLevel", table.level_config, levels);
}

// Type and key must both match, since a blocker and a treasure may have the same number.
bool HasItem(const LevelTable& table, LevelItemType type, int key) {
    return std::ranges::any_of(table.levelitems, [&](const LevelItemsJson& item) {
        return LevelItemType(item.type) == type && item.param == key;
    });
}

// With more of its seven seats taken there is no room to play.
void CheckSeats(TableCheck& check, const HomeTileLevelConfig& row, const LevelTable& table) {
    // Four taken seats of seven leave three, just enough for one triple.
    constexpr std::size_t most = 4;
    const std::vector<int> blockers = row.BannerBlocks();
    for (const int blocker : blockers)
        check.Expect(HasItem(table, LevelItemType::BannerBlock, blocker),
                     "blockBanner: there is no blocker {}", blocker);
    check.Expect(blockers.size() <= most, "blockBanner: more than {} seats are taken", most);
    // 0 or less means that the level has no treasure, so the rest doesn't concern it.
    if (row.bannerTreasure <= 0) return;
    check.Expect(HasItem(table, LevelItemType::BannerTreasure, row.bannerTreasure),
                 "bannerTreasure: there is no treasure {}", row.bannerTreasure);
    check.Expect(blockers.empty(), "blockBanner: no triple reaches blockers behind a treasure");
}

void CheckLevel(TableCheck& check, const HomeTileLevelConfig& row, const LevelTable& table) {
    constexpr int againstTheClock = 1, shortest = 20;
    // NeedsRows reports an empty global table; here 1 stands in, so that global[0] isn't read when
    // there is no such row.
    const int lowest = table.global.empty() ? 1 : table.global[0].LevelDiff_Lowest;
    check.Expect(row.difficulty >= lowest, "difficulty: {} is below the lowest, {}", row.difficulty, lowest);
    int easiest = row.difficulty;
    // These three groups reach all three columns: 700 and 200 prefer their own, 0 reads
    // difficultyLow. Each is lowered as often as it allows, and the lowest result counts.
    for (const int players : {0, 200, 700})
        if (const auto lowering = row.GetLowerParam(players))
            easiest = std::min(easiest, lowering->Lower(row.difficulty, lowering->max_lower_times));
    // A level that isn't lowered passes here even when its difficulty is too low, as the first
    // check has told of it already. With a lowest of 5, difficulty 8 lowered to 4 fails only here,
    // and difficulty 4 without lowering fails only there.
    check.Expect(easiest == row.difficulty || easiest >= lowest,
                 "difficultyLow: it ends at difficulty {}, below the lowest, {}", easiest, lowest);
    // Only levels against the clock need the time: 19 seconds fail, 20 pass.
    check.Expect(row.type != againstTheClock || row.matchTime >= shortest, "matchTime: it is lost at once");
    if (row.firstStageLevelGroup > 0)
        check.ExpectRow("firstStageLevelGroup", table.level_group, row.firstStageLevelGroup);
    CheckSeats(check, row, table);
}

void CheckCount(TableCheck& check, const LevelCountDataJson& row, const LevelTable& table) {
    // The row must be the element of table.level_count itself and not a copy: its address tells
    // whether it is the first, and where the row before it lies.
    const bool isFirst = &row == table.level_count.data();
    const int before = isFirst ? 0 : (&row - 1)->levelCount;
    // Counts of 1, 5, 9 pass; 1, 5, 5 fails at the third row, and a first row of 2 fails as well.
    check.Expect(isFirst ? row.levelCount == 1 : row.levelCount > before,
                 "levelCount: {} stands behind {}, but the rows begin with 1 and go up", row.levelCount,
                 before);
    // A set, so that a group named by several difficulties is looked up only once.
    std::set<int> groups;
    for (int difficulty = 0; difficulty <= LevelCountDataJson::Hardest; ++difficulty) {
        groups.insert(row.LevelGroup(difficulty));
        for (const int group : row.JumpGroups(difficulty)) groups.insert(group);
    }
    for (const int group : groups) check.ExpectRow("level_group, gotoGroup", table.level_group, group);
}

void CheckBalloon(TableCheck& check, const BalloonDataJson& row, const LevelTable& table) {
    constexpr int byChance = 0, everywhere = -1, diamonds = 1, money = 3;
    for (const int group : row.levelGroups)
        if (group != everywhere) check.ExpectRow("levelGroups", table.level_group, group);
    check.Expect(row.startTime < row.endTime, "startTime, endTime: it would never come");
    if (row.buyType == money) check.ExpectThere("buyParam", "repeatable product", row.buyParam);
    // A price of 0 diamonds is allowed, while videos and products need a number of 1 or more.
    check.Expect(row.buyType == diamonds ? row.buyParam >= 0 : row.buyParam > 0,
                 "buyParam: it would bring something, or couldn't be had");
    // Only type 0 draws from the rewards; the other type may leave them empty.
    check.Expect(row.type != byChance || !row.rewards.empty(), "rewards: he would pay for an empty parcel");
    for (const std::vector<int>& group : row.Rewards())
        check.ExpectRows("rewards", table.balloonbonus, group);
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
        // The result is dropped: the call is there to throw when the text can't be read. Combos()
        // does the same for its column while its entries are used.
        row.TimeTips();
        for (const FastCrashComboRes& combo : row.Combos()) {
            check.ExpectThere("FastCrashCombo", "template", combo.res_path);
            check.ExpectThere("FastCrashCombo", "template", combo.merge_effect);
            // sound_fp is a bare name, unlike the two effects, which Combos() has already given
            // their folder.
            check.ExpectThere("FastCrashCombo", "sound", "Audios/Sound/" + combo.sound_fp);
        }
    });
    check.NeedsRows(global, "global");

    check.Rows(level_config, [&](const HomeTileLevelConfig& row) {
        // BannerBlocks and GetLowerParam are called for their exceptions alone, whoever runs the
        // check. CheckLevel calls them again for their values, so it comes after them.
        row.BannerBlocks();
        for (const int players : {0, 200, 700}) row.GetLowerParam(players);
        if (check.IsForMakers()) CheckLevel(check, row, *this);
    });
    check.OneOfEach(level_config);
    check.NeedsRows(level_config, "level_config");

    check.Rows(level_group, [&](const LevelGroupJson& row) {
        // Built before the return, so that a row which LevelGroupData refuses is caught without
        // the makers' checks too.
        const LevelGroupData group(row);
        if (!check.IsForMakers()) return;
        ExpectLevels(check, group.levels, *this);
        for (const auto& [type, wins] : group.type2num)
            check.Expect(std::ranges::count(LevelGroupTypeValues, type), "groupType: there is no type {}",
                         int(type));
    });
    check.OneOfEach(level_group);
    check.NeedsRows(level_group, "level_group");

    check.Rows(level_count, [&](const LevelCountDataJson& row) {
        // Both results are dropped; the calls stand outside the makers' checks so that a throw
        // counts there as well.
        row.JumpGroups(0), row.JumpGroups(1);
        if (check.IsForMakers()) CheckCount(check, row, *this);
    });
    // Names levelCount as the column in which no value may come twice.
    check.OneOfEach(level_count, &LevelCountDataJson::levelCount);
    check.NeedsRows(level_count, "level_count");

    check.Rows(simple_levels, [&](const SimpleLevelsJson& row) {
        const std::vector<int> levels = row.Levels();
        if (check.IsForMakers()) ExpectLevels(check, levels, *this);
    });

    check.Within(balloon, {{"type", 0, 1, "it would bring nothing"},
                           {"chance", 1, 100, "it would never come"},
                           {"time", 1, 3600, "it would leave at once"},
                           {"maxCount", 1, 100, "it would never come"},
                           {"buyType", 1, 3, "it would have no button"}});
    check.Rows(balloon, [&](const BalloonDataJson& row) {
        // Throws for a malformed text; CheckBalloon reads the groups again to look up their
        // bonuses.
        row.Rewards();
        if (check.IsForMakers()) CheckBalloon(check, row, *this);
    });
    check.Within(balloonbonus, {Limits::Present("num")});
    check.OneOfEach(simple_levels, balloonbonus);

    constexpr const char* isOver = "a layer would be there at once";
    // A phase of 0 wins would end where the one before it ends, and PhaseOf would pass over it:
    // with counts of 3, 0 and 7, the third win leads straight from phase 0 to phase 2.
    check.NeedsWithin(levelrush, {{"levelActive", 1, 1e6, "it would never come"},
                                  {"count1", 1, 1e6, isOver},
                                  {"count2", 1, 1e6, isOver},
                                  {"count3", 1, 1e6, isOver},
                                  {"count4", 1, 1e6, isOver}});
    check.Rows(levelrush, [&](const LevelRushDataJson& row) {
        const auto expectOne = [&](const char* column, const std::string& bonus) {
            // Presents are parted by '#': "201,100" is one, while "201,100#2,1" is two and fails
            // the check for makers below.
            const std::size_t presents = ReadParts(bonus, '#').size();
            check.Expect(presents >= 1, "{}: each phase needs a reward", column);
            check.ExpectOfMakers(presents <= 1, "{}: only the first present would come", column);
            ExpectPresents(check, column, bonus);
        };
        expectOne("bonus1", row.bonus1);
        expectOne("bonus2", row.bonus2);
        expectOne("bonus3", row.bonus3);
        expectOne("bonus4", row.bonus4);
    });
    check.OneOfEach(levelrush, &LevelRushDataJson::levelActive);

    check.Rows(levelitems, [&](const LevelItemsJson& row) {
        // The cast accepts any int, even one that no enumerator has; such a type ends in the
        // default case.
        switch (LevelItemType(row.type)) {
            case LevelItemType::BannerBlock:
                // Naming the member directly keeps the temporary LevelBannerBlockData alive for
                // the whole loop; behind a function that returns a reference it could be gone
                // before the first face. Its constructor throws when hits and faces don't fit
                // together.
                for (const std::string& face : LevelBannerBlockData(row).m_ResList)
                    check.ExpectThere("res", "sprite", "UITileAtlas/" + face);
                break;
            case LevelItemType::BannerTreasure:
                // The box has counters for resources, and half of one is a chance.
                for (const TreasureGiveOnce& treasure : LevelBannerTreasureData(row).m_RewardList) {
                    check.ExpectThere("res", "resource", treasure.id);
                    // Needed because ReadAmount lets zero and negative amounts through.
                    check.ExpectOfMakers(treasure.count > 0, "res: {} of {} is nothing", treasure.count,
                                         treasure.id);
                }
                break;
            default:
                check.Expect(false, "type: there is no type {}", row.type);
        }
    });
}
