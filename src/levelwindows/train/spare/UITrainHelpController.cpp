/*
 * Shows a help window whose way out closes it and hands the closing a callback that opens the
 * train window, so the player lands where he came from.
 */
#include "ui/HomeWindow.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIWindow.h"

namespace {

// Explains the train, and leads back to it.
class UITrainHelpController : public HomeWindow {
    void PrivateAwake() override {
        BindWayOut("Root/ButtonClose", Bound(this, [this] {
                       CloseWindowWithinUIMgr(
                           true, [] { UIManager::Instance().OpenWindow(UINameConst::UILevelTrain); });
                   }));
    }
};
REGISTER_WINDOW(UITrainHelpController);

}  // namespace
