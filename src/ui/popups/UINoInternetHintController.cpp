/*
 * Shows a title and a text until one of two buttons closes the window, and keeps the home's
 * buttons away in between.
 */
#include "ui/popups/UINoInternetHintController.h"

#include "home/mainscreen/UIMainGroupController.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

REGISTER_WINDOW(UINoInternetHintController);

}  // namespace

UINoInternetHintController* UINoInternetHintController::Show(const std::string& title,
                                                             const std::string& content) {
    auto* hint = UIManager::Instance().OpenWindow<UINoInternetHintController>(UINameConst::UINoInternetHint);
    // The caller gets the null pointer too, and has to check it before using the hint.
    if (hint) hint->SetContent(title, content);
    return hint;
}

void UINoInternetHintController::SetContent(const std::string& title, const std::string& content) {
    SetText("Root/TitleText", title);
    SetText("Root/TextHint", content);
}

void UINoInternetHintController::PrivateAwake() {
    for (const char* button : {"Root/ButtonOk", "Root/ButtonClose"}) BindWayOut(button);
}

// Hiding and showing hang on the window's opening and closing, not on its buttons, so the two stay
// paired.
void UINoInternetHintController::OnOpenWindow(const Args&) { UIMainGroupController::AnimHide(); }
void UINoInternetHintController::OnCloseWindow(bool) { UIMainGroupController::TryAnimShow(); }
