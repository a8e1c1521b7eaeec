/*
 * Runs one connection from the server's greeting to its end. Move takes the messages that have
 * arrived, lets the reader make packets of them and gives these to Take, which answers the
 * protocol's own packets and passes on the rest. Whatever ends the connection is thrown as an
 * exception, which Move turns into the last packet before it drops the line; after that Send and
 * Move do nothing.
 */
#include "network/SocketIoClient.h"

#include <stdexcept>
#include <utility>

#include "engine/data/Json.h"

using Type = SocketPacket::Type;

void SocketIoClient::Send(const SocketPacket& packet) {
    if (!line_) return;
    for (const WebSocket::Message& message : packet.Messages()) line_->Send(message);
}

std::vector<SocketPacket> SocketIoClient::Move() {
    std::vector<SocketPacket> happened;
    if (!line_) return happened;
    try {
        for (WebSocket::Message& message : line_->Move()) {
            // Any message is a sign of life, even one that doesn't complete a packet yet.
            heard_ = Time::now();
            if (const auto packet = reader_.Read(std::move(message))) Take(*packet, happened);
        }
        // Asked only after the messages have been taken, so what came before the close is still
        // passed on.
        if (line_->Now() == WebSocket::State::Closed) throw std::runtime_error(line_->Error());
        if (Time::now() - heard_ > longestSilence_) throw std::runtime_error("the server has fallen silent");
    } catch (const std::exception& error) {
        // Tells whether a Connect had come before, and clears the flag in the same step.
        const Type end = std::exchange(isConnected_, false) ? Type::Disconnect : Type::Refusal;
        happened.push_back({.type = end, .arguments = {error.what()}});
        line_.reset();
    }
    return happened;
}

void SocketIoClient::Take(const SocketPacket& packet, std::vector<SocketPacket>& happened) {
    switch (packet.type) {
        case Type::Open: {
            const auto greeting = Json::Read<SocketGreeting>(packet.Text(0));
            // The server has to ping within the interval, with the timeout as grace: 25000 and
            // 20000 allow 45 seconds of silence.
            longestSilence_ = std::chrono::milliseconds(greeting.pingInterval) +
                              std::chrono::milliseconds(greeting.pingTimeout);
            return Send({.type = Type::Connect});
        }
        case Type::Ping:
            return Send({.type = Type::Pong});
        case Type::Pong:
            return;
        case Type::Close:
        case Type::Disconnect:
            throw std::runtime_error("the server has ended the connection");
        case Type::Refusal:
            throw std::runtime_error("the server refuses the connection: " + packet.Text(0));
        case Type::Connect:
            isConnected_ = true;
            [[fallthrough]];
        case Type::Event:
        case Type::Acknowledgement:
            happened.push_back(packet);
    }
}
