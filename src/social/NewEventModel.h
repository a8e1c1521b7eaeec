#pragma once

#include "engine/system/Pending.h"
#include "framework/Manager.h"

// The announcements of the makers.
class NewEventModel : public Manager<NewEventModel> {
public:
    // Whether there is anything to show now, also to a player who wanted no more news today.
    bool HasCurAnnouncements() { return Pending("NewEventModel::HasCurAnnouncements", false); }
    void ShowAnnouncements() { Pending("NewEventModel::ShowAnnouncements"); }
    void GetUpdateInfo() { Pending("NewEventModel::GetUpdateInfo"); }
};
