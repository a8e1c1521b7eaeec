#include "ui/UIWindow.h"
#include "util/CommonUtils.h"

namespace {

// Tells the player who has won every level that more are on their way.
class UIComingSoonController : public UIWindowController {
    void PrivateAwake() override {
        BindWayOut("Root/OkButton", Bound(this, [this] { CloseWindowWithinUIMgr(true); }));
        if (SceneObject* left = GetItem("Root/Middle/Person1"))
            CommonUtils::CreateSpineNpcAt(*left, 1, "happy", false);
        if (SceneObject* right = GetItem("Root/Middle/Person2"))
            CommonUtils::CreateSpineNpcAt(*right, 3, "idle", false);
    }
};
REGISTER_WINDOW(UIComingSoonController);

}  // namespace
