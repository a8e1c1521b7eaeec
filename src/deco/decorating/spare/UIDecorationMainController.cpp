/*
 * Puts a bubble on the open decorating window, clears its bubbles, or opens the settings. The two
 * for bubbles look the window up through Instance and do nothing without it; a new bubble also
 * needs its node in the current room.
 */
#include "deco/decorating/UIDecorationMainController.h"

#include "home/mainscreen/UIMainGroupController.h"
#include "home/rooms/RoomManager.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

void UIDecorationMainController::ShowNewBubble(int nodeId) {
    const Room* room = RoomManager::Instance().CurrentInRoom();
    const RoomNode* node = room ? room->FindNode(nodeId) : nullptr;
    if (auto* window = Instance(); window && node) window->ShowBubble(node->Config(), *room);
}

void UIDecorationMainController::clearBubbles() {
    auto* window = Instance();
    if (!window) return;
    // The map is the way to the scene objects, so they go before it is cleared; no entry is left
    // for a destroyed bubble.
    for (const auto& [id, bubble] : window->_uiBubbles_) bubble->GetSceneObject()->Destroy();
    window->_uiBubbles_.clear();
}

void UIDecorationMainController::onButtonSetting() {
    if (UIMainGroupController::ButtonClickEnable) UIManager::Instance().OpenWindow(UINameConst::Settings);
}
