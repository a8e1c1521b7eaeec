// What lies over a room while the player furnishes it.

#include "debug/options/DebugOptions.h"
#include "deco/decorating/UIDecorationMainController.h"
#include "deco/story/UIBlueprintController.h"
#include "deco/story/UIStoryController.h"

namespace {

// Typed in by one option and used by another: BubbleNodeID has to be written before ShowNewBubble
// is clicked, or the bubble is asked for node 0.
int node = 0, blueprint = 0;

// BlueprintRoom keeps its number in blueprint as well as handing it on, so that the panel can show
// what was typed last. Toggle and Number made from a variable write straight into it.
const DebugOption options[] = {
    {"UseDrag", "拖动家具购买（下次回家生效）", DebugOption::Toggle(UINodePurcharsePanel::m_UseDrag)},
    {"BubbleNodeID", "气泡的挂点ID", DebugOption::Number(node)},
    {"ShowNewBubble", "显示挂点气泡", [] { UIDecorationMainController::ShowNewBubble(node); },
     DebugOption::InRoom | DebugOption::Hides},
    {"ClearBubbles", "清除所有气泡", UIDecorationMainController::clearBubbles,
     DebugOption::InRoom | DebugOption::Hides},
    {"OpenSettings", "打开设置", UIDecorationMainController::onButtonSetting, DebugOption::Hides},
    {"BlueprintRoom", "下次显示蓝图的房间",
     DebugOption::Number([] { return blueprint; },
                         [](int room) { UIBlueprintController::SetBlueprintRoom(blueprint = room); })},
    {"LiftStory", "剧情移到引导层", UIStoryController::SwitchToGuideRootParent, DebugOption::Hides},
};
const DebugOptions decorating("装修 Decorating", options);

}  // namespace
