#pragma once

#include "framework/Manager.h"

// Shows that the game waits for a server or a shop: open before the request, close with every answer to it.
class WaitingManager : public Manager<WaitingManager> {
public:
    // When no answer comes for so many seconds, it closes by itself and calls back.
    void OpenWindow(float timeOut = 30, Callback<> timeout_cb = {});
    void CloseWindow();
};
