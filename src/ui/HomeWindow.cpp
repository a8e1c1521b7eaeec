#include "ui/HomeWindow.h"

#include "deco/decorating/UIDecorationMainController.h"
#include "game/mainscreen/UIMainGroupController.h"
#include "ui/UIManager.h"

void HomeWindow::OnOpenWindow(const Args&) {
    UIMainGroupController::AnimHide();
    UIDecorationMainController::showAllBubbles(false);
}

// Another one below may still need the room.
void HomeWindow::OnCloseWindow(bool) {
    const auto* below = UIManager::Instance().GetOpenedWindow<HomeWindow>();
    if (!below || !below->IsWindowOpened()) {
        UIMainGroupController::TryAnimShow(this);
        UIDecorationMainController::UpdateBubbles();
    }
}
