/*
 * Decides which level is played next and hands it to LevelDataModel. FillNextGameLevel gathers the
 * offer from the player's progress and the open events, and ChooseNextLevel picks from it without
 * touching any state.
 */
#include "util/CommonUtils.h"
#include "activity/ActivitySubSystem.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "tilegame/progression/NextLevel.h"
#include "util/DebugUtil.h"

NextLevel ChooseNextLevel(const LevelOffer& offer, bool withEvents) {
    // With events, the loop level replaces the main one only if eventsUseMainLevel is set; without
    // events it is enough that there is one.
    const bool goesRound = offer.loopLevel && (!withEvents || offer.eventsUseMainLevel);
    NextLevel next{goesRound ? *offer.loopLevel : offer.mainLevel};
    if (!withEvents) return next;
    // When several events want their own level, the last one gets it.
    for (const Activity* event : offer.events)
        if (event->Change2ActivityLevel()) next = {event->GetCurActivityLevelID(), event->Type};
    return next;
}

void CommonUtils::FillNextGameLevel(bool is_activity) {
    auto& level = LevelDataModel::Instance();
    auto& progression = InGameLevelSubSystem::Instance();
    const auto& activities = ActivitySubSystem::Instance();

    LevelOffer offer{.mainLevel = level.MaxUnlockedLevelId(),
                     .eventsUseMainLevel = activities.UseMainLevel()};
    // Left empty below the limit, which is how ChooseNextLevel knows that there is no loop level.
    if (progression.ReachMaxLimit()) offer.loopLevel = progression.GetMaxLimitLevel();
    if (activities.HasActivity()) offer.events = activities.GetOpeningActivities();

    const NextLevel next = ChooseNextLevel(offer, is_activity);
    // An empty loopLevel equals no id, so this is logged only at the limit.
    if (next.id == offer.loopLevel) DebugUtil::Log("get max loop level {0}", next.id);
    level.SetLevel(next.id, next.event);
    DebugUtil::Log("Going to play tile game level {0} of activity {1}", next.id, int(next.event));
}

void CommonUtils::FillLevelTrainChallenge(int day_index, int level_id, int play_state) {
    auto& level = LevelDataModel::Instance();
    level.SetLevel(level_id, ActivityType::ActivityNone, ChallengeType::TrainChallenge);
    level.LevelTrainDayIndex = day_index;
    level.LevelSubParam = play_state;
}
