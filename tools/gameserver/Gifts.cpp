#include <algorithm>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "GameServer.h"
#include "protocol/error_code.pb.h"
#include "protocol/gift.pb.h"
#include "standins/formats/LocalMembers.h"

using namespace QuorraKit::Network::API::Protocol;

namespace {

std::int64_t Today() {
    constexpr std::uint64_t day = 24 * 60 * 60 * 1000;
    return std::int64_t(GameServer::Now() / day);
}

// Energy that friends give each other, and their wishes for some, as one member of the sign-in service sees
// them. Members that nobody has signed in as play along, so that a single player has friends, too.
class Gifts {
public:
    Gifts(Database& memory, std::string me) : memory_(memory), me_(std::move(me)) {}

    void List(const CListGifts&, SListGifts& answer) {
        PlayAlong();
        const auto rows = memory_.Run(
            "SELECT id, sender, receiver, status, day FROM gifts WHERE ? IN (sender, receiver) ORDER BY "
            "rowid",
            {me_});
        for (const auto& row : rows) {
            Gift& gift = *answer.add_gifts();
            gift.set_gift_id(row.Text(0));
            gift.set_sender_facebook_id(row.Text(1));
            gift.set_receiver_facebook_id(row.Text(2));
            gift.set_gift_status(GiftStatus(row.Number(3)));
            gift.set_is_today(row.Number(4) == Today());
        }
    }
    void Send(const CSendGifts& request, SSendGifts&) {
        for (const std::string& target : request.target_facebook_ids()) Offer(target, SENT, CLAIMED);
    }
    void Ask(const CAskGifts& request, SAskGifts&) {
        for (const std::string& target : request.target_facebook_ids()) Offer(target, ASKED, HELPED);
    }
    void Claim(const CClaimGifts& request, SClaimGifts& answer) {
        for (const std::string& id : request.gift_ids())
            if (!Finish(id, SENT, CLAIMED).empty()) answer.add_gift_ids(id);
    }
    void Reply(const CReplyGifts& request, SReplyGifts& answer) {
        for (const std::string& id : request.gift_ids())
            if (Help(id)) answer.add_gift_ids(id);
    }

private:
    // One of each kind a day and friend: a player who tries again, having heard no answer, sends no second
    // one.
    void Offer(const std::string& target, GiftStatus status, GiftStatus over) {
        const bool isFriend = target != me_ && std::ranges::count(localMembers, target, &LocalMember::id);
        const auto today = memory_.Run(
            "SELECT 1 FROM gifts WHERE sender = ? AND receiver = ? AND status IN (?, ?) AND day = ?",
            {me_, target, std::int64_t(status), std::int64_t(over), Today()});
        if (isFriend && today.empty()) Add(target, status);
    }
    void Add(const std::string& target, GiftStatus status) {
        memory_.Run("INSERT INTO gifts VALUES (?, ?, ?, ?, ?)",
                    {GameServer::MadeByChance(), me_, target, std::int64_t(status), Today()});
    }
    // Who has sent the gift; empty when it doesn't wait for this player.
    std::string Finish(const std::string& id, GiftStatus from, GiftStatus to) {
        const auto senders = memory_.Run(
            "UPDATE gifts SET status = ? WHERE id = ? AND receiver = ? AND status = ? RETURNING sender",
            {std::int64_t(to), id, me_, std::int64_t(from)});
        return senders.empty() ? "" : senders.front().Text(0);
    }
    bool Help(const std::string& id) {
        const std::string friendInNeed = Finish(id, ASKED, HELPED);
        if (!friendInNeed.empty()) Add(friendInNeed, SENT);
        return !friendInNeed.empty();
    }

    // Each day one of them sends him energy, and another one asks for some. Whom he has asked helps.
    void PlayAlong() {
        std::vector<Gifts> others;
        for (const LocalMember& member : localMembers)
            if (memory_.Run("SELECT 1 FROM identities WHERE kind = 'social' AND name = ?", {member.id})
                    .empty())
                others.emplace_back(memory_, member.id);
        if (others.empty()) return;
        others[std::size_t(Today()) % others.size()].Offer(me_, SENT, CLAIMED);
        if (others.size() > 1) others[std::size_t(Today() + 1) % others.size()].Offer(me_, ASKED, HELPED);
        const auto wishes =
            memory_.Run("SELECT id FROM gifts WHERE sender = ? AND status = ?", {me_, std::int64_t(ASKED)});
        for (const auto& wish : wishes)
            for (Gifts& other : others) other.Help(wish.Text(0));
    }

    Database& memory_;
    std::string me_;
};

// Only who has signed in has friends; a guest finds no gifts.
template <class Request, class Answer>
void Teach(GameServer& server, void (Gifts::*work)(const Request&, Answer&)) {
    server.On<Request, Answer>(
        [&server, work](const Request& request, Answer& answer, const Visitor& visitor) {
            Database& memory = server.Memory();
            const auto names = memory.Run("SELECT name FROM identities WHERE kind = 'social' AND player = ?",
                                          {std::int64_t(visitor.player)});
            if (names.empty()) return std::is_same_v<Request, CListGifts> ? SUCCESS : HOME_NO_BIND_FB_ERROR;
            (Gifts(memory, names.front().Text(0)).*work)(request, answer);
            return SUCCESS;
        });
}

}  // namespace

static const Topic giftsTopic([](GameServer& server) {
    server.Memory().Run("CREATE TABLE IF NOT EXISTS gifts (id PRIMARY KEY, sender, receiver, status, day)");
    Teach(server, &Gifts::List);
    Teach(server, &Gifts::Send);
    Teach(server, &Gifts::Ask);
    Teach(server, &Gifts::Claim);
    Teach(server, &Gifts::Reply);
});
