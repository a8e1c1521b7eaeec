/*
 * Checks how messages for the server are sealed and opened again: packed with gzip when they are
 * large, enciphered with RC4, and refused by an exception when too large or damaged.
 */
#include "network/formats/ServerMessage.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "network/formats/Gzip.h"
#include "network/formats/RC4.h"

namespace {

TEST(ServerMessageTest, IsEncipheredAsTheServerDoesIt) {
    // Fixed bytes are needed here: a cipher that errs the same way in both directions would still
    // pass the round trips below.
    EXPECT_EQ(RC4::Encrypt("Key", "Plaintext"), "\xBB\xF3\x16\xE8\xD9\x40\xAF\x0A\xD3");
    EXPECT_EQ(RC4::Encrypt("Wiki", "pedia"), "\x10\x21\xBF\x04\x20");
}

TEST(ServerMessageTest, IsPackedWhenThatPays) {
    for (const std::size_t size : {0, 1, 1024, 1025, 100'000}) {
        for (const bool mayPack : {true, false}) {
            SCOPED_TRACE(std::to_string(size) + (mayPack ? " may be packed" : ""));
            const std::string message(size, 'm');
            const ServerMessage sealed = ServerMessage::Seal(message, mayPack, "secret");
            EXPECT_EQ(sealed.isPacked, mayPack && size > 1024);
            EXPECT_TRUE(sealed.Open("secret") == message);
        }
    }
    // Needs a case of its own in Open, since Gzip::Unpack throws when it gets no bytes.
    EXPECT_EQ((ServerMessage{"", true}).Open("secret"), "") << "an empty answer may call itself packed";
}

// A few bytes can stand for gigabytes.
TEST(ServerMessageTest, NothingFillsTheMemory) {
    const std::string thousand(1000, 'm');
    EXPECT_EQ(Gzip::Unpack(Gzip::Pack(thousand), 1000), thousand);
    EXPECT_THROW(Gzip::Unpack(Gzip::Pack(thousand), 999), std::runtime_error);

    const std::string tooMuch(ServerMessage::most + 1, 'm');
    EXPECT_THROW((ServerMessage{tooMuch, false}).Open("secret"), std::runtime_error);
    // Packed, the same letter over and over is small, so the limit has to hold for the unpacked
    // size too.
    EXPECT_THROW(ServerMessage::Seal(tooMuch, true, "secret").Open("secret"), std::runtime_error);
}

TEST(ServerMessageTest, WhatIsDamagedIsNoMessage) {
    const std::string packed = Gzip::Pack("a message");
    for (std::size_t size = 0; size < packed.size(); ++size)
        EXPECT_THROW(Gzip::Unpack(packed.substr(0, size), 100), std::runtime_error) << size;
    // RC4 itself can't notice a wrong key. These 2000 bytes exceed 1024 and are packed, so the
    // garbled result fails to unpack.
    EXPECT_THROW(ServerMessage::Seal(std::string(2000, 'm'), true, "secret").Open("other"),
                 std::runtime_error);
}

}  // namespace
