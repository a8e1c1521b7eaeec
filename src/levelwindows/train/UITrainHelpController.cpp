/*
 * Hides the main screen's group while the help is open, and brings the player back to the train
 * when it is closed by its button.
 */
#include "game/mainscreen/UIMainGroupController.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIWindow.h"

namespace {

// Explains the train, and leads back to it.
class UITrainHelpController : public UIWindowController {
    void PrivateAwake() override {
        BindWayOut("Root/ButtonClose", Bound(this, [this] {
                       // The train is opened from the closing callback, which captures nothing of
                       // this window.
                       CloseWindowWithinUIMgr(
                           true, [] { UIManager::Instance().OpenWindow(UINameConst::UILevelTrain); });
                   }));
    }
    void OnOpenWindow(const Args&) override { UIMainGroupController::AnimHide(); }
    void OnCloseWindow(bool) override { UIMainGroupController::TryAnimShow(this); }
};
REGISTER_WINDOW(UITrainHelpController);

}  // namespace
