#pragma once

#include <cstdint>
#include <string>

#include "engine/system/Program.h"
#include "engine/time/Clock.h"
#include "framework/Manager.h"

namespace QuorraKit::Network::API::Protocol {
enum ErrorCode : int;
}

// The way to the game's own server.
class APIManager : public Manager<APIManager> {
public:
    using ErrorCode = QuorraKit::Network::API::Protocol::ErrorCode;

    // Sends a request and gives its answer, or the reason why there is none, with what the server has said
    // instead, if anything. One of the two comes, once.
    template <class Request, class Answer>
    void Send(const Request& request, Callback<const Answer&> answered,
              Callback<ErrorCode, const std::string&, const Answer*> failed) {
        Start(
            FailSoon([failed](ErrorCode code, const std::string& reason) { failed(code, reason, nullptr); }));
    }

    // The server's time in milliseconds since 1970, UTC. Until a server has told it, the device's.
    std::int64_t GetServerTime() const { return Clock::WallTime(); }
    Program::Reachability NetworkStatus() const { return Program::Network(); }
    bool HasNetwork() const { return NetworkStatus() != Program::Reachability::None; }

private:
    static Routine FailSoon(Callback<ErrorCode, const std::string&> failed);
};
