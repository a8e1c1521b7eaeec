// What is written down of a win or a loss, and who is sent to other levels for a while.

#include <algorithm>
#include <array>
#include <cmath>

#include "activity/ActivitySubSystem.h"
#include "activity/pass/BattlePassSubSystem.h"
#include "network/MirelBI.h"
#include "shop/IAPGetPaidEvent.h"
#include "shop/IapDataConfigManager.h"
#include "shop/packs/PackGroupSubSystem.h"
#include "storage/records/StorageM3Game.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "tilegame/progression/M3ConfigManager.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"

// Results that are remembered.
static constexpr int MAX_SAVED_RESULT_NUM = 10;

// What the results are saved as, behind the level: "10001#1".
static constexpr char Lost = '0', Won = '1', NotCounted = '2', WonHard = '3';

// Three days in milliseconds: 259,200,000.
static constexpr std::int64_t LongAbsence = std::int64_t(72) * 3600 * 1000;

// ---- Results ----

void InGameLevelSubSystem::BeginPlayLevel(int levelId) {
    auto& plays = Saved().LevelPlayCount;
    // Plays in a jump group aren't counted, so they can't pass for extra tries in
    // CheckLevelFirstPassCond.
    if (!Saved().UseJumpGroup) plays.Set(levelId, plays.Get(levelId) + 1);
}

// Results in groups that the player was sent to tell nothing about how he gets on.
void InGameLevelSubSystem::SaveLevelRet(int levelId, bool isVictory, bool isHard) {
    auto& results = Saved().SavedLevelRets;
    // The jump group comes first, whether the level was won or lost. isHard matters only for a
    // win.
    const char code = Saved().UseJumpGroup ? NotCounted : !isVictory ? Lost : isHard ? WonHard : Won;
    results.Add(fmt::format("{}#{}", levelId, code));
    // Drops the oldest results, at the front, and keeps the last ten.
    if (results.Count() > MAX_SAVED_RESULT_NUM)
        results.RemoveRange(0, results.Count() - MAX_SAVED_RESULT_NUM);
}

bool InGameLevelSubSystem::CheckContinueLevelRet(int count, bool isWin) const {
    const auto& results = Saved().SavedLevelRets;
    // More results than are kept could never be found, so such a question is an error, while too
    // few results so far is only a warning.
    if (count > MAX_SAVED_RESULT_NUM) {
        DebugUtil::LogError("Ask Continul Level Ret for {0} max {1}", count, MAX_SAVED_RESULT_NUM);
        return false;
    }
    if (results.Count() < count) {
        DebugUtil::LogWarning("Ask Continul Level Ret for {0} exist {1}", count, results.Count());
        return false;
    }
    // Only Won and Lost count. A hard win or a result from a jump group matches neither, so it
    // breaks a run of either kind: "#1", "#3", "#1" isn't three wins.
    const auto isSuch = [isWin](const std::string& result) { return result.ends_with(isWin ? Won : Lost); };
    // A negative count is taken as 0, which is true for an empty range; without max the range
    // would begin behind the end.
    return std::all_of(results.end() - std::max(count, 0), results.end(), isSuch);
}

// LevelComplete sets this to 1, and a loss lowers it or sets it to -1. So it is positive only if
// the last result was a win.
bool InGameLevelSubSystem::IsCurrentLevelFirst() const { return Saved().LastLevelRet > 0; }

// ---- A win ----

static bool WasHard(const LevelResultVO& result) {
    const LevelGlobalJson& global = M3ConfigManager::Instance().GlobalData();
    // Either limit is enough. Removals and shuffles are added up: with a limit of 3, two removals
    // and one shuffle make the win a hard one.
    return result.RespawnCount >= global.VictoryAsFailReviveCount ||
           result.BoostsRemoveCount + result.ShuffleCount >= global.VictoryAsFailItemCount;
}

