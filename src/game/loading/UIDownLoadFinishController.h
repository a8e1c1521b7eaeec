#pragma once

#include "ui/UIWindow.h"

// The room that the player has been waiting for is here. A tap takes him there.
class UIDownLoadFinishController : public UIWindowController {
public:
    static void Show(int room_id);
    void SetRoom(int room_id) { m_Room_ = room_id; }

private:
    void PrivateAwake() override;
    void OnOKClicked();

    int m_Room_ = 0;
};
