#pragma once

#include <string>
#include <vector>

#include "framework/SubSystem.h"
#include "storage/resources/ResData.h"

class StorageOneBattlePass;
struct BattlePassControlDataJson;
struct Delivery;
enum class BattlePassExpType;

// Each level of a pass has a reward for everybody, and golden ones for those who have bought that side.
enum class PassSide { Free, Golden };
enum class PassReward {
    Ahead,   // The player hasn't come so far,
    Locked,  // or hasn't bought it.
    Ready,   // It can be taken now.
    Taken,
};

// The season's track of rewards, called a pass: won levels and spent coins bring the player forward on it.
// When its time is over, its rewards can be fetched until the next one ends.
class BattlePassSubSystem : public GlobalSystem<BattlePassSubSystem> {
public:
    BattlePassSubSystem();

    // ---- Which pass ----

    // The running one, and the last one that ended; 0 for none.
    int CurBattlePassID() const;
    int FinishedBattlePassID() const;
    bool HasRunningBattlePass() const { return CurBattlePassID() > 0; }
    bool HasFinishedBattlePass() const { return FinishedBattlePassID() > 0; }
    // Ends the running pass when its time is up.
    void UpdateBattlePass();
    // Begins the one whose time it is. Ask only while none runs.
    void TryActivateBattlePass();
    // How far the player is. A record that is missing is made.
    Ref<StorageOneBattlePass> GetBattlePassStorage(int id);

    // ---- Getting on ----

    // The player has won one more level of the main stream, which may begin a pass; and any level, which
    // brings him forward.
    void LevelPassed();
    void LevelVictroy();
    void CoinCost(int num);  // The player has spent coins.
    void ExpSourceActivate(BattlePassExpType type, int count);

    // ---- Rewards ----

    // Whether there is a golden side for the player: a reward that nobody can get is no invitation.
    bool HasGoldenSide(int id);
    // What has become of a reward. `level` is the number of the level.
    PassReward StateOf(int id, int level, PassSide side);
    // Where the first reward lies that can be taken now: a place among the levels of the pass, or behind the
    // last one; -1 for nowhere.
    int FirstToTake(int id);
    // Takes what is Ready, and nothing else. All of it is the player's when this returns; the answer is what
    // a window has to show.
    std::vector<ResData> TakeReward(int id, int level, PassSide side);
    // Takes one of the rewards that come after the last level.
    std::vector<ResData> TakeFinalReward(int id);
    // The golden side of this pass, as it travels with the payment for its `purchase_item`. It is paid for by
    // the time the purchase calls back.
    Delivery GoldenSideOf(int id);

    // ---- At home ----

    // Whether it is time for a look at it; asking counts as having seen it.
    bool Time2PopUp();
    bool ShouldShowBattlePassBtn();
    // What is left of the running pass: "02d", "01h05m"; "--:--" for nothing.
    std::string GetCurBattlePassCountTimeText() const;

    // ---- Spare: the game does without these ----

    // For developers: 50 points more on the running pass.
    void DebugAddExp();

private:
    void Begin(const BattlePassControlDataJson& pass);
    void EarnFinalRewards(const BattlePassControlDataJson& pass);
    // Tells when a side has been taken as a whole.
    void CheckCurBattlePassFinish(int id, PassSide side);
};
