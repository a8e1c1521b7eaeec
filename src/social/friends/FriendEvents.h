#pragma once

#include <string>
#include <utility>
#include <vector>

#include "core/events/BaseEvent.h"

// What friends have done for each other. The first two come with each new list of their gifts.

class RefreshFriendMailEvent : public BaseEvent {
public:
    RefreshFriendMailEvent() : BaseEvent("REFRESH_FRIEND_MAIL") {}
};
class RefreshFacebookFriendsEvent : public BaseEvent {
public:
    RefreshFacebookFriendsEvent() : BaseEvent("REFRESH_FACEBOOK_FRIENDS") {}
};

// The player has sent these friends energy, or has asked them for some.
class SenttoFriendGiftEvent : public BaseEvent {
public:
    explicit SenttoFriendGiftEvent(std::vector<std::string> ids)
        : BaseEvent("SENTTO_FRIEND_GIFT"), FacebookIds(std::move(ids)) {}
    std::vector<std::string> FacebookIds;
};
class AskedforFriendGiftEvent : public BaseEvent {
public:
    explicit AskedforFriendGiftEvent(std::vector<std::string> ids)
        : BaseEvent("ASKEDFOR_FRIEND_GIFT"), FacebookIds(std::move(ids)) {}
    std::vector<std::string> FacebookIds;
};

// The player has taken what a friend had sent, or given what a friend had asked for.
class ClaimedFriendGiftEvent : public BaseEvent {
public:
    explicit ClaimedFriendGiftEvent(std::string id)
        : BaseEvent("CLAIMED_FRIEND_GIFT"), GiftId(std::move(id)) {}
    std::string GiftId;
};
class RepliedFriendGiftEvent : public BaseEvent {
public:
    explicit RepliedFriendGiftEvent(std::string id)
        : BaseEvent("REPLIED_FRIEND_GIFT"), GiftId(std::move(id)) {}
    std::string GiftId;
};
