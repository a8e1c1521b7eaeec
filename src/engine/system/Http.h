#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/Callback.h"

// What the game asks of web servers. Requests move once a frame, together with the input, and call back only
// there; none of them ever holds a frame up. Each gets exactly one answer, also when it is aborted or can't
// even start, and never inside the call that sent or aborted it. Only http and https; a file that has moved
// is followed, but to https only.
namespace Http {

struct Request {
    std::string url;
    bool onlyHeaders = false;          // Asks for size and date of a file, not for the file.
    std::vector<std::string> headers;  // "Range: bytes=100-200", "User-Agent: Game/1.0"
    std::optional<std::string> post;   // Sends this to the server, even if it is empty.
    // For what must not be carried out twice: when a connection that was used before breaks off, the request
    // would be sent again, and nobody knows whether the server had it already.
    bool onNewConnection = false;
    double connectTimeout = 20;  // Seconds until the server has to be reached.
    double timeout = 20;         // Seconds for everything, the body included.
    // Takes the body piece by piece, but never that of an error page: the status is one from 200 to 299.
    // False ends the request with an error. Without it, the body is in the answer.
    std::function<bool(int status, std::string_view bytes)> receive;
    // What is larger doesn't fit into the answer, and is an error. So it is when all answers that are under
    // way hold more than 32 MB together.
    std::size_t largestBody = 4 << 20;
};

enum class State { Finished, Error, Aborted, ConnectionTimedOut, TimedOut };

struct Answer {
    State state = State::Error;
    std::string error;  // Why it failed, in words for the log.
    int status = 0;     // 0 when the server said nothing.
    // Names in small letters: "content-length". A header that came twice has two values.
    std::map<std::string, std::vector<std::string>> headers;
    std::string body;

    bool IsGood() const { return state == State::Finished && status >= 200 && status <= 299; }
};

// The name under which the program introduces itself to web servers.
void SetUserAgent(const std::string& name);

// An argument for an address, with "%20" for what has no place there.
std::string Escape(const std::string& argument);

using RequestId = std::int64_t;

// Sends a request. When the object that waits for the answer goes, the request goes with it.
RequestId Send(Request request, Callback<const Answer&> answered);
// Whether a request is under way.
bool IsAsking();
// Nothing is received from now on, and the next frame answers with Aborted. Ended requests don't mind.
void Abort(RequestId id);

// Moves all requests and gives the answers. The frame loop calls it; with `waits`, it gives the network up to
// 1/60 s, or a run without a window would be over before the first answer.
void BeginFrame(bool waits);
// Drops all requests, without answers.
void Close();

}  // namespace Http
