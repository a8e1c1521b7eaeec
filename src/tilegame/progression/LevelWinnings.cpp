/*
 * Gives the player what a won level brings and keeps a record of it for the windows that show it
 * later. Each giving method looks at its own record first and returns when that is filled, so a
 * second call adds nothing. Opening the chest also feeds the piggy bank.
 */
#include "tilegame/progression/LevelWinnings.h"

#include "ads/AdSubSystem.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "tilegame/progression/InGameLevelSubSystem.h"

using enum BiEventRovanti::ItemChangeReason;

// The levels won, this one included.
static std::string Wins() { return std::to_string(InGameLevelSubSystem::Instance().GetPassedLevelCount()); }

void LevelWinnings::GiveTreasures(int levelId, std::vector<ResData> treasures) {
    if (!treasures_.empty()) return;
    std::erase_if(treasures, [](const ResData& treasure) { return treasure.num.Num() < 1; });
    treasures_ =
        UserData::Instance().Give(treasures, {ITEM_CHANGE_REASON_TREASURE_IN_LEVEL, std::to_string(levelId)});
}

void LevelWinnings::GiveCoins(int coins) {
    // This asks whether coins were recorded, not how many. A call with less than 1 records
    // nothing, so a later one can still give.
    if (coins_ || coins < 1) return;
    coins_ = coins;
    auto& purse = UserData::Instance();
    purse.Give({RewardOf(ResourceId::Coin, coins)}, {ITEM_CHANGE_REASON_LEVEL_WIN, Wins()});

    auto& shop = PurchaseSubSystem::Instance();
    if (!shop.ShouldGiveMasterCardCoin()) return;
    // The member's extra is measured, not returned: a purse of 500 before and 520 after makes 20.
    // The plain coins must be in the purse already, or they would count too.
    const int before = purse.GetRes(ResourceId::Coin);
    shop.GiveMasterCardLevelCoin();
    memberCoins_ = purse.GetRes(ResourceId::Coin) - before;
}

void LevelWinnings::GiveTrainPresent(const ResData& present) {
    if (trainPresent_) return;
    for (const ResData& given : UserData::Instance().Give({present}, {ITEM_CHANGE_REASON_TRAIN_LEVEL}))
        trainPresent_ = given;
}

// ---- The chest ----

void LevelWinnings::GiveChest(const LevelChestData& chest) {
    if (!chest_.empty()) return;
    chest_ = UserData::Instance().Give(chest);
    FeedPiggyBank();
}

void LevelWinnings::FeedPiggyBank() {
    auto& ads = AdSubSystem::Instance();
    const PiggyBankDataJson* bank = ads.CanShowPiggyBank() ? ads.GetCurPiggyBank() : nullptr;
    // Without a bank, or with a full one, the share stays 0.
    if (!bank || ads.IsCurPiggyFull()) return;
    piggyBankDiamonds_ = bank->levelGem;
    ads.PiggyBankUpdate();
}