static void ReportMilestone(int wins) {
    static constexpr std::array milestones = {10, 30, 50, 70, 100, 120, 150, 200, 300};
    // Matches the exact number only; 31 wins report nothing.
    if (std::ranges::find(milestones, wins) != milestones.end())
        MirelBI::DoThirdPartyEvt("GAME_EVENT_PASS_LV" + std::to_string(wins));
}

// The order matters: a group that is asked for here begins with the very next level.
void InGameLevelSubSystem::LevelComplete() {
    StorageM3Game& saved = Saved();
    const LevelResultVO& result = LevelDataModel::Instance().LevelResult();
    // Saved before CheckContinueLevelRet below, which must find this win among the last three.
    SaveLevelRet(result.LevelId, true, WasHard(result));
    // CheckLevelFirstPassCond reads the end of this list, so the level has to be in it first.
    saved.PlayedLevelIDs.Add(result.LevelId);
    CheckLevelFirstPassCond();
    if (CheckContinueLevelRet(3, true)) InsertLevelGroup(LevelGroupType::WinContinueThreeTimes);

    // Asked before the progress below moves on, so that PassStream learns how things stood when
    // the level was won.
    const bool isAtLimit = ReachMaxLimit();
    if (isAtLimit) {
        // At the limit only this index moves on; PlayedLevelCount stays where it is.
        saved.MaxLevelGroupIndex += 1;
    } else {
        PassLevelGroup();
        saved.PlayedLevelCount += 1;
    }
    ReportMilestone(saved.PlayedLevelCount);
    saved.LastPlayedLevel = result.LevelId;
    // Wipes out any losses counted before.
    saved.LastLevelRet = 1;
    PassStream(isAtLimit);
    TellOfWin();
    CheckLevelRush();
    if (HasRunningTrain()) ++todayWinCount_;
    CheckMainStreamLevel();
}

void InGameLevelSubSystem::TellOfWin() const {
    auto& activities = ActivitySubSystem::Instance();
    // Activities that aren't ready are started instead, and aren't told of this win here.
    if (activities.m_Inited)
        activities.LevelPassed(true);
    else
        activities.Init();
    BattlePassSubSystem::Instance().LevelPassed();
    PackGroupSubSystem::Instance().LevelPassed(GetPassedLevelCount());
}

// Whether the player needed several tries for his last levels, or hardly any.
void InGameLevelSubSystem::CheckLevelFirstPassCond() {
    const auto& won = Saved().PlayedLevelIDs;
    const auto& plays = Saved().LevelPlayCount;
    // False if there are fewer wins than asked for, or if one of the levels has no count of plays,
    // as when it was only played in a jump group.
    const auto lastWereAll = [&](int levels, auto matches) {
        return won.Count() >= levels && std::all_of(won.end() - levels, won.end(), [&](int level) {
                   return plays.Contains(level) && matches(plays.Get(level));
               });
    };
    const auto isRetried = [](int tries) { return tries > 1; };
    if (lastWereAll(2, isRetried)) InsertLevelGroup(LevelGroupType::NotPassLevelAtFirstTryFor2Times);
    if (lastWereAll(4, isRetried)) InsertLevelGroup(LevelGroupType::NotPassLevelAtFirstTryFor4Times);
    // Two tries pass here and also count as retried above: plays of 1, 2 and 2 meet both this
    // condition and the first one. InsertLevelGroup then decides by the number of the reason.
    if (lastWereAll(3, [](int tries) { return tries <= 2; }))
        InsertLevelGroup(LevelGroupType::WinContinue3TimesWithin2Try);
}

// ---- A loss ----

void InGameLevelSubSystem::LevelFail() {
    StorageM3Game& saved = Saved();
    const int level = LevelDataModel::Instance().CurrLevelID();
    SaveLevelRet(level, false, false);
    // A first loss on another level gives -1, the next on the same level -2, and so on.
    // AdjustLevelDiffculty reads this to make the level easier.
    if (level == saved.LastPlayedLevel) {
        saved.LastLevelRet -= 1;
        InsertLevelGroup(LevelGroupType::FailContinueTwice);
    } else {
        saved.LastPlayedLevel = level;
        saved.LastLevelRet = -1;
    }
    if (m_LevelResurrect_) InsertLevelGroup(LevelGroupType::FailOnceAfterUseDiamond);
    auto& activities = ActivitySubSystem::Instance();
    if (activities.m_Inited) activities.LevelPassed(false);
}

