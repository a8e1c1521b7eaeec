#include "config/tables/MainDataConfigManager.h"

#include <stdexcept>

#include "engine/data/Json.h"
#include "engine/data/Resources.h"
#include "util/DebugUtil.h"

// What is read of the table so far.
struct GlobalTable {
    std::vector<GlobalDataJson> global;
    std::vector<BoostDataJson> boosts;
    FIELDS(GlobalTable, global, boosts)
};

void MainDataConfigManager::InitConfigs() {
    const auto text = Resources::Read("Configs/Home/globaldata", ResourceKind::Table);
    if (!text || text->empty()) return DebugUtil::LogError("Load globaldata error!");
    auto table = Json::Read<GlobalTable>(*text, {.textIsNumber = true});
    if (table.global.empty()) throw std::runtime_error("globaldata has no global row");
    global_ = table.global.front();
    boosts_ = std::move(table.boosts);
    Pending("MainDataConfigManager: resources, daily bonus, notifications");
}
