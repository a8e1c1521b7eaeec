/*
 * Loads the main table and answers questions about its rows. InitConfigs replaces the old table
 * only once the new one has been read, then hands its global row to the module that holds the
 * values in use.
 */
#include "config/tables/MainDataConfigManager.h"

#include "config/segmentation/ConfigHubManager.h"
#include "config/tables/formats/TableReader.h"
#include "util/DebugUtil.h"
#include "util/PathManager.h"

bool MainDataConfigManager::InitConfigs() {
    global_.Init();
    auto table = Tables::Read<GlobalTable>(PathManager::GlobalDataConfigPath);
    if (!table) return false;
    table_ = std::move(*table);
    // This comes before the hub starts, because the module puts the row to use only in its
    // InitConfig.
    global_.SetTable(table_.global.front());
    ConfigHubManager::Instance().Init();
    DebugUtil::Log("MainDataConfigManager load finished");
    return true;
}

// Before the table is read there are no sections.
template <class Row>
static const Row* FindIn(const std::optional<std::vector<Row>>& section, int id, const char* error) {
    // Being const and of the section's type, it lets the choice below yield a reference, so no
    // section is copied.
    static const std::vector<Row> none;
    return FindRow(section ? *section : none, id, error);
}

CommonUtils::ResImage MainDataConfigManager::GetResourceImage(int id) const {
    const ResourceDataJson* row = FindIn(table_.resource, id, "Can't find resource {0}");
    return row ? GetImageData(row->image) : CommonUtils::ResImage();
}

CommonUtils::ResImage MainDataConfigManager::GetImageData(const std::string& raw) {
    const std::size_t middle = raw.find('#');
    if (middle != raw.npos) return {raw.substr(0, middle), raw.substr(middle + 1)};
    DebugUtil::LogError("image \"{0}\": \"atlas#sprite\" is expected", raw);
    return {};
}

const BoostDataJson* MainDataConfigManager::GetBoost(int id) const {
    return FindIn(table_.boosts, id, "Can't find boost {0} in table");
}
