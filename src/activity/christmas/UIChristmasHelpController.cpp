#include "ui/HomeWindow.h"

namespace {

// How the cabin is furnished.
class UIChristmasHelpController : public HomeWindow {
    void PrivateAwake() override { BindWayOut("Root/ButtonClose"); }
};
REGISTER_WINDOW(UIChristmasHelpController);

}  // namespace
