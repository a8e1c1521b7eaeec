#pragma once

#include "engine/system/Pending.h"
#include "framework/Manager.h"

// Keeps the player's progress and brings it to the disk.
class StorageManager : public Manager<StorageManager> {
public:
    // Writes everything now.
    void SaveToLocal() { Pending("StorageManager::SaveToLocal"); }
};
