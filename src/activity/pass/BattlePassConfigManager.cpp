#include "activity/pass/BattlePassConfigManager.h"

#include <algorithm>

#include "assets/ResourcesManager.h"
#include "deco/inventory/InventorySubSystem.h"
#include "engine/system/Pending.h"
#include "storage/resources/UserData.h"
#include "ui/popups/UIGetRewardController.h"
#include "util/DebugUtil.h"

template <class Rows>
static auto Find(Rows& rows, int id, const char* error) -> decltype(&*rows.begin()) {
    const auto found = std::ranges::find(rows, id, &std::ranges::range_value_t<Rows>::id);
    if (found != rows.end()) return &*found;
    DebugUtil::LogError(error, id);
    return nullptr;
}

void BattlePassConfigManager::InitConfigs() { Pending("BattlePassConfigManager::InitConfigs"); }

void BattlePassConfigManager::UpdateSeasons() {}

const BattlePassControlDataJson* BattlePassConfigManager::GetBattlePassControl(int id) const {
    return Find(passes_, id, "Can't find Battle Pass {0}'s control data");
}

const BattlePassData* BattlePassConfigManager::GetBattlePass(int id) const {
    return Find(tracks_, id, "Can't find data for battle pass {0}");
}

const BattlePassBonusDataJson* BattlePassConfigManager::GetBonus(int id) const {
    return Find(table_.bonus, id, "Can't find BattlePass Bonus {0}");
}

const BattlePassExpDataJson* BattlePassConfigManager::GetExpData(int id) const {
    return Find(table_.battle_pass_exp, id, "Can't find BattlePass Exp {0}");
}

ResData BattlePassConfigManager::ToResData(const BattlePassBonusDataJson& bonus) {
    ResData reward{.id = bonus.rewardid};
    reward.num.min = reward.num.max = bonus.num;
    if (!bonus.icon_res.empty())
        reward.sprite = ResourcesManager::Instance().GetSpriteVariant("UICommonAtlas", bonus.icon_res);
    else if (bonus.rewardid > UIGetRewardController::RandomChestTileRewardID)
        reward.sprite = InventorySubSystem::Instance().GetTileIcon(bonus.rewardid);
    else
        reward.sprite = UserData::GetResourceIcon(bonus.rewardid);
    return reward;
}
