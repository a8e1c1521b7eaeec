/*
 * Draws the bonuses of the video box, gives their rewards to the player one by one, and returns
 * what the giving has answered, so that a window can show it.
 */
#include "levelwindows/victory/LevelWinBox.h"

#include <algorithm>
#include <iterator>

#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "deco/inventory/InventorySubSystem.h"
#include "storage/resources/UserData.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

using BiEventRovanti::ITEM_CHANGE_REASON_ADS;

// All or nothing: tiles may go to another set of their kind.
static bool HasRoom(ResData& reward) {
    const auto& bag = InventorySubSystem::Instance();
    const int amount = reward.num.Num();
    // Kinds other than tiles pass at once. Tiles pass if their own group takes the whole amount,
    // or else if another group does.
    return reward.kind != ResData::Kind::Tiles || bag.CanGiveTileGroup(reward.id, amount) ||
           bag.CanOtherTileGroupGive(reward.id, reward.id, amount);
}

std::vector<ResData> LevelWinBox::Open() {
    const auto& tables = AdDataConfigManager::Instance();
    const UserData::Cause cause{ITEM_CHANGE_REASON_ADS, InGameLevelSubSystem::Instance().GetLevelCountText(),
                                std::to_string(LevelDataModel::Instance().CurrLevelID()),
                                ConstDefine::LevelWinRV};
    std::vector<ResData> rewards;
    // Each reward is a copy, so a change made to it in HasRoom reaches Give but not the tables.
    // Checking and giving take turns, so every check comes after the earlier rewards were given.
    for (const int bonus : tables.GetPlayerData().GenLevelWinBonus(CommonUtils::GetRandomer()))
        for (ResData reward : tables.GetBonus(bonus))
            if (HasRoom(reward))
                std::ranges::move(UserData::Instance().Give({reward}, cause), std::back_inserter(rewards));
    AdSubSystem::Instance().TakeLevelWinRV();
    return rewards;
}
