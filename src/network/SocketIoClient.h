#pragma once

#include <chrono>
#include <optional>
#include <string>
#include <vector>

#include "network/formats/SocketPacket.h"

// The game's end of the open line to its server. It opens the line, keeps it alive, and notices when nobody
// is there any more. What is said on it is its owner's business, who asks once a frame; when he drops the
// client, the line is closed and nothing more is heard of it.
class SocketIoClient {
public:
    // The address of the server's "/socket.io/", with what it should know of the player behind a question
    // mark.
    explicit SocketIoClient(const std::string& url) : line_(std::in_place, url) {}

    bool IsConnected() const { return isConnected_; }
    // Sends an event or an acknowledgement.
    void Send(const SocketPacket& packet);
    // What has happened since, oldest first: Connect, events, acknowledgements. The last is Disconnect, or
    // Refusal if there never was a connection; both tell why.
    std::vector<SocketPacket> Move();

private:
    using Time = std::chrono::steady_clock;

    void Take(const SocketPacket& packet, std::vector<SocketPacket>& happened);

    std::optional<WebSocket> line_;
    SocketReader reader_;
    bool isConnected_ = false;
    // How long a server that is still there may say nothing. The network's time is the real one, however fast
    // the frames are.
    std::chrono::milliseconds longestSilence_ = std::chrono::hours(1);
    Time::time_point heard_ = Time::now();
};
