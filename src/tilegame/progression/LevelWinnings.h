#pragma once

#include <optional>
#include <vector>

#include "storage/resources/ResData.h"

struct LevelChestData;

// What a won level brings the player: the treasures out of its seats, its coins, and what was in its chest.
//
// Each of them is his when the call that gives it returns, and comes once in a play, however often it is
// asked for. LevelDataModel gives them in the call that writes the win down, so both are in the same save,
// and the windows after a win only show what stands here: nobody has to get as far as to them.
class LevelWinnings {
public:
    void GiveTreasures(int levelId, std::vector<ResData> treasures);
    // A member gets more.
    void GiveCoins(int coins);
    // Opens it: what its ranges give is drawn now. The piggy bank gets its share.
    void GiveChest(const LevelChestData& chest);
    // Of the day whose level it was.
    void GiveTrainPresent(const ResData& present);

    const std::vector<ResData>& Treasures() const { return treasures_; }
    int Coins() const { return coins_.value_or(0); }
    int MemberCoins() const { return memberCoins_; }
    const std::vector<ResData>& Chest() const { return chest_; }
    int PiggyBankDiamonds() const { return piggyBankDiamonds_; }
    const std::optional<ResData>& TrainPresent() const { return trainPresent_; }

private:
    void FeedPiggyBank();

    std::vector<ResData> treasures_;
    std::optional<int> coins_;
    int memberCoins_ = 0;
    std::vector<ResData> chest_;
    int piggyBankDiamonds_ = 0;
    std::optional<ResData> trainPresent_;
};
