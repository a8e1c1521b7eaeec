#include "social/account/SaveProgressController.h"
#include "social/friends/InviteBackgroundController.h"
#include "ui/HomeWindow.h"

namespace {

// Invites a guest to sign in: only then he can see his friends.
class FBLoginFirstController : public HomeWindow {
    void PrivateAwake() override {
        BindWayOut("FBLoginFirst/LaterButton");
        BindEvent("FBLoginFirst/FirstButton", Bound(this, &FBLoginFirstController::SignIn));
    }

    void SignIn() {
        SaveProgressController::BindFacebook(*this, Bound(this, [this] {
            CloseWindowWithinUIMgr(
                true, [] { InviteBackgroundController::Open(InviteBackgroundController::Send); });
        }));
    }
};
REGISTER_WINDOW(FBLoginFirstController);

}  // namespace
