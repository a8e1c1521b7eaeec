#include "ads/AdDataConfigManager.h"

#include "ads/AdSubSystem.h"
#include "config/tables/formats/TableReader.h"
#include "util/CommonUtils.h"
#include "util/PathManager.h"
#include "util/formats/RandomSource.h"

std::vector<int> AdCommonDataJson::GenLevelWinBonus() const {
    std::vector<int> bonuses = FixLevelWinBonus;
    if (!RandomLevelWinBonus.empty())
        bonuses.push_back(
            RandomLevelWinBonus[CommonUtils::GetRandomer().Draw(int(RandomLevelWinBonus.size()))]);
    return bonuses;
}

template <class Rows, class Key>
static const typename Rows::mapped_type* Find(const Rows& rows, const Key& key) {
    const auto found = rows.find(key);
    return found == rows.end() ? nullptr : &found->second;
}

void AdDataConfigManager::InitConfigs() {
    auto table = ::Tables::Read<AdTable>(PathManager::AdDataConfigPath);
    if (!table) return;
    tables.bonus.clear();
    for (const BonusConfig& row : table->bonus) {
        ResData& reward = tables.bonus[row.id];
        reward.id = row.rewardid;
        reward.num.min = reward.num.max = row.num;
    }
    tables.global = table->global.empty() ? AdGlobalDataJson() : table->global.front();
    tables.control.clear();
    for (const ControlDataJson& row : table->control) tables.control[row.platform] = row;
    tables.trains = std::move(table->leveltrain);
}

const AdCommonDataJson* AdDataConfigManager::GetCommonData(int userType) const {
    return Find(tables.common, userType);
}

ControlDataJson AdDataConfigManager::GetControlData() const {
    constexpr int notChosenYet = 200;
    const int group = AdSubSystem::Instance().GetCurPlatformUserGroup();
    const ControlDataJson* row = Find(tables.control, group == 0 ? notChosenYet : group);
    return row ? *row : ControlDataJson();
}

const AdRVDataJson* AdDataConfigManager::GetRVData(int userType, const std::string& placement) const {
    return Find(tables.videos, std::pair(userType, placement));
}

std::vector<ResData> AdDataConfigManager::GetBonus(int id) const {
    const ResData* bonus = Find(tables.bonus, id);
    return bonus ? std::vector{*bonus} : std::vector<ResData>();
}

std::vector<ResData> AdDataConfigManager::GetBonuses(const std::vector<int>& ids) const {
    std::vector<ResData> rewards;
    for (const int id : ids)
        for (const ResData& reward : GetBonus(id)) rewards.push_back(reward);
    return rewards;
}
