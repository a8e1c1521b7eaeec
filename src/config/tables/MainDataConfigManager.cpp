#include "config/tables/MainDataConfigManager.h"

#include <algorithm>

#include "config/segmentation/ConfigHubManager.h"
#include "config/tables/formats/TableReader.h"
#include "util/DebugUtil.h"
#include "util/PathManager.h"

bool MainDataConfigManager::InitConfigs() {
    global_.Init();
    auto table = Tables::Read<GlobalTable>(PathManager::GlobalDataConfigPath);
    if (!table) return false;
    table_ = std::move(*table);
    global_.SetTable(table_.global.front());
    ConfigHubManager::Instance().Init();
    DebugUtil::Log("MainDataConfigManager load finished");
    return true;
}

CommonUtils::ResImage MainDataConfigManager::GetResourceImage(int id) const {
    if (table_.resource)
        if (const auto row = std::ranges::find(*table_.resource, id, &ResourceDataJson::id);
            row != table_.resource->end())
            return GetImageData(row->image);
    DebugUtil::LogError("Can't find resource {0}", id);
    return {};
}

CommonUtils::ResImage MainDataConfigManager::GetImageData(const std::string& raw) {
    const std::size_t middle = raw.find('#');
    if (middle != raw.npos) return {raw.substr(0, middle), raw.substr(middle + 1)};
    DebugUtil::LogError("image \"{0}\": \"atlas#sprite\" is expected", raw);
    return {};
}

const BoostDataJson* MainDataConfigManager::GetBoost(int id) const {
    if (table_.boosts)
        if (const auto row = std::ranges::find(*table_.boosts, id, &BoostDataJson::id);
            row != table_.boosts->end())
            return &*row;
    DebugUtil::LogError("Can't find boost {0} in table", id);
    return nullptr;
}
