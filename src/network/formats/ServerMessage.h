#pragma once

#include <cstddef>
#include <string>
#include <string_view>

// The headers in which the game and its server tell each other what doesn't belong into a message. HTTP takes
// the names in any letters.
namespace ServerHeader {

// From the game.
constexpr std::string_view type = "x-type";  // "protobuf"
constexpr std::string_view method = "x-method";
constexpr std::string_view acceptsGzip = "x-accept-gzip";
constexpr std::string_view platform = "x-platform";
constexpr std::string_view versionName = "x-client-version-name";
constexpr std::string_view versionCode = "x-client-version-code";
constexpr std::string_view device = "x-device-id";
constexpr std::string_view userGroup = "x-user-group";
constexpr std::string_view token = "x-token";
// From the server.
constexpr std::string_view code = "x-errno";
constexpr std::string_view text = "x-errmsg";
constexpr std::string_view time = "x-server-time";  // Milliseconds since 1970, UTC.
// From both: the body is packed.
constexpr std::string_view gzip = "x-gzip";

}  // namespace ServerHeader

// An encoded message as it travels between the game and its server, in both directions: packed if that pays,
// then enciphered with the secret that both know.
struct ServerMessage {
    // Nothing larger is taken, neither before nor after unpacking: so much for a player's progress, and for
    // all that isn't.
    static constexpr std::size_t most = 16 << 20, mostOfOthers = 1 << 20;

    std::string body;
    bool isPacked = false;

    // Packing a large message takes longer than a frame may: do it beside the game.
    static ServerMessage Seal(std::string message, bool mayPack, std::string_view secret);
    // The message. Throws a std::runtime_error when it can't be unpacked.
    std::string Open(std::string_view secret, std::size_t mostBytes = most) const;
};
