#include "tilegame/progression/LevelWinnings.h"

#include "engine/system/Pending.h"
#include "storage/resources/UserData.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/popups/UIGetRewardController.h"

using enum BiEventRovanti::ItemChangeReason;

// The levels won, this one included.
static std::string Wins() { return std::to_string(InGameLevelSubSystem::Instance().GetPassedLevelCount()); }

void LevelWinnings::GiveTreasures(int levelId, std::vector<ResData> treasures) {
    if (!treasures_.empty()) return;
    treasures_ = std::move(treasures);
    for (ResData& treasure : treasures_)
        UserData::Instance().AddRes(ResourceId(treasure.id), treasure.num.Num(),
                                    ITEM_CHANGE_REASON_TREASURE_IN_LEVEL, std::to_string(levelId));
}

void LevelWinnings::GiveCoins(int coins) {
    if (coins_) return;
    coins_ = coins;
    UserData::Instance().AddRes(ResourceId::Coin, coins, ITEM_CHANGE_REASON_LEVEL_WIN, Wins());
}

void LevelWinnings::GiveChest(LevelChestData chest) {
    if (!chest_.empty()) return;
    chest_ = chest.GenReward();
    switch (chest.type) {
        case LevelChestType::DecoChest:
            UserData::Instance().GainDecoChest(chest);
            break;
        case LevelChestType::NodeItemChest:
            UserData::Instance().GainItemChest(chest);
            break;
        default:
            for (LevelChestReward& reward : chest_) Give(reward, chest.id);
            return;
    }
    for (LevelChestReward& furniture : chest_) furniture.num = LevelChestReward::NoAmount;
}

void LevelWinnings::Give(LevelChestReward& reward, int chestId) {
    if (reward.id >= UIGetRewardController::RandomChestTileRewardID)
        return Pending("LevelWinnings: tiles out of a chest");
    UserData::Instance().AddRes(ResourceId(reward.id), reward.num, ITEM_CHANGE_REASON_LEVEL_WIN_CHEST,
                                std::to_string(chestId), Wins());
}
