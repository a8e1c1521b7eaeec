#include "levelwindows/victory/LevelWinBox.h"

#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "deco/inventory/InventorySubSystem.h"
#include "storage/resources/UserData.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/popups/UIGetRewardController.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

using BiEventRovanti::ITEM_CHANGE_REASON_ADS;

// Whether it has become the player's.
static bool Give(ResData& reward) {
    const int amount = reward.num.Num();
    if (reward.id <= UIGetRewardController::RandomChestTileRewardID) {
        UserData::Instance().AddRes(ResourceId(reward.id), amount, ITEM_CHANGE_REASON_ADS,
                                    InGameLevelSubSystem::Instance().GetLevelCountText(),
                                    std::to_string(LevelDataModel::Instance().CurrLevelID()),
                                    ConstDefine::LevelWinRV);
        return true;
    }
    auto& inventory = InventorySubSystem::Instance();
    int set = reward.id;
    if (!inventory.CanGiveTileGroup(set, amount) && !inventory.CanOtherTileGroupGive(reward.id, set, amount))
        return false;
    reward.id = set;
    inventory.AddTileByTileGroup(amount, set, -1, ITEM_CHANGE_REASON_ADS);
    return true;
}

std::vector<ResData> LevelWinBox::Open() {
    const auto& tables = AdDataConfigManager::Instance();
    std::vector<ResData> rewards;
    for (const int bonus : tables.GetPlayerData().GenLevelWinBonus(CommonUtils::GetRandomer()))
        for (ResData reward : tables.GetBonus(bonus))
            if (Give(reward)) rewards.push_back(reward);
    AdSubSystem::Instance().TakeLevelWinRV();
    return rewards;
}
