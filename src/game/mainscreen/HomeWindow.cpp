/*
 * Clears the main group and the bubbles away while a window is open and brings them back when it
 * closes.
 */
#include "game/mainscreen/HomeWindow.h"

#include <utility>

#include "deco/decorating/UIDecorationMainController.h"
#include "game/home/StateInHome.h"
#include "game/mainscreen/UIMainGroupController.h"

void HomeWindow::OnOpenWindow(const Args&) {
    UIMainGroupController::AnimHide();
    UIDecorationMainController::showAllBubbles(false);
}

void HomeWindow::OnCloseWindow(bool) {
    UIMainGroupController::TryAnimShow(this);
    UIDecorationMainController::UpdateBubbles();
    if (isPopUp_) StateInHome::Instance().ExternalCheck();
}

void HomeWindow::LeaveThen(Callback<> next) {
    // Has to come before the closing, where OnCloseWindow reads it and would call ExternalCheck.
    isPopUp_ = false;
    CloseWindowWithinUIMgr(true, std::move(next));
}
