/*
 * Opens the sign-in window, ties each face to a member's id, and hands the choice, or an empty id,
 * to whoever asked.
 */
#include "standins/UISignInController.h"

#include <utility>

#include "standins/formats/LocalMembers.h"
#include "ui/UIManager.h"

namespace {

REGISTER_WINDOW(UISignInController);

}  // namespace

bool UISignInController::Ask(Callback<const std::string&> answered) {
    auto* window = UIManager::Instance().OpenTovelingWindow<UISignInController>(
        "Common/UISignIn", UIWindowLayer::Waiting, UIWindowType::PopupTip);
    if (!window) return false;
    // If the window was open already, the earlier question ends as if the player had left.
    std::exchange(window->answered_, std::move(answered))("");
    return true;
}

void UISignInController::PrivateAwake() {
    BindWayOut("Root/BtnClose", Bound(this, [this] { Leave(""); }));
    for (const LocalMember& member : localMembers)
        BindEvent(std::string("Root/Faces/") + member.face,
                  Bound(this, [this, id = std::string(member.id)] { Leave(id); }));
}

void UISignInController::Leave(const std::string& id) {
    // Taking the callback out first leaves OnCloseWindow none to call, so the question isn't
    // answered twice.
    CloseWindowWithinUIMgr(true, [answered = std::exchange(answered_, {}), id] { answered(id); });
}

// The window can also be taken away, with the scene that it lies over.
void UISignInController::OnCloseWindow(bool) { std::exchange(answered_, {})(""); }
