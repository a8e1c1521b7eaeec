#pragma once

#include <memory>
#include <vector>

#include "engine/objects/Callback.h"
#include "engine/system/Pending.h"
#include "framework/Singleton.h"

class MailData;
class RoomRewardMail;
struct RoomRewardJson;

// The mailbox. It holds the letters that rooms give; those of the server will join them. A letter stays, also
// across restarts, until the player has what came with it.
class MailModel : public Singleton<MailModel> {
public:
    using Letter = std::shared_ptr<const MailData>;

    bool HasUnReadMail() const { return !MailList().empty(); }
    // In the order in which they came.
    std::vector<Letter> MailList() const;
    void SendRoomNodeRewardMail(const std::vector<const RoomRewardJson*>& rows);
    // Gives the player what came with a letter. One of the two hears of it: he has it, or the letter stays.
    void ClaimMail(const Letter& mail, Callback<> taken, Callback<> refused);

    // ---- Letters of the server ----

    void RequestMailList() { Pending("MailModel::RequestMailList"); }
    // Whether it thanks him for something; and gives him what comes with that.
    bool HasMailClaimReward() const { return Pending("MailModel::HasMailClaimReward", false); }
    void ClaimMailClaimReward() { Pending("MailModel::ClaimMailClaimReward"); }

private:
    friend class Singleton<MailModel>;

    static bool TakeRoomLetter(const RoomRewardMail& mail);
};
