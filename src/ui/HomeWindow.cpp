#include "ui/HomeWindow.h"

#include "deco/decorating/UIDecorationMainController.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "ui/UIManager.h"

void HomeWindow::OnOpenWindow(const Args&) {
    UIMainGroupController::AnimHide();
    UIDecorationMainController::showAllBubbles(false);
}

// Another window below may still need the room.
void HomeWindow::OnCloseWindow(bool) {
    if (UIManager::Instance().IsAnyOpen<HomeWindow>()) return;
    UIMainGroupController::TryAnimShow(this);
    UIDecorationMainController::UpdateBubbles();
}
