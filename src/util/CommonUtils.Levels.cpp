/*
 * Writes into the shared LevelDataModel which level is played next and for what: the main line, an
 * activity or the train challenge. Both functions overwrite the activity and challenge types, so
 * nothing of these remains from the level before.
 */
#include "activity/ActivitySubSystem.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"

void CommonUtils::FillNextGameLevel(bool is_activity) {
    auto& level = LevelDataModel::Instance();
    auto& progression = InGameLevelSubSystem::Instance();
    auto& activities = ActivitySubSystem::Instance();

    // At the limit, the progression's own level replaces the highest unlocked one. For an activity
    // this holds only if activities use the main level.
    if (progression.ReachMaxLimit() && (!is_activity || activities.UseMainLevel())) {
        level.SetLevel(progression.GetMaxLimitLevel());
        DebugUtil::Log("get max loop level {0}", level.CurrLevelID());
    } else {
        level.SetLevel(level.MaxUnlockedLevelId());
    }
    level.LevelActivityType = ActivityType::ActivityNone;
    level.LevelChallengeType = ChallengeType::Normal;
    DebugUtil::Log("Going to play tile game level {0}", level.CurrLevelID());

    // The main level is already filled in by now, so it stands when no activity replaces it below.
    if (!is_activity || !activities.HasActivity()) return;
    // When several events want their own level, the last one gets it.
    for (const Activity* activity : activities.GetOpeningActivities()) {
        if (!activity->Change2ActivityLevel()) continue;
        level.SetLevel(activity->GetCurActivityLevelID());
        level.LevelActivityType = activity->Type;
        DebugUtil::Log("Change 2 Activity {0} Level {1}", int(activity->Type), level.CurrLevelID());
    }
}

void CommonUtils::FillLevelTrainChallenge(int day_index, int level_id, int play_state) {
    auto& level = LevelDataModel::Instance();
    level.LevelActivityType = ActivityType::ActivityNone;
    level.LevelChallengeType = ChallengeType::TrainChallenge;
    level.LevelTrainDayIndex = day_index;
    level.LevelSubParam = play_state;
    level.SetLevel(level_id);
}
