#pragma once

#include <vector>

#include "engine/objects/Callback.h"
#include "engine/system/Pending.h"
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

    // Gives the player what came with all letters, and shows it; false when there is nothing to see. Calls
    // back when he has seen it, or at once when there are none.
    bool TakeRoomLetters(Callback<> done = {});

    // ---- Letters of the server ----

    void RequestMailList() { Pending("MailModel::RequestMailList"); }
    // Whether it thanks him for something; and gives him what comes with that.
    bool HasMailClaimReward() const { return Pending("MailModel::HasMailClaimReward", false); }
    void ClaimMailClaimReward() { Pending("MailModel::ClaimMailClaimReward"); }

private:
    friend class Singleton<MailModel>;
};
