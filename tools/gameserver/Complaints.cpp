/*
 * Stores what players write and makes up the replies whenever the talk is read. A reply is never
 * stored: it follows from the time at which the message arrived. A second table keeps when a
 * player last listed the talk, and the check for news compares the newest reply with it.
 */
#include <map>

#include "GameServer.h"
#include "protocol/error_code.pb.h"
#include "protocol/user_complain.pb.h"

using namespace QuorraKit::Network::API::Protocol;

namespace {

constexpr std::int64_t thinks = 30'000;  // Milliseconds until there is an answer.

// By the time at which each was written.
using Talk = std::multimap<std::int64_t, UserComplainMessage>;

// Gives each message, and its reply once that is due. A message that arrived at 100,000 is
// answered at 130,000; at 120,000 the talk holds the message alone. Order goes by the server's
// clock, while created_at of the player's own messages is what the game sent. It's a multimap
// because two entries may have the same time.
Talk TalkWith(GameServer& server, std::int64_t player) {
    const auto now = std::int64_t(GameServer::Now());
    Talk talk;
    for (const auto& row :
         server.Memory().Run("SELECT message, created, arrived FROM complaints WHERE player = ?", {player})) {
        UserComplainMessage message;
        message.set_player_id(std::uint64_t(player));
        message.set_message(row.Text(0));
        message.set_created_at(std::uint64_t(row.Number(1)));
        const std::int64_t arrived = row.Number(2), answered = arrived + thinks;
        // Put in before the text changes, for the same object then becomes the reply.
        talk.emplace(arrived, message);
        if (answered > now) continue;
        message.set_message(
            "Thank you for writing! We'll look into it. Many answers are on our page already: " +
            server.Address() + "/our_page");
        message.set_message_type(UserComplainMessage::REPLY);
        message.set_created_at(std::uint64_t(answered));
        talk.emplace(answered, message);
    }
    return talk;
}

}  // namespace

// The talk between players and a support that answers by itself.
static const Topic complaints([](GameServer& server) {
    // The key holds the game's own time and the text, so a message sent again is the same row.
    // INSERT OR IGNORE then keeps the first arrival, and the reply isn't put off.
    server.Memory().Run(
        "CREATE TABLE IF NOT EXISTS complaints (player, created, message, arrived, "
        "PRIMARY KEY (player, created, message))");
    server.Memory().Run("CREATE TABLE IF NOT EXISTS complaints_read (player PRIMARY KEY, time)");

    // A player who hasn't heard that his message has arrived sends it again.
    server.On<CSendUserComplainMessage, SSendUserComplainMessage>(
        [&](const CSendUserComplainMessage& request, SSendUserComplainMessage&, const Visitor& visitor) {
            const UserComplainMessage& message = request.message();
            if (message.message().empty()) return PARAMETER_ERROR;
            server.Memory().Run("INSERT OR IGNORE INTO complaints VALUES (?, ?, ?, ?)",
                                {std::int64_t(visitor.player), std::int64_t(message.created_at()),
                                 message.message(), std::int64_t(GameServer::Now())});
            return SUCCESS;
        });
    server.On<CListUserComplainMessage, SListUserComplainMessage>(
        [&](const CListUserComplainMessage&, SListUserComplainMessage& answer, const Visitor& visitor) {
            const auto player = std::int64_t(visitor.player);
            for (const auto& [time, message] : TalkWith(server, player)) *answer.add_messages() = message;
            // From now on, replies up to this moment count as read.
            server.Memory().Run("INSERT OR REPLACE INTO complaints_read VALUES (?, ?)",
                                {player, std::int64_t(GameServer::Now())});
            return SUCCESS;
        });
    server.On<CCheckUserComplainMessage, SCheckUserComplainMessage>(
        [&](const CCheckUserComplainMessage&, SCheckUserComplainMessage& answer, const Visitor& visitor) {
            const auto player = std::int64_t(visitor.player);
            const auto read =
                server.Memory().Run("SELECT time FROM complaints_read WHERE player = ?", {player});
            const Talk talk = TalkWith(server, player);
            // True if the talk ends with a reply that came after the last listing. Listed at
            // 20,000, a reply of 40,000 is news; listed again at 50,000, it no longer is. The test
            // for an empty talk has to come first, as rbegin would have nothing to point to.
            answer.set_result(!talk.empty() &&
                              talk.rbegin()->second.message_type() == UserComplainMessage::REPLY &&
                              (read.empty() || talk.rbegin()->first > read.front().Number(0)));
            return SUCCESS;
        });
});
