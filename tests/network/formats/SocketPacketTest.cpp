/*
 * Feeds text and binary messages to a SocketReader and checks the packets that come out, the way
 * back to messages, and the refusal of malformed input. Read drives one reader through a list of
 * messages, and the tests look at type, number and arguments of what it returned.
 */
#include "network/formats/SocketPacket.h"

#include <gmock/gmock.h>

namespace {

using Type = SocketPacket::Type;
using Attachment = SocketPacket::Attachment;

// Gives the packets that these messages make. Those that begin with "!" are attachments.
std::vector<SocketPacket> Read(const std::vector<std::string>& messages) {
    // One reader serves the whole list, because a text that announces attachments is complete only
    // after they have followed as messages of their own.
    SocketReader reader;
    std::vector<SocketPacket> packets;
    for (const std::string& message : messages) {
        const bool isText = !message.starts_with('!');
        // The mark is cut off before reading, so a lone "!" is an empty attachment, as in the last
        // case of the first test.
        if (auto packet = reader.Read({message.substr(isText ? 0 : 1), isText})) packets.push_back(*packet);
    }
    return packets;
}

TEST(SocketPacketTest, WhatIsReadIsWrittenTheSameWay) {
    // For example, 4212["CLogin",true] is an event with number 12 and two arguments, and 451-
    // announces one attachment. Even the bare "2" gives one argument.
    const struct {
        std::vector<std::string> messages;
        Type type;
        std::size_t arguments;
    } cases[] = {
        {{R"(0{"sid":"a"})"}, Type::Open, 1},
        {{"2"}, Type::Ping, 1},
        {{"3"}, Type::Pong, 1},
        {{"40"}, Type::Connect, 1},
        {{R"(44{"message":"no"})"}, Type::Refusal, 1},
        {{R"(42["/debug"])"}, Type::Event, 1},
        {{R"(4212["CLogin",true])"}, Type::Event, 2},
        {{R"(430["0","fine"])"}, Type::Acknowledgement, 2},
        {{R"(451-["/push","SListMail",{"_placeholder":true,"num":0}])", "!\xff"}, Type::Event, 3},
        {{R"(462-7[{"_placeholder":true,"num":0},{"_placeholder":true,"num":1}])", "!a", "!"},
         Type::Acknowledgement,
         2},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.messages[0]);
        const auto packets = Read(test.messages);
        ASSERT_EQ(packets.size(), 1u);
        EXPECT_EQ(packets[0].type, test.type);
        EXPECT_EQ(packets[0].arguments.size(), test.arguments);
        std::vector<std::string> written;
        for (const auto& message : packets[0].Messages())
            written.push_back((message.isText ? "" : "!") + message.bytes);
        EXPECT_EQ(written, test.messages);
    }
}

// Other servers number attachments as they like, and send more than is asked of them.
TEST(SocketPacketTest, ArgumentsAreFoundWhereverTheyStand) {
    // FirstAttachment goes by the place among the arguments and not by arrival. The placeholder at
    // index 2 has num 1, which is the second message, "outer". An index past the end, such as 9,
    // reads as empty text.
    const auto packets =
        Read({R"(462-3[0,null,{"_placeholder":true,"num":1},true,{"in":{"_placeholder":true,"num":0}}])",
              "!inner", "!outer", R"(42["next"])"});
    ASSERT_EQ(packets.size(), 2u);
    EXPECT_EQ(packets[0].number, 3);
    EXPECT_EQ(packets[0].Text(0), "0");
    EXPECT_EQ(packets[0].FirstAttachment(), "outer");
    EXPECT_TRUE(packets[0].IsSet(3));
    EXPECT_EQ(packets[0].Text(9), "");
    EXPECT_EQ(packets[1].Text(0), "next");
}

TEST(SocketPacketTest, NonsenseIsRefused) {
    // Among them are an attachment that no text announced, a text that comes while an attachment
    // is due, and a million nested brackets, which must end in an exception and not exhaust the
    // stack.
    const std::vector<std::string> cases[] = {
        {""},
        {"9"},
        {"42"},
        {R"(42["a")"},
        {R"(42{"a":1})"},
        {"!\x01"},
        {R"(45["a"])"},
        {R"(451-["a"])", R"(42["b"])"},
        {"42" + std::string(1000000, '[') + std::string(1000000, ']')},
    };
    for (const auto& messages : cases) {
        // The last case has over two million characters, so only the first 20 go into the trace.
        SCOPED_TRACE(messages[0].substr(0, 20));
        EXPECT_THROW(Read(messages), std::exception);
    }
}

}  // namespace
