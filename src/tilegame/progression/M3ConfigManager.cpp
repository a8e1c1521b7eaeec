/*
 * Reads the level tables and answers lookups on them. InitConfigs comes first: it sorts the rows
 * that are often needed into maps by their keys, while the other lookups search the rows of the
 * table itself. Board layouts are read one by one when first asked for, and stay in a cache until
 * the tables are read again.
 */
#include "tilegame/progression/M3ConfigManager.h"

#include <algorithm>
#include <iterator>

#include "config/tables/formats/TableReader.h"
#include "engine/data/Json.h"
#include "engine/data/Resources.h"
#include "tilegame/progression/formats/M3LevelLayout.h"
#include "util/DebugUtil.h"
#include "util/PathManager.h"
#include "util/formats/FindRow.h"

template <class Row>
static std::map<int, Row> ByKey(const std::vector<Row>& rows, int Row::*key) {
    // Of several rows with the same key the first one stays, since emplace doesn't overwrite.
    std::map<int, Row> sorted;
    for (const Row& row : rows) sorted.emplace(row.*key, row);
    return sorted;
}

bool M3ConfigManager::InitConfigs() {
    // Read into a local first: when that fails, the old table and all that was built from it are
    // untouched.
    auto table = Tables::Read<LevelTable>(PathManager::LevelConfigPath);
    if (!table) return false;
    table_ = std::move(*table);
    layouts_.clear();
    // GlobalData looks into table_, so this has to follow the move above.
    combos_ = GlobalData().Combos();
    levels_ = ByKey(table_.level_config, &HomeTileLevelConfig::id);
    counts_ = ByKey(table_.level_count, &LevelCountDataJson::levelCount);

    items_ = {};
    auto& [blockers, treasures] = items_;
    // Blockers and treasures are keyed apart, so the same param may stand in both. Within one kind
    // the last row wins, unlike in ByKey.
    for (const LevelItemsJson& item : table_.levelitems)
        if (LevelItemType(item.type) == LevelItemType::BannerBlock)
            blockers.insert_or_assign(item.param, LevelBannerBlockData(item));
        else
            treasures.insert_or_assign(item.param, LevelBannerTreasureData(item));
    return true;
}

const LevelGlobalJson& M3ConfigManager::GlobalData() const {
    // Stands in for a missing row with its default values, so callers get a valid reference even
    // before the first read.
    static const LevelGlobalJson unread;
    return table_.global.empty() ? unread : table_.global.front();
}

const HomeTileLevelConfig* M3ConfigManager::GetLevelConfig(int levelId) const {
    const auto found = levels_.find(levelId);
    if (found != levels_.end()) return &found->second;
    DebugUtil::LogError("Can't find m3 level {0}", levelId);
    return nullptr;
}

// The table has lost this row to a fault, perhaps, and must not lose the players who stand there.
const LevelCountDataJson* M3ConfigManager::GetLevelCountData(int levelCount) const {
    // The row before the first larger key is the match or the nearest lower one: with rows 1, 2
    // and 5, a count of 4 gets row 2 and a count of 9 gets row 5. Only a count below the first
    // key, or an empty table, finds none.
    const auto next = counts_.upper_bound(levelCount);
    if (next != counts_.begin()) return &std::prev(next)->second;
    DebugUtil::LogError("Can't find data for level count {0}", levelCount);
    return nullptr;
}

const SimpleLevelsJson* M3ConfigManager::GetSimpleLevels(int id) const {
    return FindRow(table_.simple_levels, id, "Can't find Simple level by id {0}");
}

std::vector<const SimpleLevelsJson*> M3ConfigManager::GetSimpleLevelsByCount(int levels) const {
    std::vector<const SimpleLevelsJson*> found;
    for (const SimpleLevelsJson& row : table_.simple_levels)
        if (int(row.Levels().size()) == levels) found.push_back(&row);
    return found;
}

void M3ConfigManager::LogMissingItem(int key) {
    DebugUtil::LogError("Can't find an item for the seats with param {0}", key);
}

const FastCrashComboRes* M3ConfigManager::GetComboRes(int combo) const {
    if (combos_.empty()) return nullptr;
    if (combo < 2) return &combos_.front();
    // The first row whose limit reaches the combo is taken, so the rows must stand in rising
    // order. With limits 3, 6 and 10, a combo of 4 gets the second row, and one of 12 gets the
    // last.
    const auto found = std::ranges::find_if(
        combos_, [combo](const FastCrashComboRes& row) { return row.show_limit_count >= combo; });
    return found == combos_.end() ? &combos_.back() : &*found;
}

const BalloonBonusDataJson* M3ConfigManager::GetBalloonReward(int id) const {
    return FindRow(table_.balloonbonus, id, "Can't find balloon reward {0}");
}

// The order of the rows decides when several match: after 20 wins, active rows for 10 and for 20
// both fit, and the upper one is taken.
int M3ConfigManager::IsMatchALevelRush(int passedLevels) const {
    for (const LevelRushDataJson& row : table_.levelrush)
        if (passedLevels % row.levelActive == 0 && row.isActive == 1) return row.levelActive;
    return 0;
}

const LevelRushDataJson* M3ConfigManager::GetLevelRushData(int levelActive) const {
    return FindRow(table_.levelrush, &LevelRushDataJson::levelActive, levelActive,
                   "Can't find LevelRush Data for {0}");
}

std::shared_ptr<const M3LevelLayout> M3ConfigManager::GetLevelLayout(int number) {
    // Only usable layouts get into the cache, so a faulty one is read and logged again at each
    // request.
    if (const auto known = layouts_.find(number); known != layouts_.end()) return known->second;
    const auto text =
        Resources::Read(PathManager::Match3LayoutTable(std::to_string(number)), ResourceKind::Table);
    std::string fault = "there is no such layout";
    if (text && !text->empty()) {
        try {
            auto layout = std::make_shared<const M3LevelLayout>(Json::Read<M3LevelLayout>(*text));
            fault = layout->Fault();
            if (fault.empty()) return layouts_[number] = layout;
        } catch (const JsonError& error) {
            fault = error.what();
        }
    }
    DebugUtil::LogError("Can't use layout {0}: {1}", number, fault);
    return nullptr;
}
