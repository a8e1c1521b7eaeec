#pragma once

#include <memory>

#include "activity/ActivitySubSystem.h"
#include "framework/Singleton.h"

struct HomeTileLevelConfig;
struct M3LevelLayout;

// What kind of end a level has: none but the board's, or a clock's.
enum class LevelType { Normal = 0, FastCrash = 1 };
// What a level is played for.
enum class ChallengeType { Normal = 0, NodeChallenge = 1, DailyChallenge = 2, TrainChallenge = 3 };

// The level being played: which one, for what, for how long so far, and what follows from its end.
class LevelDataModel : public Singleton<LevelDataModel> {
public:
    ActivityType LevelActivityType = ActivityType::ActivityNone;
    ChallengeType LevelChallengeType = ChallengeType::Normal;
    int LevelTrainDayIndex = 0;
    int LevelSubParam = 0;

    // How far the open board reaches from its middle, in hundredths of a tile, and its layers.
    struct Extent {
        int x = 0, y = 0, z = 0;
    };
    Extent MaxLayoutXYZ;
    int CurLevelFinalDiff = 0;  // With how many kinds it was dealt.
    float CurLevelRunTime = 0;  // Seconds, without pauses.

    void Init() {}
    void SetLevel(int levelId) { CurrLevelID_ = levelId; }
    int CurrLevelID() const { return CurrLevelID_; }
    // The next level of the main stream.
    int MaxUnlockedLevelId() const;

    // The level's row and the shape of its board; none, with an error line, when there is no such thing.
    const HomeTileLevelConfig* CurrLevel() const;
    std::shared_ptr<const M3LevelLayout> CurrLevelLayout() const;
    LevelType CurLevelType() const;
    bool HasPhase1() const { return false; }

    // ---- The course of a level ----

    void GameStart(bool retry);
    void Update(float deltaTime) { CurLevelRunTime += deltaTime; }
    // While paused no tap counts and no time runs; what flies flies on.
    void GamePause(bool pause);
    void GameVictory();
    // The row is full: the player may go on for a price, or give up.
    void GameResurrect();
    void GameTimeUp();
    void GameFailed();

private:
    friend class Singleton<LevelDataModel>;
    int CurrLevelID_ = 0;
};
