/*
 * Hides the main screen and its bubbles when a window that needs room opens, and tries to bring
 * them back when one closes.
 */
#include "ui/HomeWindow.h"

#include "deco/decorating/UIDecorationMainController.h"
#include "home/mainscreen/UIMainGroupController.h"

void HomeWindow::AfterOpen() {
    if (!NeedsRoom()) return;
    UIMainGroupController::AnimHide();
    UIDecorationMainController::showAllBubbles(false);
}

void HomeWindow::AfterClose() {
    if (UIMainGroupController::TryAnimShow()) UIDecorationMainController::UpdateBubbles();
}
