#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "framework/SubSystem.h"
#include "tilegame/progression/LevelBalloons.h"
#include "tilegame/progression/formats/LevelGroups.h"

class BaseEvent;
class StorageM3Game;
struct LevelRushDataJson;
struct LevelRushNews;
struct LevelTrainDataJson;
struct ResData;

// The player's way through the levels. They come in groups, and each group remembers how far he is in it. One
// group after the other makes up the main stream; whoever struggles, has paid or was away for long is sent to
// another group for a few wins. Here stands which level comes next, how hard it is for him, and what is
// written down when he has won or lost it. Balloons and level rush live from the same wins.
class InGameLevelSubSystem : public GlobalSystem<InGameLevelSubSystem> {
public:
    // Takes over the tables of the levels, each time they have been read.
    void Init();

    // ---- Which level comes next: InGameLevelSubSystem.cpp ----

    // The next level, of the main stream or of the group that the player was sent to; 0 when there is none.
    int GetCurLevelID();
    // After so many wins the levels don't go on: those of one group come again and again.
    bool ReachMaxLimit() const;
    int GetMaxLimitLevel() const;

    // The levels won, and which one that makes the next, counted from the player's first.
    int GetPassedLevelCount() const;
    int GetCurLevelCount() const { return GetPassedLevelCount() + 1; }
    std::string GetLevelCountText() const { return std::to_string(GetCurLevelCount()); }
    // The next one's number in the main stream. It decides which level comes, and stands still elsewhere.
    int CurMainStreamProgress() const;
    // 0, or 1 once it has got harder for good.
    int GetCurMainDiffculty() const;

    // The group that is played now, 0 when there is none, and what it is played for.
    int CurLevelGroup() const;
    LevelGroupType CurLevelGroupType() const;
    // None, with an error line, when there is no such group.
    const LevelGroupData* GetLevelGroup(int groupId) const;
    // The level that comes next in a group; 0 when there is none.
    int GetCurLevelInLevelGroup(int groupId);

    // The first board of a level in two phases comes from a group of its own, which moves on with each win.
    int GetNextPhase1Level(int groupId);
    void Phase1LevelGroupPassed(int groupId);

    // ---- How hard it is: InGameLevelSubSystem.Difficulty.cpp ----

    // With how many kinds of tiles the level is dealt: fewer for those who keep losing it.
    int AdjustLevelDiffculty(int levelId) const;

    // ---- Wins and losses: InGameLevelSubSystem.Results.cpp ----

    // A level is opened, for the first time or again.
    void BeginPlayLevel(int levelId);
    // The level begins; the player has not been revived in it yet.
    void ResetLevelParam() { m_LevelResurrect_ = false; }
    void DoResurrect() { m_LevelResurrect_ = true; }
    // Whether the last plays were all won, or all lost. One with much help counts as neither.
    bool CheckContinueLevelRet(int count, bool isWin) const;
    // The current level of the main stream, or of a group in between, was won; or lost, or left.
    void LevelComplete();
    void LevelFail();
    // Whether the last result was a win, so that the next level hasn't been lost yet.
    bool IsCurrentLevelFirst() const;

    // The row is full, or the time is up; a revive may follow.
    void PlayerFail();
    // Whether that was the first time ever, for windows that help then.
    bool IsFirstFailed() const { return IsFirstFailed_; }
    void ClearFirstFail() { IsFirstFailed_ = false; }
    // The guide lets the player fail once on purpose.
    void SkipLevelFailOnce() { skipsFail_ = true; }

    // The player asks for a level, from the home.
    void TapPlayTile();
    // The player has paid, in cents.
    void PlayerPay(int cents);
    // Sends the player to a group for players of this kind, when the table has one, after his next win.
    void InsertLevelGroup(LevelGroupType reason);

    // ---- Balloons: InGameLevelSubSystem.Balloons.cpp ----

    // Finds out which balloons belong to which level.
    void GroupBalloonData();
    // A level begins, with its balloons still to come.
    void GenBalloon(int levelId);
    // Three alike have gone, and something is left: a balloon may drop.
    void TileCrash();
    // The player has paid for something in the level: a balloon may offer it back.
    void PlayGainBalloonScore(int score, BalloonScoreObject what);
    // The balloon that hangs there now, or none.
    InGameBalloon* CurActiveBalloon() { return balloons_.Current(); }
    void BalloonOutOfTime() { balloons_.OutOfTime(); }
    // Its parcel has been paid for.
    void BalloonBought() { balloons_.Bought(Saved()); }

