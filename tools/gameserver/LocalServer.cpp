/*
 * Puts libmicrohttpd behind a small interface, on a socket bound to the loopback address. The
 * constructor already listens, but answers begin with Open, which starts the daemon. MHD then
 * calls Visit::Take several times for a request: to create a Visit, to collect the body, and at
 * last to answer through `answer_`. Visit::End frees the Visit. KeepOpen turns a request into a
 * WebSocket line instead, and the destructor raises isEnding_ before it stops the daemon, so that
 * waiting threads can leave.
 */
#include "LocalServer.h"

#include <arpa/inet.h>
#include <microhttpd.h>
#include <sys/socket.h>
#include <unistd.h>

#include <exception>
#include <iostream>
#include <memory>
#include <stdexcept>
#include <string_view>
#include <thread>
#include <utility>

#include "engine/system/WebSocket.h"
#include "network/formats/ServerMessage.h"

// What MHD tells of one request, piece by piece.
struct LocalServer::Visit {
    WebRequest request;
    bool isTooLarge = false;

    static MHD_Result Take(void* user, MHD_Connection* connection, const char* path, const char* method,
                           const char*, const char* bytes, std::size_t* size, void** seen) {
        if (!*seen) {  // The first call only tells that somebody asks.
            *seen = new Visit{{method, path, "", connection}};
            return MHD_YES;
        }
        Visit& visit = *static_cast<Visit*>(*seen);
        if (*size) {
            // Setting `*size` to 0 tells MHD that the whole piece is taken; what is left over it
            // would offer again.
            visit.Hear({bytes, std::exchange(*size, 0)});
            return MHD_YES;
        }
        // A later call without bytes means that the request is complete. Exceptions end here
        // because they must not pass through MHD, which is C; MHD_NO closes the connection.
        try {
            return visit.Answer(*static_cast<LocalServer*>(user)) ? MHD_YES : MHD_NO;
        } catch (const std::exception& error) {
            std::cerr << path << ": " << error.what() << std::endl;
            return MHD_NO;
        }
    }

    // What is larger than the game's messages may be is heard to its end, but not kept.
    void Hear(std::string_view bytes) {
        // The body never outgrows the limit, so the subtraction can't wrap. Once set, the flag
        // stays: were the limit 100 with 90 bytes kept, a piece of 20 would set it, and a piece of
        // 5 after that wouldn't be kept either.
        isTooLarge |= bytes.size() > ServerMessage::most - request.body.size();
        if (!isTooLarge) request.body += bytes;
    }

    // Whether the request is meant for this server comes first, so a foreign page learns nothing
    // else, and `answer_` sees neither its requests nor oversized ones.
    bool Answer(const LocalServer& server) const {
        if (!IsMeant()) return request.Answer(MHD_HTTP_FORBIDDEN, "Only for this machine.");
        if (isTooLarge) return request.Answer(MHD_HTTP_CONTENT_TOO_LARGE, "This is too much.");
        return server.answer_(request);
    }

    // A page on the web can lead its own name to this machine, and would read through the player's browser
    // what lies here. It can also send something without reading the answer: then the browser names the page.
    bool IsMeant() const {
        const std::string host = request.Header("Host"), page = request.Header("Origin");
        // "localhost:8080" gives "localhost". Without a colon, find gives npos and the whole text
        // stays. A request without a Host gives an empty name and is refused.
        const std::string name = host.substr(0, host.find(':'));
        return (name == "127.0.0.1" || name == "localhost") && (page.empty() || page == "http://" + host);
    }

    // MHD calls this when a request is over, whether it was answered or broken off, so the Visit
    // is freed here and not in Take.
    static void End(void*, MHD_Connection*, void** seen, MHD_RequestTerminationCode) {
        delete static_cast<Visit*>(std::exchange(*seen, nullptr));
    }
};

static std::string Look(MHD_Connection* connection, MHD_ValueKind kind, std::string_view name) {
    // The copy adds the closing zero that MHD needs and a string_view needn't have.
    const char* value = MHD_lookup_connection_value(connection, kind, std::string(name).c_str());
    return value ? value : "";
}

std::string WebRequest::Header(std::string_view name) const {
    return Look(connection, MHD_HEADER_KIND, name);
}

std::string WebRequest::Argument(std::string_view name) const {
    return Look(connection, MHD_GET_ARGUMENT_KIND, name);
}

