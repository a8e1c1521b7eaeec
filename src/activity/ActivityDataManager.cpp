/*
 * Reads the rules of the events into one table that the lookups answer from; a failed read leaves
 * the table as it was.
 */
#include "activity/ActivityDataManager.h"

#include <utility>

#include "config/tables/formats/TableReader.h"
#include "util/PathManager.h"
#include "util/formats/FindRow.h"

void ActivityDataManager::InitConfigs() {
    if (auto read = Tables::Read<ActivityTable>(PathManager::ActivityDataConfigPath))
        table_ = std::move(*read);
}

const ActivityBonusJson* ActivityDataManager::GetActivityBonus(int id) const {
    return FindRow(table_.bonus, id, "Can't find Activity Bonus {0}");
}
