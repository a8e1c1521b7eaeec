/*
 * Packs a message, then enciphers it, and undoes both in reverse order. Packing comes first
 * because enciphered bytes hardly shrink.
 */
#include "network/formats/ServerMessage.h"

#include <stdexcept>

#include "network/formats/Gzip.h"
#include "network/formats/RC4.h"

static constexpr std::size_t worthPacking = 1025;

ServerMessage ServerMessage::Seal(std::string message, bool mayPack, std::string_view secret) {
    // 1024 bytes go as they are; 1025 are packed if that is allowed.
    const bool isPacked = mayPack && message.size() >= worthPacking;
    if (isPacked) message = Gzip::Pack(message);
    return {RC4::Encrypt(secret, message), isPacked};
}

std::string ServerMessage::Open(std::string_view secret, std::size_t mostBytes) const {
    if (body.size() > mostBytes) throw std::runtime_error("larger than anything that is expected");
    std::string message = RC4::Decrypt(secret, body);
    // An empty body has no gzip header, and Unpack would throw.
    return isPacked && !message.empty() ? Gzip::Unpack(message, mostBytes) : message;
}
