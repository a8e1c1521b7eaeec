// A level rush: a run of wins with a reward at the end of each phase.

#include "tilegame/progression/InGameLevelSubSystem.h"
#include "storage/records/StorageM3Game.h"
#include "storage/resources/UserData.h"
#include "tilegame/progression/LevelRushNews.h"
#include "tilegame/progression/M3ConfigManager.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"

// Called after each win. A running rush moves on by one; otherwise this win may begin a new one.
void InGameLevelSubSystem::CheckLevelRush() {
    StorageM3Game& saved = Saved();
    if (HasRunningLevelRush()) {
        const LevelRushDataJson* rush = GetCurLevelRushData();
        // The saved rush has no row in the configuration any more, so it can't go on.
        if (!rush) return EndCurLevelRush();
        // Stops at the full count and leaves the rush running: ShowLevelRush still has to give the
        // last rewards before it ends it.
        if (saved.CurrentLevelRushProgress < rush->FullCount()) saved.CurrentLevelRushProgress += 1;
        return;
    }
    // The limit keeps new rushes from beginning, but one that runs already goes on above.
    if (ReachMaxLimit()) return;
    const int key = M3ConfigManager::Instance().IsMatchALevelRush(GetPassedLevelCount());
    if (!key) return;
    DebugUtil::Log("New Level Rush {0} at {1} activate", key, GetPassedLevelCount());
    saved.CurrentLevelRushActive = key;
    saved.LastShowLevelRushProgress = 0;
    saved.CurrentLevelRushProgress = 1;  // The win that begins it counts.
}

bool InGameLevelSubSystem::HasRunningLevelRush() const { return Saved().CurrentLevelRushActive > 0; }

bool InGameLevelSubSystem::ShouldShowLevelRush() const {
    // There is something to show as long as the progress shown last lags behind the real one.
    return HasRunningLevelRush() && LastShowLevelRushProgress() < CurLevelRushProgress();
}

int InGameLevelSubSystem::CurLevelRushProgress() const { return Saved().CurrentLevelRushProgress; }

int InGameLevelSubSystem::LastShowLevelRushProgress() const { return Saved().LastShowLevelRushProgress; }

const LevelRushDataJson* InGameLevelSubSystem::GetCurLevelRushData() const {
    return HasRunningLevelRush()
               ? M3ConfigManager::Instance().GetLevelRushData(Saved().CurrentLevelRushActive)
               : nullptr;
}

std::optional<LevelRushNews> InGameLevelSubSystem::ShowLevelRush() {
    if (!HasRunningLevelRush()) return {};
    const LevelRushDataJson* rush = GetCurLevelRushData();
    if (!rush) return EndCurLevelRush(), std::nullopt;
    LevelRushNews news{.rush = *rush, .from = LastShowLevelRushProgress(), .to = CurLevelRushProgress()};
    // Several phases may have been completed since the last show, and each one is paid. From phase
    // 1 to 3 the loop runs for 1 and 2, and adds the bonuses of phases 2 and 3.
    for (int phase = rush->PhaseOf(news.from); phase < rush->PhaseOf(news.to); ++phase)
        news.rewards.push_back(GetLevelRushBonus(*rush, phase + 1));
    news.rewards = UserData::Instance().Give(news.rewards, {BiEventRovanti::ITEM_CHANGE_REASON_CAKETIME});
    // Moves the mark up to what has been paid, so that the next call doesn't give the same rewards
    // again.
    Saved().LastShowLevelRushProgress = news.to;
    // Comes last, since it sets the saved progress to 0; from and to were read before.
    if (news.to >= rush->FullCount()) EndCurLevelRush();
    return news;
}

void InGameLevelSubSystem::EndCurLevelRush() {
    StorageM3Game& saved = Saved();
    DebugUtil::Log("EndCurLevelRush {0}", saved.CurrentLevelRushActive.Get());
    // HasRunningLevelRush takes 0 as no rush. Both counts go back with it, so that nothing is left
    // over for the next one.
    saved.CurrentLevelRushActive = 0;
    saved.CurrentLevelRushProgress = 0;
    saved.LastShowLevelRushProgress = 0;
}

ResData InGameLevelSubSystem::GetLevelRushBonus(const LevelRushDataJson& rush, int phase) {
    const std::string* texts[] = {&rush.bonus1, &rush.bonus2, &rush.bonus3, &rush.bonus4};
    // Phases count from 1 and the array from 0, so this check has to come before the access below.
    // Other phases give an empty reward.
    if (phase < 1 || phase > 4) return {};
    const auto rewards = CommonUtils::ConvertString2CommonResData(*texts[phase - 1]);
    // Only the first reward in the text is used; a text without one gives an empty reward.
    return rewards.empty() ? ResData() : rewards.front();
}
