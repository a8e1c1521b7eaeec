/*
 * Checks a level table for rows that don't fit together and collects a message for each finding,
 * without stopping at the first. The ids of all levels and groups are gathered before any check
 * runs, so a row may refer to one that stands further down. Faults then goes from table to table:
 * Of notes which row is being looked at, and Say puts that in front of what the check has found.
 */
#include "tilegame/progression/formats/LevelFaults.h"

#include <fmt/format.h>

#include "tilegame/progression/formats/LevelTable.h"
#include "util/formats/ColumnText.h"

// With more of its seven seats taken there is no room to play.
static constexpr std::size_t MostSeatObjects = 4;

// A revive that sends one tile back would be taken for a step back.
static constexpr int FewestRevived = 2;

namespace {

// Serves for one run: Faults moves the collected messages out when it returns.
class Examination {
public:
    Examination(const LevelTable& table, const std::set<int>& layouts) : table_(table), layouts_(layouts) {
        for (const HomeTileLevelConfig& level : table.level_config) levels_.insert(level.id);
        for (const LevelGroupJson& group : table.level_group) groups_.insert(group.id);
    }

    std::vector<std::string> Faults() {
        // This comes before any call of Of, while place_ is still empty, so its message has no row
        // in front.
        if (!table_.global.empty()) Examine(table_.global[0]);
        for (const HomeTileLevelConfig& level : table_.level_config)
            Of("level", level.id, [&] { Examine(level); });
        for (const LevelGroupJson& group : table_.level_group) Of("group", group.id, [&] { Examine(group); });
        for (const SimpleLevelsJson& group : table_.simple_levels)
            Of("simple levels", group.id, [&] { NeedsLevels(group.Levels()); });
        // Rows are named by their position, counted from 1, not by their own levelCount. The fifth
        // row should hold 5, and one that holds 7 is still found under its place.
        for (std::size_t i = 0; i < table_.level_count.size(); ++i)
            Of("level count", int(i) + 1, [&] { Examine(table_.level_count[i], int(i) + 1); });
        return std::move(faults_);
    }

private:
    template <class... A>
    void Say(fmt::format_string<A...> fault, A&&... values) {
        faults_.push_back(place_ + fmt::format(fault, std::forward<A>(values)...));
    }
    template <class Action>
    void Of(const char* kind, int id, Action action) {
        // Has to be set before the action runs, since Say reads it for each message.
        place_ = fmt::format("{} {}: ", kind, id);
        FaultOf(action);  // A row that can't be read is named by the table's own check.
    }

    void Examine(const LevelGlobalJson& global) {
        if (global.Revive_Back_Number < FewestRevived)
            Say("Revive_Back_Number is {}, below {}", global.Revive_Back_Number, FewestRevived);
    }

    void Examine(const HomeTileLevelConfig& level) {
        if (!layouts_.contains(level.layout)) Say("there is no layout {}", level.layout);
        // Without a global row, 1 counts as the lowest difficulty.
        const int lowest = table_.global.empty() ? 1 : table_.global[0].LevelDiff_Lowest;
        if (level.difficulty < lowest) Say("difficulty {} is below the lowest, {}", level.difficulty, lowest);
        for (const int group : {0, 200, 700})
            if (const auto lowering = level.GetLowerParam(group))
                if (const int last = lowering->Lower(level.difficulty, lowering->max_lower_times);
                    last < lowest) {
                    // Measured after the last step of lowering: difficulty 8 with "2;1;3" ends at
                    // 8 - 1 * 3 = 5, which is a fault when the lowest is 6. One message for a
                    // level is enough, so the other groups are left out after it.
                    Say("it ends at difficulty {}, below the lowest, {}", last, lowest);
                    break;
                }
        // 0 or less means that the level names no group here, so there is nothing to look up.
        if (level.firstStageLevelGroup > 0) NeedsGroup(level.firstStageLevelGroup);
        ExamineSeats(level);
    }

    void ExamineSeats(const HomeTileLevelConfig& level) {
        const std::vector<int> blockers = level.BannerBlocks();
        for (const int blocker : blockers)
            if (!HasItem(LevelItemType::BannerBlock, blocker)) Say("there is no blocker {}", blocker);
        // Each entry counts, also when the same blocker is listed twice.
        if (blockers.size() > MostSeatObjects)
            Say("{} seats are taken, more than {}", blockers.size(), MostSeatObjects);
        // Without a treasure there is nothing more to check: the last test is only about blockers
        // together with one.
        if (level.bannerTreasure <= 0) return;
        if (!HasItem(LevelItemType::BannerTreasure, level.bannerTreasure))
            Say("there is no treasure {}", level.bannerTreasure);
        if (!blockers.empty()) Say("no triple reaches blockers behind a treasure");
    }

    void Examine(const LevelGroupJson& row) {
        // Throws for a column that can't be read, so the checks below see only groups that were
        // read in full.
        const LevelGroupData group(row);
        if (group.levels.empty()) Say("it has no levels");
        NeedsLevels(group.levels);
    }

    void Examine(const LevelCountDataJson& row, int expected) {
        if (row.levelCount != expected) Say("{} stands in its place", row.levelCount);
        // Several difficulties often share a group, as those without their own columns fall back
        // to the basic ones. The set keeps a missing group from being reported more than once for
        // a row.
        std::set<int> groups;
        for (int difficulty = 0; difficulty <= LevelCountDataJson::Hardest; ++difficulty) {
            groups.insert(row.LevelGroup(difficulty));
            for (const int group : row.JumpGroups(difficulty)) groups.insert(group);
        }
        for (const int group : groups) NeedsGroup(group);
    }

    void NeedsLevels(const std::vector<int>& levels) {
        for (const int level : levels)
            if (!levels_.contains(level)) Say("there is no level {}", level);
    }
    void NeedsGroup(int group) {
        if (!groups_.contains(group)) Say("there is no group {}", group);
    }
    // Type and key must both fit, because a blocker and a treasure may have the same param.
    bool HasItem(LevelItemType type, int key) const {
        for (const LevelItemsJson& item : table_.levelitems)
            if (LevelItemType(item.type) == type && item.param == key) return true;
        return false;
    }

    // Both are only referred to and must outlive the examination.
    const LevelTable& table_;
    const std::set<int>& layouts_;
    std::set<int> levels_, groups_;
    std::string place_;
    std::vector<std::string> faults_;
};

}  // namespace

std::vector<std::string> LevelFaults(const LevelTable& table, const std::set<int>& layouts) {
    return Examination(table, layouts).Faults();
}
