// The level that is being played.

#include <memory>

#include "core/events/EventDispatcher.h"
#include "debug/options/DebugOptions.h"
#include "engine/system/Program.h"
#include "levelwindows/hud/UIGameMainController.h"
#include "levelwindows/revive/SecondChance.h"
#include "tilegame/board/M3GameEvents.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/DebugSwitches.h"

namespace {

// Puts the running level's values and actions on the debug panel. Planks, the debug time and the
// chest switch are edited in place, while the actions reach the level through an event, its
// controller or its data model. Playing the same deal again goes through DebugSwitches, where the
// last deal becomes the next one, and adding a plank ends in that same replay.
int planks = 2;  // The hits that the next plank takes.

void TakeBack() {
    auto data = std::make_shared<EventData>();
    data->Integer = 1;
    EventDispatcher::Instance().DispatchEvent(M3GameEvent::M3_BACK_STEP, data);
}

void Shuffle() {
    // Without a controller there is no board to shuffle, and the press does nothing.
    if (auto* display = UIGameMainController::Instance()) display->ShuffleDirectly();
}

void PlaySameAgain() {
    UIManager::Instance().CloseWindow(UINameConst::UIResurrect, true);
    // The last deal has to be handed on before Retry begins the level.
    DebugSwitches::NextDeal = DebugSwitches::LastDeal;
    SecondChance::Retry();
}

// Planks sit there before the first tile, so the level begins once more.
void AddPlank() {
    constexpr std::size_t most = 3;
    if (DebugSwitches::BannerBlocks.size() >= most) throw UsageError("no more planks have room");
    // The panel can set planks to another number, so the range is checked here, at use. Both
    // checks come before the push, so a refused press changes neither the list nor the level.
    if (planks < 1 || planks > 3) throw UsageError("a plank takes one to three hits");
    DebugSwitches::BannerBlocks.push_back(planks);
    PlaySameAgain();
}

constexpr int both = DebugOption::InLevel | DebugOption::Hides;

const DebugOption options[] = {
    {"BlockCount", "阻挡次数", DebugOption::Number(planks)},
    {"DebugTime", "倒计时秒数", DebugOption::Number(DebugSwitches::sDebugTime)},
    {"MatchTriggerChest", "道具是否激发障碍栏箱子",
     DebugOption::Toggle(DebugSwitches::DebugMatchTriggerTreasure)},
    {"GameVictory", "直接胜利", [] { LevelDataModel::Instance().GameVictory(); }, both},
    {"GameFail", "直接失败", [] { LevelDataModel::Instance().GameResurrect(); }, both},
    {"GameBack", "回退一步", TakeBack, both},
    {"ShuffleDirectly", "直接洗牌", Shuffle, both},
    {"ReopenSame", "原样重开", PlaySameAgain, both},
    {"AddBannerBlock3", "增加消除阻挡", AddPlank, both},
};
const DebugOptions level("局内3消 Level", options);

}  // namespace
