#include "ui/UIWindow.h"

namespace {

// A notice that always says the same.
class UINotice3Controller : public UIWindowController {
    void PrivateAwake() override {
        for (const char* button : {"Notice3/close", "Notice3/Button"}) BindWayOut(button);
    }
};
REGISTER_WINDOW(UINotice3Controller);

}  // namespace
