#include "tilegame/progression/LevelWinnings.h"

#include "ads/AdSubSystem.h"
#include "deco/inventory/InventorySubSystem.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/resources/ItemData.h"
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
    if (coins_ || coins < 1) return;
    coins_ = coins;
    auto& purse = UserData::Instance();
    purse.AddRes(ResourceId::Coin, coins, ITEM_CHANGE_REASON_LEVEL_WIN, Wins());

    auto& shop = PurchaseSubSystem::Instance();
    if (!shop.ShouldGiveMasterCardCoin()) return;
    const int before = purse.GetRes(ResourceId::Coin);
    shop.GiveMasterCardLevelCoin();
    memberCoins_ = purse.GetRes(ResourceId::Coin) - before;
}

void LevelWinnings::GiveTrainPresent(const ResData& present) {
    if (trainPresent_) return;
    trainPresent_ = present;
    UserData::Instance().AddRes(ResourceId(present.id), trainPresent_->num.Num(),
                                ITEM_CHANGE_REASON_TRAIN_LEVEL);
}

// ---- The chest ----

void LevelWinnings::GiveChest(LevelChestData chest) {
    if (!chest_.empty()) return;
    chest_ = chest.GenReward();
    FeedPiggyBank();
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

void LevelWinnings::FeedPiggyBank() {
    auto& ads = AdSubSystem::Instance();
    const PiggyBankDataJson* bank = ads.CanShowPiggyBank() ? ads.GetCurPiggyBank() : nullptr;
    if (!bank || ads.IsCurPiggyFull()) return;
    piggyBankDiamonds_ = bank->levelGem;
    ads.PiggyBankUpdate();
}

static bool IsTile(const LevelChestReward& reward) {
    return reward.id >= UIGetRewardController::RandomChestTileRewardID;
}

void LevelWinnings::Give(LevelChestReward& reward, int chestId) {
    if (IsTile(reward)) InventorySubSystem::Instance().FindRoom(reward.id, reward.num);
    if (IsTile(reward))
        InventorySubSystem::Instance().AddTileByTileGroup(reward.num, reward.id, chestId,
                                                          ITEM_CHANGE_REASON_LEVEL_WIN_CHEST);
    else
        UserData::Instance().AddRes(ResourceId(reward.id), reward.num, ITEM_CHANGE_REASON_LEVEL_WIN_CHEST,
                                    std::to_string(chestId), Wins());
}
