#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/data/Fields.h"
#include "engine/system/WebSocket.h"

// What game and server say to each other on their open line, in the words of Engine.IO 4 and Socket.IO 5. One
// names an event, and the other may acknowledge it; whatever is no text follows in messages of its own.
struct SocketPacket {
    enum class Type { Open, Close, Ping, Pong, Connect, Disconnect, Event, Acknowledgement, Refusal };
    struct Attachment {
        std::string bytes;
    };
    using Argument = std::variant<std::string, bool, Attachment>;

    Type type = Type::Event;
    // An event with a number is acknowledged under it.
    std::optional<int> number;
    // An event's name comes first. What is neither text, switch nor attachment is the text of its JSON. Open,
    // Connect and Refusal have one JSON object.
    std::vector<Argument> arguments;

    // These read an argument whether or not it is there.
    std::string Text(std::size_t index) const;
    bool IsSet(std::size_t index) const;
    std::string FirstAttachment() const;

    // The messages that it travels in.
    std::vector<WebSocket::Message> Messages() const;
};

// What the server says first: its pings come at this interval, and after the time-out nobody is there. Both
// in milliseconds.
struct SocketGreeting {
    std::string sid;
    int pingInterval = 25000, pingTimeout = 20000;
    FIELDS(SocketGreeting, sid, pingInterval, pingTimeout)
};

// Puts packets together from the messages that come in.
class SocketReader {
public:
    // The packet that is complete with this message, if one is. Throws a std::runtime_error for what is none.
    std::optional<SocketPacket> Read(WebSocket::Message message);

private:
    void ReadArguments(std::string_view text);

    SocketPacket packet_;
    std::size_t missing_ = 0, come_ = 0;         // Attachments.
    std::map<std::size_t, std::size_t> places_;  // Which argument each of them is.
};
