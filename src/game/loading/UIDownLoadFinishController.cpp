/*
 * Opens a notice for one room and, when it is confirmed, closes the notice and sends the player to
 * that room.
 */
#include "game/loading/UIDownLoadFinishController.h"

#include "game/scenes/ClientMgr.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

REGISTER_WINDOW(UIDownLoadFinishController);

}  // namespace

void UIDownLoadFinishController::Show(int room_id) {
    UIWindow* window = UIManager::Instance().OpenWindow(UINameConst::UIDownLoadFinish);
    // Without a window of this class there is nothing to give the room to.
    if (auto* notice = dynamic_cast<UIDownLoadFinishController*>(window)) notice->SetRoom(room_id);
}

void UIDownLoadFinishController::PrivateAwake() {
    BindEvent("Root/ButtonOk", Bound(this, &UIDownLoadFinishController::OnOKClicked));
    BindWayOut("Root/ButtonClose", Bound(this, [this] { CloseWindowWithinUIMgr(true); }));
}

void UIDownLoadFinishController::OnOKClicked() {
    // The room is copied, so the callback needs nothing of a window that has closed.
    CloseWindowWithinUIMgr(true, [room = m_Room_] {
        const auto trip = std::make_shared<EnterWorldParm>();
        trip->DestRoomID = room;
        ClientMgr::Instance().BeforeEnterWorld(trip);
    });
}
