#pragma once

#include "engine/system/Pending.h"
#include "framework/Manager.h"

// The announcements of the makers.
class NewEventModel : public Manager<NewEventModel> {
public:
    void GetUpdateInfo() { Pending("NewEventModel::GetUpdateInfo"); }
};
