/*
 * Answers logins, the binding of a social account and the deletion of a player. Two tables hold
 * the state: players with their refresh tokens, and identities, which lead from a device or a
 * social name to a player. Each way to log in ends in Welcome, which replaces the player's tokens.
 * The handlers share one Accounts object and take the player from the visitor, except at login,
 * where the request has to prove who it is.
 */
#include <memory>
#include <string>

#include "GameServer.h"
#include "Groups.h"
#include "protocol/account.pb.h"
#include "protocol/error_code.pb.h"
#include "util/formats/Sha1.h"

using namespace QuorraKit::Network::API::Protocol;

namespace {

constexpr const char *device = "device", *social = "social";  // What leads to a player.

// The server's players, and who is which of them.
class Accounts {
public:
    explicit Accounts(GameServer& server) : server_(server), memory_(server.Memory()) {
        // AUTOINCREMENT never gives the number of a deleted player to a new one. Numbers begin at
        // 1, which leaves 0 free for "none".
        memory_.Run("CREATE TABLE IF NOT EXISTS players (id INTEGER PRIMARY KEY AUTOINCREMENT, refresh)");
        memory_.Run("CREATE TABLE IF NOT EXISTS identities (kind, name, player, PRIMARY KEY (kind, name))");
    }

    // 0 when there is none.
    std::int64_t PlayerOf(const char* kind, const std::string& name) {
        return First("SELECT player FROM identities WHERE kind = ? AND name = ?", {kind, name});
    }
    std::string NameOf(const char* kind, std::int64_t player) {
        const auto names =
            memory_.Run("SELECT name FROM identities WHERE kind = ? AND player = ?", {kind, player});
        return names.empty() ? "" : names.front().Text(0);
    }
    // A player has at most one name of each kind, so the former one goes first; binding the same
    // name again works too. A name that belongs to another player breaks the primary key, so
    // callers look for an owner before.
    void Bind(const char* kind, const std::string& name, std::int64_t player) {
        Unbind(kind, player);
        memory_.Run("INSERT INTO identities VALUES (?, ?, ?)", {kind, name, player});
    }
    void Unbind(const char* kind, std::int64_t player) {
        memory_.Run("DELETE FROM identities WHERE kind = ? AND player = ?", {kind, player});
    }

    // The first proof that is filled in decides: refresh token, social token, then device. A
    // refresh token that has expired is an error even if the request has a social token as well.
    ErrorCode Login(const CLogin& request, SLogin& answer) {
        // An empty token mustn't reach the query: a new player's refresh is '' until Welcome sets
        // it.
        if (!request.refresh_token().empty()) {
            const std::int64_t player =
                First("SELECT id FROM players WHERE refresh = ?", {request.refresh_token()});
            return player ? Welcome(player, answer) : REFRESH_TOKEN_EXPIRE_ERROR;
        }
        if (!request.facebook_token().empty()) {
            const std::string name = NameIn(request.facebook_token());
            return name.empty() ? FACEBOOK_AUTH_EXPIRE_ERROR : Welcome(PlayerOrNew(social, name), answer);
        }
        // A device proves itself with the hash of its id and the server's secret.
        const bool isKnown = request.checksum() == Sha1::HashEx(request.device_id() + server_.Secret());
        return isKnown ? Welcome(PlayerOrNew(device, request.device_id()), answer) : CHECKSUM_ERROR;
    }

    void Delete(std::int64_t player) {
        memory_.Run("DELETE FROM players WHERE id = ?", {player});
        // Without its identities, the same device gets a new player at its next login. Table names
        // are joined into the text since a placeholder can stand only for a value.
        for (const char* table : {"identities", "tokens", "profiles"})
            memory_.Run(std::string("DELETE FROM ") + table + " WHERE player = ?", {player});
    }

    // The name of whoever has signed in with the service of this machine, which begins its tokens with this
    // word; empty for all others.
    static std::string NameIn(const std::string& token) {
        constexpr std::string_view service = "local:";
        return token.starts_with(service) ? token.substr(service.size()) : "";
    }

private:
    std::int64_t First(std::string_view command, const std::vector<Database::Value>& values = {}) {
        const auto rows = memory_.Run(command, values);
        return rows.empty() ? 0 : rows.front().Number(0);
    }
    // Finds the player of this name, or makes one and binds the name to it, so that the next login
    // finds the same player.
    std::int64_t PlayerOrNew(const char* kind, const std::string& name) {
        if (const std::int64_t player = PlayerOf(kind, name)) return player;
        const std::int64_t player = First("INSERT INTO players (refresh) VALUES ('') RETURNING id");
        Bind(kind, name, player);
        return player;
    }

    // The last login wins: what has let the player in on other devices doesn't any more.
    ErrorCode Welcome(std::int64_t player, SLogin& answer) {
        constexpr std::chrono::hours life{1};
        const std::string refresh = GameServer::MadeByChance(), friendly = NameOf(social, player);
        // This makes the former refresh token useless: each one is good for a single login.
        memory_.Run("UPDATE players SET refresh = ? WHERE id = ?", {refresh, player});
        // Before LogIn makes the new token, which might otherwise be deleted with the old ones.
        memory_.Run("DELETE FROM tokens WHERE player = ?", {player});
        answer.set_player_id(std::uint64_t(player));
        answer.set_token(server_.LogIn(std::uint64_t(player), life));
        answer.set_refresh_token(refresh);
        // A span, not a moment: one hour is 3,600,000.
        answer.set_expire(std::uint64_t(std::chrono::milliseconds(life).count()));
        answer.set_timestamp(GameServer::Now());
        answer.set_facebook_id(friendly);
        answer.set_facebook_name(friendly);
        answer.set_group_id(TestGroupOf(server_, std::uint64_t(player)));
        return SUCCESS;
    }

    GameServer& server_;
    Database& memory_;
};

}  // namespace

static const Topic accountsTopic([](GameServer& server) {
    // The handlers copy this pointer, which keeps the object alive after this function has
    // returned.
    const auto accounts = std::make_shared<Accounts>(server);

    server.On<CLogin, SLogin>([=](const CLogin& request, SLogin& answer, const Visitor&) {
        return accounts->Login(request, answer);
    });

    server.On<CBindFacebook, SBindFacebook>(
        [=](const CBindFacebook& request, SBindFacebook& answer, const Visitor& visitor) {
            const std::string name = Accounts::NameIn(request.facebook_token());
            if (name.empty()) return FACEBOOK_AUTH_EXPIRE_ERROR;
            const auto player = std::int64_t(visitor.player), owner = accounts->PlayerOf(social, name);
            // 0 means that nobody has the name yet. The player's own name may be bound again, so a
            // repeated request succeeds.
            if (owner && owner != player) return FACEBOOK_ALREADY_BINDED_ERROR;
            accounts->Bind(social, name, player);
            answer.set_facebook_id(name);
            answer.set_facebook_name(name);
            return SUCCESS;
        });
    server.On<CUnbindFacebook, SUnbindFacebook>(
        [=](const CUnbindFacebook&, SUnbindFacebook&, const Visitor& visitor) {
            // Succeeds even if nothing was bound. The device still leads to the player.
            accounts->Unbind(social, std::int64_t(visitor.player));
            return SUCCESS;
        });

    server.On<CDeleteAccount, SDeleteAccount>(
        [=](const CDeleteAccount&, SDeleteAccount&, const Visitor& visitor) {
            accounts->Delete(std::int64_t(visitor.player));
            return SUCCESS;
        });
});