void InGameLevelSubSystem::PlayerFail() {
    // skipsFail_ spares the player one loss and clears itself, so the next one counts again.
    if (std::exchange(skipsFail_, false)) return;
    // Read before the flag is set below; the other way round it would never be true.
    IsFirstFailed_ = !Saved().FirstFailed;
    Saved().FirstFailed = true;
}

// ---- Groups in between ----

void InGameLevelSubSystem::InsertLevelGroup(LevelGroupType reason) {
    StorageM3Game& saved = Saved();
    DebugUtil::Log(
        "Try insert level group at play {0} reason {1} using JumpGroup {2} {3} left count {4} cond {5}",
        GetCurLevelCount(), int(reason), saved.UseJumpGroup.Get(), saved.JumpInLevelGroup.Get(),
        saved.LeftLevelCount4Jump.Get(), saved.JumpCond4CurLevelGroup.Get());
    // A lower number is the better reason, and the one that waits wins a tie. If a group waits for
    // reason 3, reason 5 is ignored and reason 2 may replace it.
    const bool hasBetterReason = saved.JumpInLevelGroup > 0 && saved.JumpCond4CurLevelGroup <= int(reason);
    // While the player is in a jump group, nothing new is chosen.
    if (saved.UseJumpGroup || hasBetterReason) return;

    const LevelCountDataJson* row = M3ConfigManager::Instance().GetLevelCountData(GetCurLevelCount());
    if (!row) return;
    // The first group in the row's order that knows this reason is taken. If none does, a group
    // that already waits stays as it is.
    for (const int id : row->JumpGroups(GetCurMainDiffculty())) {
        const auto group = groups_.find(id);
        if (group == groups_.end() || !group->second.type2num.contains(reason)) continue;
        // These three belong together: the group, why it was chosen, and for how many levels it
        // lasts.
        saved.JumpInLevelGroup = id;
        saved.JumpCond4CurLevelGroup = int(reason);
        saved.LeftLevelCount4Jump = group->second.type2num.at(reason);
        DebugUtil::Log("Choose {0} for level insert due to {1}", id, int(reason));
        return;
    }
}

void InGameLevelSubSystem::TapPlayTile() {
    StorageM3Game& saved = Saved();
    const std::int64_t now = CommonUtils::GetCurTime();
    // 0 means that no tap was saved yet, so the very first one isn't taken for a return after a
    // long absence.
    if (saved.TapPlayTime != 0 && now - saved.TapPlayTime >= LongAbsence)
        InsertLevelGroup(LevelGroupType::PlayIntervalMoreThan72Hours);
    saved.TapPlayTime = now;
}

void InGameLevelSubSystem::PlayerPay(int cents) {
    // The higher limit must be asked first, since it meets the lower one too: 1999 cents give the
    // first group, 499 the second, 50 none.
    if (cents >= 999)
        InsertLevelGroup(LevelGroupType::SinglePayOver10Dollers);
    else if (cents >= 99)
        InsertLevelGroup(LevelGroupType::SinglePayOver99Cents);
}

void InGameLevelSubSystem::OnIapPaid(const BaseEvent& event) {
    const auto* paid = dynamic_cast<const IAPGetPaidEvent*>(&event);
    const PurchaseItem* item =
        paid ? IapDataConfigManager::Instance().GetPurchaseItem(paid->ProductID) : nullptr;
    // Rounded, because a price times 100 may come out just below whole cents. Cutting it off could
    // turn 999 into 998 and miss the higher group.
    if (item) PlayerPay(int(std::lround(item->priceInUSD * 100)));
}
