#pragma once

#include "engine/system/Pending.h"
#include "framework/Singleton.h"

// The mailbox: letters of the server and letters that rooms give.
class MailModel : public Singleton<MailModel> {
public:
    bool HasUnReadMail() { return Pending("MailModel::HasUnReadMail", false); }
    void ReadSavedNodeReward() { Pending("MailModel::ReadSavedNodeReward"); }

private:
    friend class Singleton<MailModel>;
};