static bool Send(const WebRequest& request, int status, MHD_Response* response) {
    const MHD_Result result = MHD_queue_response(request.connection, unsigned(status), response);
    // MHD keeps its own reference to a queued response. This gives back ours, also when queueing
    // has failed.
    MHD_destroy_response(response);
    return result == MHD_YES;
}

bool WebRequest::Answer(int status, const std::string& text, const Headers& headers) const {
    // MHD may send after this method has returned and `text` is gone, so it has to copy.
    MHD_Response* response =
        MHD_create_response_from_buffer(text.size(), const_cast<char*>(text.data()), MHD_RESPMEM_MUST_COPY);
    for (const auto& [name, value] : headers)
        MHD_add_response_header(response, std::string(name).c_str(), value.c_str());
    return Send(*this, status, response);
}

bool WebRequest::KeepOpen(std::function<void(int, const std::string&)> talk) const {
    using Talk = std::function<void(int, const std::string&)>;
    // It captures nothing, as only such a lambda becomes a C function pointer; `talk` travels as
    // `user` and is owned by the unique_ptr from here on.
    const auto run = [](void* user, MHD_Connection*, void*, const char* early, std::size_t size, int socket,
                        MHD_UpgradeResponseHandle* line) {
        const std::unique_ptr<Talk> talk(static_cast<Talk*>(user));
        try {
            (*talk)(socket, {early, size});
        } catch (const std::exception& error) {
            std::cerr << "an open line: " << error.what() << std::endl;
        }
        // The socket belongs to MHD and must be closed through it. This is reached after an
        // exception too.
        MHD_upgrade_action(line, MHD_UPGRADE_ACTION_CLOSE);
    };
    // MHD calls `run` after it has sent the headers, when KeepOpen may have returned long ago. So
    // `talk` must not refer to local variables of the handler.
    MHD_Response* response = MHD_create_response_for_upgrade(run, new Talk(std::move(talk)));
    MHD_add_response_header(response, MHD_HTTP_HEADER_UPGRADE, "websocket");
    // The client compares this with the key it has sent, and gives up if they don't fit.
    MHD_add_response_header(response, "Sec-WebSocket-Accept",
                            WebSocket::ProofFor(Header("Sec-WebSocket-Key")).c_str());
    return Send(*this, MHD_HTTP_SWITCHING_PROTOCOLS, response);
}

static int ListenOn(int port) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(std::uint16_t(port));
    const int door = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0), yes = 1;
    // Lets the server start again on the same port while old connections are still fading out.
    setsockopt(door, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    if (bind(door, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0 &&
        listen(door, SOMAXCONN) == 0)
        return door;
    close(door);
    throw std::runtime_error("no server can start on port " + std::to_string(port));
}

LocalServer::LocalServer(int port, std::function<bool(const WebRequest&)> answer)
    : answer_(std::move(answer)), door_(ListenOn(port)) {}

void LocalServer::Open() {
    // With a thread for each connection, a handler may block without holding up others, but
    // `answer_` can run in several threads at once. KeepOpen needs the upgrade flag.
    constexpr unsigned flags =
        MHD_USE_THREAD_PER_CONNECTION | MHD_USE_INTERNAL_POLLING_THREAD | MHD_ALLOW_UPGRADE;
    daemon_ = MHD_start_daemon(flags, 0, nullptr, nullptr, &Visit::Take, this, MHD_OPTION_LISTEN_SOCKET,
                               door_, MHD_OPTION_NOTIFY_COMPLETED, &Visit::End, nullptr, MHD_OPTION_END);
    if (!daemon_) throw std::runtime_error("the server can't begin to answer");
}

LocalServer::~LocalServer() {
    // This must come first: MHD_stop_daemon waits for the visitors' threads, and those may sit in
    // Wait or ask IsEnding.
    isEnding_ = true;
    // A running daemon closes the listening socket itself; without one it is still ours.
    if (daemon_)
        MHD_stop_daemon(daemon_);
    else
        close(door_);
}

std::string LocalServer::Address(const std::string& path) const {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    // Asks the system for the port, since the constructor may have been given 0.
    getsockname(door_, reinterpret_cast<sockaddr*>(&address), &size);
    return "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) + path;
}

void LocalServer::Wait(std::chrono::milliseconds time) const {
    const auto end = std::chrono::steady_clock::now() + time;
    // Sleeps in short steps, so that the end of the server is noticed within about 5 milliseconds.
    while (!isEnding_ && std::chrono::steady_clock::now() < end)
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
}
