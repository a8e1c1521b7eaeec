#include "activity/ActivityDataManager.h"

#include <algorithm>
#include <utility>

#include "config/tables/formats/TableReader.h"
#include "util/DebugUtil.h"
#include "util/PathManager.h"

void ActivityDataManager::InitConfigs() {
    if (auto read = Tables::Read<ActivityTable>(PathManager::ActivityDataConfigPath))
        table_ = std::move(*read);
}

const ActivityBonusJson* ActivityDataManager::GetActivityBonus(int id) const {
    const auto found = std::ranges::find(table_.bonus, id, &ActivityBonusJson::id);
    if (found != table_.bonus.end()) return &*found;
    DebugUtil::LogError("Can't find Activity Bonus {0}", id);
    return nullptr;
}