    // ---- Level rush: InGameLevelSubSystem.Rush.cpp ----

    bool HasRunningLevelRush() const;
    // Whether the player hasn't seen his latest progress.
    bool ShouldShowLevelRush() const;
    // Wins in the running rush: all of them, and those that the player has been shown.
    int CurLevelRushProgress() const;
    int LastShowLevelRushProgress() const;
    // None when no rush runs.
    const LevelRushDataJson* GetCurLevelRushData() const;
    // What the end of a phase brings, 1 to 4; nothing for others.
    static ResData GetLevelRushBonus(const LevelRushDataJson& rush, int phase);
    // The player looks at the rush: he gets what each phase has brought since the last time, and one that is
    // complete ends. None when no rush runs.
    std::optional<LevelRushNews> ShowLevelRush();

    // ---- Level train: InGameLevelSubSystem.Train.cpp ----

    bool HasRunningTrain() const;
    const LevelTrainDataJson* GetCurTrain() const;
    // Lets a train set out when it's time, and come home when its days are over and nothing is left in it.
    void CheckLevelTrain();
    // Its day, by the player's calendar: 0 to 13, and more when its days are over.
    int GetCurTrainDayIndex() const;
    // Brings the level of each day that has come; called when the player looks at the train.
    void UpdateLevelTrain();
    // Whether the level of a day has been won.
    bool IsTrainDayPlayedOut(int dayIndex) const;
    // How many days have been played out at least once; that opens its chests.
    int GetFinishedTrainDays() const;
    // What the level of a day brings; none when no train runs.
    std::optional<ResData> GetTrainBonusOnDay(int dayIndex) const;
    // Writes a won level down, and answers what the player gets for it: once. The caller gives it.
    std::optional<ResData> TrainLevelPassed(int dayIndex, int levelId);
    // Another level for a day that has been played, for a video that was watched or for diamonds, which are
    // taken here. False when the player can't have one.
    bool RefreshTrain(int dayIndex, bool useVideo);
    // How often that can still be done on a day.
    int TrainRefreshesLeft(int dayIndex, bool useVideo) const;
    // Opens a missed day, after a video.
    void UnlockTrainDay(int dayIndex);
    bool CanTakeTrainChest(int days) const;
    // Pays the chest for so many finished days, and tells what was in it: nothing for a second tap.
    std::vector<ResData> TakeTrainChest(int days);
    // Whether nothing is left in it.
    bool CanCurTrainLevelFinish() const;
    // Notes all chests that were reached as taken, and tells what was in them. Whoever asks has to give it.
    std::vector<ResData> CheckTrainRewards();
    // Pays all that is left after the last day, and ends the train.
    std::vector<ResData> GiveTrainLastReward();
    // Whether the train comes up by itself, on the way home from a won level.
    bool CheckLevelTrainPopup();

    // ---- Spare: the game does without these ----

    // How long until a day of the level train begins: "01h05m".
    std::string GetTime2TrainDay(int dayIndex) const;
    // Whether the days of the train are over, and something is left in it.
    bool IsTrainHurry() const;

private:
    static StorageM3Game& Saved();

    void ReadGroups();
    int MainStreamGroup() const;
    int PlaceIn(int groupId) const;
    void PassLevelGroup();
    void PassStream(bool isAtLimit);
    void LeaveJumpGroup();
    void CheckMainStreamLevel();

    void SaveLevelRet(int levelId, bool isVictory, bool isHard);
    void CheckLevelFirstPassCond();
    void TellOfWin() const;
    void OnIapPaid(const BaseEvent& event);

    void ShowBalloon(InGameBalloon* balloon);
    void CheckLevelRush();
    void EndCurLevelRush();

    void OpenTrain();
    void CloseTrain();
    bool ResumeTrain();
    void CorrectTrainStart();

    std::map<int, LevelGroupData> groups_;
    bool m_LevelResurrect_ = false;
    bool IsFirstFailed_ = false;
    bool skipsFail_ = false;

    int todayWinCount_ = 0;                 // Since the game was started, while a train was on its way.
    int lastTrainPopup_ = 0;                // After so many of them it came up by itself.
    std::optional<double> lastTrainCheck_;  // In real time.

    std::map<int, std::vector<const BalloonDataJson*>> m_Level2Balloon_;
    LevelBalloons balloons_;  // Those of the open level.
};
