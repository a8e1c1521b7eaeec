#include "activity/events/RoomActivity.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "ui/HomeWindow.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

// Windows that several events have. Each one's template gives them its dress.

namespace {

// Everything in the event's room is the player's. A tap anywhere leads back there, once he has seen it.
class RoomDoneWindow : public HomeWindow {
    void PrivateAwake() override {
        BindWayOut("", Bound(this, [this] {
                       if (canClick_) CloseWindowWithinUIMgr(true);
                   }));
    }
    void OnAppearAnimFinished() override { canClick_ = true; }

    bool canClick_ = false;
};
class UIThanksGivingFinishRoomController : public RoomDoneWindow {};
class UIChristmasFinishRoomController : public RoomDoneWindow {};
class UIValentineDayFinishRoomController : public RoomDoneWindow {};
class UIEasterFinishRoomController : public RoomDoneWindow {};
REGISTER_WINDOW(UIThanksGivingFinishRoomController);
REGISTER_WINDOW(UIChristmasFinishRoomController);
REGISTER_WINDOW(UIValentineDayFinishRoomController);
REGISTER_WINDOW(UIEasterFinishRoomController);

// The event has begun, and invites the player.
class InvitationWindow : public HomeWindow {
    void PrivateAwake() override {
        BindWayOut("Root/CloseButton");
        BindEvent("Root/OKButton", Bound(this, &InvitationWindow::Accept));
    }
    void OnOpenWindow(const Args&) override {
        event_ = RoomActivity::Of(*this);
        if (event_) RoomEvent::Tell(event_->event.invited);
    }
    void Accept() {
        if (event_) RoomEvent::Tell(event_->event.accepted);
        CloseWindowWithinUIMgr(true, [event = event_] {
            if (event) event->EnterRoom();
        });
    }

    Ref<RoomActivity> event_;
};
class UIChristmasBeginController : public InvitationWindow {};
class UIValentineDayBeginController : public InvitationWindow {};
REGISTER_WINDOW(UIChristmasBeginController);
REGISTER_WINDOW(UIValentineDayBeginController);

// A player who lacks the event's currency earns more in a level, and comes back into the room from there.
class EarnMoreWindow : public HomeWindow {
    void PrivateAwake() override {
        BindWayOut("Root/CloseButton");
        BindEvent("Root/ConfirmButton",
                  Bound(this, [this] { CloseWindowWithinUIMgr(true, UIMainGroupController::PlayGame); }));
        if (SceneObject* person = GetItem("Root/Middle/Person/Person"))
            CommonUtils::CreateSpineNpcAt(*person, ConstDefine::NeighbourNpcID, "idle", false);
    }
};
class UIThanksGivingMsgBoxWithTextureController : public EarnMoreWindow {};
class UIValentineNoDiamondController : public EarnMoreWindow {};
REGISTER_WINDOW(UIThanksGivingMsgBoxWithTextureController);
REGISTER_WINDOW(UIValentineNoDiamondController);

}  // namespace
