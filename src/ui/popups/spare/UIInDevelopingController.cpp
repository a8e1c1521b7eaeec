#include "ui/UIWindow.h"

namespace {

// Tells the player that this corner of the game is still being built.
class UIInDevelopingController : public UIWindowController {
    void PrivateAwake() override { BindWayOut("BtnClose"); }
};
REGISTER_WINDOW(UIInDevelopingController);

}  // namespace
