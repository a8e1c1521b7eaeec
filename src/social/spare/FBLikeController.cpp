#include "ads/AdLogicManager.h"
#include "engine/system/Machine.h"
#include "social/friends/FBModel.h"
#include "ui/Global.h"
#include "ui/HomeWindow.h"
#include "ui/UIManager.h"
#include "ui/popups/spare/WaitingManager.h"

namespace {

// Asks those who have signed in to look at the makers' own page, for nothing but thanks. UILikeUsController
// asks everybody else.
class FBLikeController : public HomeWindow {
    void PrivateAwake() override {
        BindWayOut("FBLoginFirst/LaterButton");
        BindEvent("FBLoginFirst/FirstButton", Bound(this, &FBLikeController::OnLike));
    }

    void OnLike() {
        AdLogicManager::Instance().SetSpecialOrder();
        Machine::OpenAddress(Global::OwnPage());
        Start(PopSendUnlimitEnegry());
    }

    // The game may stand still behind the page that the player looks at.
    Routine PopSendUnlimitEnegry() {
        WaitingManager::Instance().OpenWindow(2);
        co_await RealSeconds(2);
        CloseWindowWithinUIMgr(true, [] {
            FBModel::Instance().LikeUs();
            UIManager::Instance().OpenTovelingWindow("Common/RewardNWInfinityEnergy");
        });
    }
};
REGISTER_WINDOW(FBLikeController);

}  // namespace
