#pragma once

#include <string>

#include "engine/objects/Callback.h"
#include "framework/Manager.h"
#include "protocol/user_complain.pb.h"

// The player's talk with the support. The game's server keeps it; here is what he is writing.
class ContactUsModel : public Manager<ContactUsModel> {
public:
    using Message = QuorraKit::Network::API::Protocol::UserComplainMessage;
    using Messages = QuorraKit::Network::API::Protocol::SListUserComplainMessage;

    // Whether there is somebody to write to.
    static bool HasSupport();
    // Asks whether there is an unread answer; the red dot "menu.set.contact_us" tells of it.
    void CheckAnswer();

    // Each of these calls back once.
    void GetMessageList(Callback<const Messages&> answered, Callback<> failed);
    void SenMyMessage(const std::string& text, Callback<const Message&> sent, Callback<> failed);

    std::string Draft;  // What the player has written and not sent, also when he comes back to it later.

    void InitImmediately() override;

private:
    static Message Write(const std::string& text);

    // The last one whose arrival nobody has confirmed. Sent again, it is the same to the server, which keeps
    // it once.
    Message unconfirmed_;
};
