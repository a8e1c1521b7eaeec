/*
 * One constant table ties each prop to its board check, event, button, video, offer and use
 * counter, so callers can treat them alike through Props or FindProp.
 */
#include "tilegame/board/Props.h"

#include <algorithm>

#include "tilegame/board/M3GameEvents.h"
#include "tilegame/board/rules/M3Board.h"
#include "util/ConstDefine.h"

using enum ResourceId;

// The entry for going back has neither button nor video, so whoever walks the table has to check
// both for null.
static constexpr Prop props[] = {
    {.id = RESOURCE_ITEM_MATCH_ID,
     .hasWork = [](const M3Board& board) { return board.CanAutoMatch(); },
     .notice = M3GameEvent::M3_AUTO_MATCH,
     .button = "Root/RightBottomGroup/PropButton",
     .video = ConstDefine::InGameFreePropsRV,
     .lack = PackGroupPopupType::LackOfRemove,
     .count = &LevelRuntimeVO::UseMathBoostTimes},
    {.id = RESOURCE_ITEM_REFRESH_ID,
     .hasWork = [](const M3Board& board) { return board.CanShuffle(); },
     .notice = M3GameEvent::M3_REFRESH_CURR_LEVEL,
     .button = "Root/RightBottomGroup/ShuffleButton",
     .video = ConstDefine::InGameFreeShuffleRV,
     .lack = PackGroupPopupType::LackOfShuffle,
     .count = &LevelRuntimeVO::UseRefreshBoostTimes},
    {.id = RESOURCE_ITEM_BACK_ID,
     .hasWork = [](const M3Board& board) { return board.Banner().CanBackLast(); },
     .notice = M3GameEvent::M3_BACK_STEP,
     .button = nullptr,
     .video = nullptr,
     .lack = PackGroupPopupType::LackOfRemove,
     .count = &LevelRuntimeVO::UseRetreatBoostTimes},
};

std::span<const Prop> Props() { return props; }

const Prop* FindProp(int id) {
    // An id without an entry ends at the end of the table and gives null; otherwise the pointer
    // leads into the static table and stays valid.
    const auto found = std::ranges::find(props, ResourceId(id), &Prop::id);
    return found == std::end(props) ? nullptr : found;
}
