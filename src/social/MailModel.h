#pragma once

#include <vector>

#include "engine/objects/Callback.h"
#include "framework/Singleton.h"
#include "home/tables/RoomRewardMail.h"

struct RoomRewardJson;

// The mailbox. It holds the letters that rooms give; those of the server will join them. A letter stays, also
// across restarts, until the player has what came with it.
class MailModel : public Singleton<MailModel> {
public:
    bool HasUnReadMail() const { return !MailList().empty(); }
    // In the order in which they came.
    std::vector<RoomRewardMail> MailList() const;
    void SendRoomNodeRewardMail(const std::vector<const RoomRewardJson*>& rows);
    void RemoveMail(const RoomRewardMail& mail);

    // Gives the player what came with all letters, and shows it. Calls back when he has seen it, or at once
    // when there are none.
    void TakeRoomLetters(Callback<> done = {});

private:
    friend class Singleton<MailModel>;
};
