#include "ads/AdDataConfigManager.h"

#include <algorithm>

#include "ads/AdSubSystem.h"
#include "config/tables/formats/TableReader.h"
#include "util/DebugUtil.h"
#include "util/PathManager.h"

template <class Rows, class Key>
static const typename Rows::mapped_type* Find(const Rows& rows, const Key& key) {
    const auto found = rows.find(key);
    return found == rows.end() ? nullptr : &found->second;
}

// Which rows are for this player.
static int PlayersGroup() {
    constexpr int notChosenYet = 200;
    const int group = AdSubSystem::Instance().GetCurPlatformUserGroup();
    return group == 0 ? notChosenYet : group;
}

void AdDataConfigManager::InitConfigs() {
    auto table = ::Tables::Read<AdTable>(PathManager::AdDataConfigPath);
    if (!table) return;
    const int group = PlayersGroup();
    tables.common.clear();
    for (const AdCommonDataJson& row : table->common)
        if (row.platform == group) tables.common[row.userGroup] = row;
    tables.videos.clear();
    for (const RvAdDataJson& row : table->rvad)
        if (std::ranges::find(row.platformGroup, group) != row.platformGroup.end())
            for (const int user : row.userGroup) tables.videos[{user, row.placeId}] = row;
    tables.bonus.clear();
    for (const BonusConfig& row : table->bonus) {
        ResData& reward = tables.bonus[row.id];
        reward.id = row.rewardid;
        reward.num.min = reward.num.max = row.num;
    }
    tables.global = table->global.empty() ? AdGlobalDataJson() : table->global.front();
    tables.control.clear();
    for (const ControlDataJson& row : table->control) tables.control[row.platform] = row;
    tables.spins.clear();
    for (const SpinDataJson& row : table->spin) tables.spins[row.id] = row;
    tables.spinRewards.clear();
    for (const SpinRewardDataJson& row : table->spinreward) tables.spinRewards[row.id] = row;
    tables.piggyBanks.clear();
    for (const PiggyBankDataJson& row : table->piggybank) tables.piggyBanks[row.id] = row;
    tables.trains = std::move(table->leveltrain);
}

const SpinDataJson* AdDataConfigManager::GetSpin(int id) const {
    const SpinDataJson* row = Find(tables.spins, id);
    if (!row) DebugUtil::LogError("Can't Get Spin {0}", id);
    return row;
}

const SpinRewardDataJson* AdDataConfigManager::GetSpinReward(int id) const {
    const SpinRewardDataJson* row = Find(tables.spinRewards, id);
    if (!row) DebugUtil::LogError("Can't find SpinReward {0}", id);
    return row;
}

const PiggyBankDataJson* AdDataConfigManager::GetPiggyBankData(int id) const {
    const PiggyBankDataJson* row = Find(tables.piggyBanks, id);
    if (!row) DebugUtil::LogError("Can't find piggy bank {0}", id);
    return row;
}

const AdCommonDataJson* AdDataConfigManager::GetCommonData(int userType) const {
    return Find(tables.common, userType);
}

ControlDataJson AdDataConfigManager::GetControlData() const {
    const ControlDataJson* row = Find(tables.control, PlayersGroup());
    return row ? *row : ControlDataJson();
}

const RvAdDataJson* AdDataConfigManager::GetRVData(int userType, const std::string& placement) const {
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
