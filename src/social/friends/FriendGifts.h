#pragma once

#include <map>
#include <memory>
#include <string>

#include "network/account/FacebookManager.h"
#include "protocol/gift.pb.h"

// A friend who plays, too, and his place among them.
struct FacebookFriend {
    FacebookFriendInfoModel Info;
    int Order = 0;
};

// What the server's list of gifts means for one player today.
struct FriendGifts {
    using Friends = std::map<std::string, std::shared_ptr<const FacebookFriend>>;  // By their ids.
    // Energy that a friend has sent, or his wish for some.
    struct Waiting {
        QuorraKit::Network::API::Protocol::Gift Gift;
        int Order = 0;
        bool IsWish() const { return Gift.gift_status() == QuorraKit::Network::API::Protocol::ASKED; }
    };

    FriendGifts() = default;
    FriendGifts(const QuorraKit::Network::API::Protocol::SListGifts& list, const std::string& me,
                const Friends& friends);

    Friends sendingTo, askingFor;  // Each friend once a day.
    std::map<std::string, Waiting> waiting;
};
