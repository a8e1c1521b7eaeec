#pragma once

#include "engine/system/Pending.h"
#include "framework/Singleton.h"

// The order in which the home's pop-ups come.
class ConflictDialogManager : public Singleton<ConflictDialogManager> {
public:
    void InitConfigs() { Pending("ConflictDialogManager::InitConfigs"); }

private:
    friend class Singleton<ConflictDialogManager>;
};
