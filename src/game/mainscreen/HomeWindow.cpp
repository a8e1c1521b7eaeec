#include "game/mainscreen/HomeWindow.h"

#include "deco/decorating/UIDecorationMainController.h"
#include "game/mainscreen/UIMainGroupController.h"

void HomeWindow::OnOpenWindow(const Args&) {
    UIMainGroupController::AnimHide();
    UIDecorationMainController::showAllBubbles(false);
}

void HomeWindow::OnCloseWindow(bool) {
    UIMainGroupController::TryAnimShow(this);
    UIDecorationMainController::UpdateBubbles();
}
