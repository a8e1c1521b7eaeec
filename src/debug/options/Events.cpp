// The seasons' events: the first day of each, and what chance gives there.

#include <fmt/format.h>

#include <algorithm>
#include <vector>

#include "activity/ActivitySubSystem.h"
#include "activity/ActivityType.h"
#include "activity/easter/ActivityEaster2022.h"
#include "activity/easter/UIEasterSmashEggController.h"
#include "ads/AdDataConfigManager.h"
#include "debug/Shortcuts.h"
#include "debug/options/DebugOptions.h"
#include "engine/system/Program.h"
#include "engine/time/Clock.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/ResData.h"
#include "storage/resources/Reward.h"
#include "storage/resources/UserData.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/CommonUtils.h"
#include "util/DebugSwitches.h"
#include "util/DebugUtil.h"
#include "util/formats/TableDate.h"

namespace {

// Its next opening, or the running one, for a player who has won enough and hasn't seen it.
DebugOption::Action Begin(ActivityType type) {
    // The table is searched at the click and not in Begin itself, which already runs while the
    // options are being built at the start of the program.
    return [type] {
        const auto& schedule = AdDataConfigManager::Instance().table.activitycontrol;
        // The first row of this event counts, if there are several.
        const auto found = std::ranges::find(schedule, int(type), &ActivityControlDataJson::activity);
        if (found == schedule.end())
            throw UsageError(fmt::format("no day is planned for event {}", int(type)));
        // A copy, because the years are filled into its times and the loaded table has to stay as
        // it is.
        ActivityControlDataJson row = *found;
        FillYears(row.open_time, row.end_time, TableDate::Of(DateTime::Now()));
        Clock::SetWallTime(Shortcuts::ReadMoment(row.open_time));
        // Wins are only ever raised: if the event opens at 30, a player with 12 gets 30, and one
        // with 45 keeps his 45.
        if (InGameLevelSubSystem::Instance().GetPassedLevelCount() < row.open_level)
            Shortcuts::SetWins(row.open_level);
        // The stored state of this event goes, so that it counts as not yet opened.
        StorageManager::Instance().GetStorage<StorageMain>()->ActivityData.ActivityOpenStates.Remove(
            int(type));
        // Comes last, when the clock, the wins and the saved state are all in place for the new
        // beginning.
        Shortcuts::BeginAnew();
    };
}

// Opens the reward window by itself, with rewards made up here. This function doesn't give them to
// the player; the callback only writes a line into the log.
void EndTrain() {
    const std::vector<ResData> rewards = CommonUtils::ConvertString2CommonResData("101,20#201,20");
    UIManager::Instance().OpenWindow(UINameConst::UITrainGetReward,
                                     Args{rewards, Callback<>([] { DebugUtil::Log("Finished"); })});
}

void SmashEggs() {
    // Asked before anything is given, so that a refused click leaves the player's stock unchanged.
    if (!ActivitySubSystem::Instance().GetActivity<ActivityEaster2022>()) throw UsageError("it isn't Easter");
    // The eggs have to be there before the window opens, so that there is something to smash. They
    // are booked under the debug reason.
    UserData::Instance().Give({RewardOf(ResourceId::EasterEgg, 4)},
                              {BiEventRovanti::ITEM_CHANGE_REASON_DEBUG});
    UIEasterSmashEggController::Show({});
}

constexpr int hides = DebugOption::Hides;

// Begin runs once per row while this table is built, and what it returns runs at each click. The
// switches are bound by reference, so writing the option changes the very variable in
// DebugSwitches.
const DebugOption options[] = {
    {"SummerBeach", "夏日海滩", Begin(ActivityType::SummerBeach), hides},
    {"ThanksGiving", "感恩节", Begin(ActivityType::ThanksGiving2021), hides},
    {"Christmas", "圣诞节", Begin(ActivityType::Christmas2021), hides},
    {"Valentine", "情人节", Begin(ActivityType::Valentine2022), hides},
    {"Easter", "复活节", Begin(ActivityType::Easter2022), hides},
    {"DebugThanksGivingSlotHit", "感恩节是否必中大奖",
     DebugOption::Toggle(DebugSwitches::DebugThanksGivingSlotHit)},
    {"DebugThanksGivingSlotToFur", "复活节是否必出家具",
     DebugOption::Number(DebugSwitches::DebugThanksGivingSlotToFur)},
    {"DebugEasterEgg", "调试复活节开蛋", SmashEggs, hides},
    {"SummerBeachWarm", "测试火车结束", EndTrain, hides},
};
const DebugOptions events("活动 Activity", options);

}  // namespace
