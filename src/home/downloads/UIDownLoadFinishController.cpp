/*
 * Keeps the number of a room that has arrived until the home can announce it, then offers to take
 * the player there. Show stores the number and calls ExternalCheck; ShowArrived takes it out again
 * and opens the window with it.
 */
#include "home/downloads/UIDownLoadFinishController.h"

#include "home/rooms/RoomManager.h"
#include "home/visit/StateInHome.h"
#include "scenes/ClientMgr.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

REGISTER_WINDOW(UIDownLoadFinishController);

}  // namespace

void UIDownLoadFinishController::Show(int room_id) {
    arrivedRoom_ = room_id;
    StateInHome::Instance().ExternalCheck();
}

bool UIDownLoadFinishController::ShowArrived() {
    // The exchange clears the number before the tests below, so one Show leads to one announcement
    // at most.
    const int room = std::exchange(arrivedRoom_, 0);
    if (room == 0 || room == RoomManager::Instance().CurrentInOrMaxUnlockedRoomId()) return false;
    auto* notice =
        UIManager::Instance().OpenWindow<UIDownLoadFinishController>(UINameConst::UIDownLoadFinish);
    if (notice) notice->SetRoom(room);
    return notice;
}

void UIDownLoadFinishController::PrivateAwake() {
    BindEvent("Root/ButtonOk", Bound(this, &UIDownLoadFinishController::OnOKClicked));
    BindWayOut("Root/ButtonClose");
}

void UIDownLoadFinishController::OnOKClicked() {
    // The callback holds its own copy of the room number and so needs nothing from this
    // controller.
    CloseWindowWithinUIMgr(
        true, [room = m_Room_] { ClientMgr::Instance().BeforeEnterWorld({.DestRoomID = room}); });
}
