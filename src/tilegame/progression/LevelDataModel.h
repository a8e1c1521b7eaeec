#pragma once

#include "activity/ActivitySubSystem.h"
#include "framework/Singleton.h"

// What kind of end a level has: none but the board's, or a clock's.
enum class LevelType { Normal = 0, FastCrash = 1 };
// What a level is played for.
enum class ChallengeType { Normal = 0, NodeChallenge = 1, DailyChallenge = 2, TrainChallenge = 3 };

// The level being played: which one, for what, and for how long so far.
class LevelDataModel : public Singleton<LevelDataModel> {
public:
    ActivityType LevelActivityType = ActivityType::ActivityNone;
    ChallengeType LevelChallengeType = ChallengeType::Normal;
    int LevelTrainDayIndex = 0;
    int LevelSubParam = 0;

    void Init() {}
    void SetLevel(int levelId) { CurrLevelID_ = levelId; }
    int CurrLevelID() const { return CurrLevelID_; }
    // The next level of the main stream.
    int MaxUnlockedLevelId() const { return Pending("LevelDataModel::MaxUnlockedLevelId", 10001); }
    LevelType CurLevelType() const { return Pending("LevelDataModel::CurLevelType", LevelType::Normal); }
    void Update(float deltaTime) { Pending("LevelDataModel::Update"); }
    void GameTimeUp() { Pending("LevelDataModel::GameTimeUp"); }

private:
    friend class Singleton<LevelDataModel>;
    int CurrLevelID_ = 0;
};
