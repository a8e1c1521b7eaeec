#include "ui/popups/UITransitionController.h"

#include "engine/system/Pending.h"

void UITransitionController::Show(Callback<> covered, const std::string& path) {
    Pending("UITransitionController::Show");
    covered();
}

UITransitionController* UITransitionController::CurInstance() { return nullptr; }
void UITransitionController::TryClose(Callback<> opened) { Pending("UITransitionController::TryClose"); }
void UITransitionController::DownGradeCanvas() { Pending("UITransitionController::DownGradeCanvas"); }
void UITransitionController::UpGradeCanvas() { Pending("UITransitionController::UpGradeCanvas"); }
