#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "activity/ActivityType.h"
#include "framework/Singleton.h"
#include "network/LevelResultVO.h"
#include "tilegame/progression/LevelChestData.h"
#include "tilegame/progression/LevelRuntimeVO.h"
#include "tilegame/progression/LevelWinnings.h"
#include "util/formats/RandomSource.h"

struct HomeTileLevelConfig;
struct M3LevelLayout;

// What kind of end a level has: none but the board's, or a clock's.
enum class LevelType { Normal = 0, FastCrash = 1 };
// What a level is played for.
enum class ChallengeType { Normal = 0, NodeChallenge = 1, DailyChallenge = 2, TrainChallenge = 3 };

// The level being played: which one, for what, for how long so far, and what follows from its end.
//
// A play has one outcome: it is won, lost or left. From then on until the next play nothing lets the level
// run on, offers a revive or counts a second result, whatever is still in the air and whichever window closes
// late. A full row and a clock at zero are no outcomes yet: three that are still vanishing may win.
class LevelDataModel : public Singleton<LevelDataModel> {
public:
    static constexpr const char* KEY_LEVEL_NUM = "Level ";

    // What the level is played for, set by SetLevel; IsEvent, IsTrain and IsMain ask it.
    ActivityType LevelActivityType = ActivityType::ActivityNone;
    ChallengeType LevelChallengeType = ChallengeType::Normal;
    // Of a level of the train.
    int LevelTrainDayIndex = 0;
    int LevelSubParam = 0;

    // How far the open board reaches from its middle, in hundredths of a tile, and its layers.
    struct Extent {
        int x = 0, y = 0, z = 0;
    };
    Extent MaxLayoutXYZ;
    int CurLevelFinalDiff = 0;                    // With how many kinds it was dealt.
    std::optional<LevelChestData> CurLevelChest;  // What this play can win besides.
    // Chance in levels. Deals, fetched tiles, shuffles and balloons draw from it one after the other.
    RandomSource Random;

    void Init() {}

    // ---- Which level ----

    // The first board of a level in two phases is chosen here, and stays for each new try.
    void SetLevel(int levelId, ActivityType event = ActivityType::ActivityNone,
                  ChallengeType challenge = ChallengeType::Normal);
    bool IsEvent() const { return LevelActivityType != ActivityType::ActivityNone; }
    bool IsTrain() const { return LevelChallengeType == ChallengeType::TrainChallenge; }
    bool IsMain() const { return !IsEvent() && !IsTrain(); }
    int CurrLevelID() const { return CurrLevelID_; }
    // The next level of the player.
    int MaxUnlockedLevelId() const;

    // The level's row and the shape of its board; none, with an error line, when there is no such thing.
    const HomeTileLevelConfig* CurrLevel() const;
    std::shared_ptr<const M3LevelLayout> CurrLevelLayout() const;
    LevelType CurLevelType() const;
    // The row and the shape of the board that comes first, if there is one. Of the row only layout,
    // difficulty and random state count.
    bool HasPhase1() const { return m_Phase1LevelID_ > 0; }
    const HomeTileLevelConfig* Phase1Level() const;
    std::shared_ptr<const M3LevelLayout> Phase1Layout() const;

    // ---- The course of a play: LevelDataModel.Course.cpp ----

    // Whether a play costs energy: none in events and trains, nor while energy is unlimited.
    bool CostsEnergy() const;
    // A board has been made for a new play, which takes its energy and finds its chest now. Whoever has none
    // left may play all the same: asking first is the task of the buttons that lead here.
    void BeginPlay();
    // What that has cost: the player gets it back with a win.
    bool HasPaidEnergy() const { return hasPaidEnergy_; }
    // The player may begin.
    void GameStart(bool retry);
    // Time passes, unless the level is paused.
    void Update(float deltaTime);
    float CurLevelRunTime() const { return CurLevelRunTime_; }
    // While paused no tap counts and no time runs; what flies flies on.
    void GamePause(bool pause);
    // The row is full, or the time is up: the player may go on for a price, or give up.
    void GameResurrect();
    void GameTimeUp();
    // How it ends.
    void GameVictory();
    void GameFailed();
    void GameForceQuit();
    bool IsOver() const { return isOver_; }
    // What the last play has brought: nothing unless it was won.
    LevelWinnings& Winnings() { return winnings_; }

    // ---- What the player does in it: LevelDataModel.Course.cpp ----

    const LevelRuntimeVO& LevelRuntime() const { return LevelRuntime_; }  // Of the running play.
    const LevelResultVO& LevelResult() const { return LevelResult_; }     // Of the last one that has ended.

    // A prop has been used, so many times at once; the next one has to wait for a moment.
    void UseItemSuccess(int propId, int count);
    bool IsInItemCD() const;
    void RecordResurrect();
    void RecordCollectionBannerLength(int seats);

    // ---- Spare: the game does without these ----

    std::string GetLevelIdString() const { return KEY_LEVEL_NUM + std::to_string(CurrLevelID_); }
    // Shows what the game is about, in the level with the number 1.
    void CheckFTE() const;
    int RetryCount() const { return RetryCount_; }  // New tries in a row.

private:
    friend class Singleton<LevelDataModel>;

    void TakeEnergy();
    const LevelChestData* FindChest() const;
    void TriggerGuides() const;
    static void ShowTips(int before, int now, std::vector<int>& marks);
    bool End(const char* result);
    void PassLevel();
    void PayWin();
    void LoseLevel(const char* result);
    void TellEvent(bool isWon) const;
    void SendLevelInfo();

    int CurrLevelID_ = 0, m_Phase1LevelID_ = 0;
    int RetryCount_ = 0;
    float CurLevelRunTime_ = 0;  // Seconds, without pauses.
    LevelRuntimeVO LevelRuntime_;
    LevelResultVO LevelResult_;
    LevelWinnings winnings_;
    std::optional<double> lastItemTime_;  // In real time since the start.
    bool isOver_ = false;
    bool hasPaidEnergy_ = false;
};
