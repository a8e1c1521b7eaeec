/*
 * Hangs the owner of the open story window under the guide root; does nothing while none is open.
 */
#include "deco/story/UIStoryController.h"

#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"

void UIStoryController::SwitchToGuideRootParent() {
    const UIWindow* scene = UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIStory);
    if (scene) scene->Owner().SetParent(UIRoot::Instance().guideRoot.Get(), false);
}
