#pragma once

#include "ui/UIWindow.h"

// The room that the player has been waiting for is here. A tap takes him there.
class UIDownLoadFinishController : public UIWindowController {
public:
    // The player hears of it when its turn comes: at home, as soon as nothing else has him.
    static void Show(int room_id);
    // Its turn has come. Nothing when the player has found his way there by himself.
    static bool ShowArrived();
    void SetRoom(int room_id) { m_Room_ = room_id; }

private:
    void PrivateAwake() override;
    void OnOKClicked();

    inline static int arrivedRoom_ = 0;
    int m_Room_ = 0;
};
