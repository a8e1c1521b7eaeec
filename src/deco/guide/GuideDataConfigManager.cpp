/*
 * Holds the current and the old step table; AdSubSystem decides which one lessons start from.
 */
#include "deco/guide/GuideDataConfigManager.h"

#include "ads/AdSubSystem.h"
#include "config/tables/formats/TableReader.h"
#include "util/PathManager.h"
#include "util/formats/FindRow.h"

void GuideDataConfigManager::InitConfigs() {
    auto table = Tables::Read<GuideTable>(PathManager::GuideDataConfigPath);
    if (!table) return;
    table_ = std::move(*table);
    // A missing old table becomes an empty one.
    oldTable_ = Tables::Read<GuideTable>(GuideTable::OldPath()).value_or(GuideTable());
}

const std::vector<GuideStepJson>& GuideDataConfigManager::AllGuideSteps() const {
    return AdSubSystem::UseOldHomeData() ? oldTable_.step : table_.step;
}

const GuideStepJson* GuideDataConfigManager::GetGuideStep(int id) const {
    const GuideStepJson* step = FindRow(AllGuideSteps(), id);
    // Only this second search carries the error text, so an id that just the old table lacks is
    // found without a complaint.
    return step ? step : FindRow(table_.step, id, "Can't find guide step {0}");
}
