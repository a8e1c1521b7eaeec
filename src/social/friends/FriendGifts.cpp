/*
 * Starts with all friends open to sending and asking, strikes off those whom today's gifts already
 * cover, and collects what waits for the player.
 */
#include "social/friends/FriendGifts.h"

using namespace QuorraKit::Network::API::Protocol;

FriendGifts::FriendGifts(const SListGifts& list, const std::string& me, const Friends& friends)
    : sendingTo(friends), askingFor(friends) {
    int order = 0;
    for (const Gift& gift : list.gifts()) {
        const GiftStatus status = gift.gift_status();
        if (gift.sender_facebook_id() == me) {
            const bool isWish = status == ASKED || status == HELPED;
            if (gift.is_today()) (isWish ? askingFor : sendingTo).erase(gift.receiver_facebook_id());
        } else if (gift.receiver_facebook_id() == me && (status == SENT || status == ASKED)) {
            waiting.try_emplace(gift.gift_id(), Waiting{gift, order});
        }
        // Counts skipped gifts, too, so Order is the place in the server's list.
        ++order;
    }
}
