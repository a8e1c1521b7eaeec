#pragma once

#include "engine/system/Pending.h"
#include "framework/Manager.h"

// Keeps the player's progress and brings it to the disk.
class StorageManager : public Manager<StorageManager> {
public:
    // The saved record of this class; none before the save was read.
    template <class Record>
    Record* GetStorage() {
        return Pending("StorageManager::GetStorage", nullptr);
    }
    // Writes everything now.
    void SaveToLocal() { Pending("StorageManager::SaveToLocal"); }
};
