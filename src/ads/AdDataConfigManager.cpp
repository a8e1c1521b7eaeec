#include "ads/AdDataConfigManager.h"

#include <algorithm>

#include "ads/AdSubSystem.h"
#include "config/tables/formats/TableReader.h"
#include "util/DebugUtil.h"
#include "util/PathManager.h"

template <class Row, class Match>
static const Row* Find(const std::vector<Row>& rows, Match isWanted) {
    const auto found = std::ranges::find_if(rows, isWanted);
    return found == rows.end() ? nullptr : &*found;
}

template <class Row>
static const Row* Find(const std::vector<Row>& rows, int id, const char* error) {
    const Row* row = Find(rows, [&](const Row& one) { return one.id == id; });
    if (!row) DebugUtil::LogError(error, id);
    return row;
}

static int PlayersGroup() { return AdSubSystem::Instance().GetCurPlatformUserGroup(); }

static bool Has(const std::vector<int>& values, int value) {
    return std::ranges::find(values, value) != values.end();
}

// The row of a placement, for this kind of player.
template <class Row>
static const Row* FindPlacement(const std::vector<Row>& rows, int userType, const std::string& placement) {
    return Find(rows, [&, group = PlayersGroup()](const Row& row) {
        return row.placeId == placement && Has(row.platformGroup, group) && Has(row.userGroup, userType);
    });
}

void AdDataConfigManager::InitConfigs() {
    if (auto read = Tables::Read<AdTable>(PathManager::AdDataConfigPath)) table = std::move(*read);
}

const AdCommonDataJson* AdDataConfigManager::GetCommonData(int userType) const {
    return Find(table.common, [=, group = PlayersGroup()](const AdCommonDataJson& row) {
        return row.platform == group && row.userGroup == userType;
    });
}

const RvAdDataJson* AdDataConfigManager::GetRVData(int userType, const std::string& placement) const {
    return FindPlacement(table.rvad, userType, placement);
}

const InterstitialAdDataJson* AdDataConfigManager::GetInterstitialData(int userType,
                                                                       const std::string& placement) const {
    return FindPlacement(table.interstitialad, userType, placement);
}

const ControlDataJson& AdDataConfigManager::GetControlData() const {
    static const ControlDataJson none;
    const ControlDataJson* row = Find(table.control, [group = PlayersGroup()](const ControlDataJson& control) {
        return control.platform == group;
    });
    return row ? *row : none;
}

std::vector<int> AdDataConfigManager::GetBalloonCurrentUse() const {
    const AdCommonDataJson* player = GetCommonData(AdSubSystem::Instance().CurUserType());
    return player ? player->ballonOpen : std::vector<int>();
}

std::vector<ResData> AdDataConfigManager::GetBonus(int id) const {
    const BonusConfig* row = Find(table.bonus, [=](const BonusConfig& bonus) { return bonus.id == id; });
    if (!row) return {};
    ResData reward;
    reward.id = row->rewardid;
    reward.num.min = reward.num.max = row->num;
    return {reward};
}

std::vector<ResData> AdDataConfigManager::GetBonuses(const std::vector<int>& ids) const {
    std::vector<ResData> rewards;
    for (const int id : ids)
        for (const ResData& reward : GetBonus(id)) rewards.push_back(reward);
    return rewards;
}

const SpinDataJson* AdDataConfigManager::GetSpin(int id) const {
    return Find(table.spin, id, "Can't Get Spin {0}");
}

const SpinRewardDataJson* AdDataConfigManager::GetSpinReward(int id) const {
    return Find(table.spinreward, id, "Can't find SpinReward {0}");
}

const PiggyBankDataJson* AdDataConfigManager::GetPiggyBankData(int id) const {
    return Find(table.piggybank, id, "Can't find piggy bank {0}");
}

const RVShopListDataJson* AdDataConfigManager::GetRVShopList(int id) const {
    return Find(table.rvshoplist, id, "Can't find RVShopList {0}");
}

const RVShopResDataJson* AdDataConfigManager::GetRVShopReward(int id) const {
    return Find(table.rvshopresource, id, "Can't find RVShop Reward {0}");
}

const RVMarketPositionDataJson* AdDataConfigManager::GetRVMarketPositionData(int id) const {
    return Find(table.rvmarketposition, id, "Can't find rvmarket pos data {0}");
}

const RVMarketBonusDataJson* AdDataConfigManager::GetRVMarketBonus(int id) const {
    return Find(table.rvmarketbonus, id, "Can't find rvmarket bonus {0}");
}

const AdGlobalDataJson& AdDataConfigManager::GlobalData() const {
    static const AdGlobalDataJson none;
    return table.global.empty() ? none : table.global.front();
}
