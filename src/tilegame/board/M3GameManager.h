#pragma once

#include "engine/system/Pending.h"

// The board of the open level.
class M3GameManager {
public:
    // None outside the scene of a level.
    static M3GameManager* Instance() { return Pending("M3GameManager::Instance", nullptr); }

    bool StartCountDown = false;
    int FastCrashLeftTime() const { return 0; }
    void StartLevel(bool retry) {}
    void GameUpdate(float deltaTime) {}
};
