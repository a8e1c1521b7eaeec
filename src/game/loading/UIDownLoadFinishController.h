#pragma once

#include "ui/UIWindow.h"

// The room that the player has been waiting for is here. A tap takes him there.
class UIDownLoadFinishController : public UIWindowController {
public:
    // While something else has him, he hears of it at his next visit to the home.
    static void Show(int room_id);
    // What he has missed; nothing when he has found his way there by himself.
    static bool ShowMissed();
    void SetRoom(int room_id) { m_Room_ = room_id; }

private:
    void PrivateAwake() override;
    void OnOKClicked();

    inline static int missedRoom_ = 0;
    int m_Room_ = 0;
};
