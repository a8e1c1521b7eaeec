#pragma once

#include <functional>
#include <mutex>
#include <string>
#include <vector>

#include "network/formats/SocketPacket.h"

struct wslay_event_context;

// The server's end of a line that stays open: it greets the game, keeps the line alive, and passes on what is
// said.
class OpenLine {
public:
    // Takes over a socket on which the game has just called. `early` is what it has said already.
    OpenLine(int socket, std::string early);
    ~OpenLine();
    OpenLine(const OpenLine&) = delete;

    // Listens and speaks until one of both hangs up, or until `isOver`. What the game says comes to `hear`.
    void Run(const std::function<void(const SocketPacket&)>& hear, const std::function<bool()>& isOver);
    // Any thread may say something, and hang up.
    void Say(SocketPacket packet);
    void HangUp();

private:
    bool Move(const std::function<void(const SocketPacket&)>& hear);

    const int socket_;
    std::string early_;
    wslay_event_context* frames_ = nullptr;
    SocketReader reader_;
    std::vector<WebSocket::Message> heard_;
    std::mutex mutex_;  // Guards what follows.
    std::vector<SocketPacket> waiting_;
    bool isOver_ = false;
};
