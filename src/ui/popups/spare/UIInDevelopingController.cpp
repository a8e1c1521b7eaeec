#include "ui/UIWindow.h"

namespace {

// Tells the player that this corner of the game is still being built.
class UIInDevelopingController : public UIWindowController {
    void PrivateAwake() override {
        BindWayOut("BtnClose", Bound(this, [this] { CloseWindowWithinUIMgr(true); }));
    }
};
REGISTER_WINDOW(UIInDevelopingController);

}  // namespace
