#include "ui/UIWindow.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

namespace {

// Tells the player who has won every level that more are on their way, and leads him on to those he knows.
class UIComingSoonController : public UIWindowController {
    void PrivateAwake() override {
        BindWayOut("Root/OkButton", Bound(this, [this] { CloseWindowWithinUIMgr(true, goOn_); }));
        if (SceneObject* left = GetItem("Root/Middle/Person1"))
            CommonUtils::CreateSpineNpcAt(*left, ConstDefine::HostNpcID, "happy", false);
        if (SceneObject* right = GetItem("Root/Middle/Person2"))
            CommonUtils::CreateSpineNpcAt(*right, ConstDefine::NeighbourNpcID, "idle", false);
    }
    void OnOpenWindow(const Args& objs) override { goOn_ = objs.Get(0, Callback<>()); }

    Callback<> goOn_;
};
REGISTER_WINDOW(UIComingSoonController);

}  // namespace
