/*
 * Serves the files of a folder over HTTP on the loopback address, and spoils its answers in the
 * ways a test asks for. Connection::Answer notes the request, picks its fault under the lock, and
 * then waits, drops the call or queues a response whose bytes Connection::Read hands out piece by
 * piece. Connections have threads of their own, so the faults, the counter and the list of
 * requests are shared under the mutex.
 */
#include "support/ResourceServer.h"

#include <arpa/inet.h>
#include <microhttpd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstring>
#include <fstream>
#include <iterator>
#include <stdexcept>
#include <thread>
#include <utility>

// Long enough that in practice the end of the server cuts the wait short.
static constexpr std::chrono::hours forEver{24};

// One answer on its way.
struct ResourceServer::Connection {
    ResourceServer& server;
    Fault fault;
    std::string body;

    static ssize_t Read(void* user, std::uint64_t position, char* bytes, std::size_t most) {
        const Connection& self = *static_cast<Connection*>(user);
        // The cut counts within the body that is sent, so for a range it starts at the first byte
        // of that range.
        const std::size_t end = std::min(self.fault.cutAfter.value_or(self.body.size()), self.body.size());
        // The headers have promised the whole size. With 100 bytes and a cut after 40, the call
        // for position 40 comes here, and the client sees the connection break with 60 bytes
        // missing. When it stalls, the connection stays open and silent instead.
        if (position >= end) {
            if (self.fault.stalls) self.server.Wait(forEver);
            return MHD_CONTENT_READER_END_WITH_ERROR;
        }
        const std::size_t size = std::min(most, end - position);
        std::memcpy(bytes, self.body.data() + position, size);
        return ssize_t(size);
    }

    static void Free(void* user) { delete static_cast<Connection*>(user); }

    static MHD_Result Answer(void* user, MHD_Connection* connection, const char* path, const char* method,
                             const char*, const char*, std::size_t*, void** seen) {
        // The library calls once with the headers and again for the answer; any pointer that isn't
        // null marks the first call as done.
        if (!*seen) {  // The first call only tells that somebody asks.
            *seen = user;
            return MHD_YES;
        }
        ResourceServer& server = *static_cast<ResourceServer*>(user);
        const char* range = MHD_lookup_connection_value(connection, MHD_HEADER_KIND, "Range");
        Fault fault;
        {
            const std::lock_guard lock(server.mutex_);
            server.requests_.push_back(std::string(method) + " " + path + (range ? " " : "") +
                                       (range ? range : ""));
            const auto found = server.faults_.find(path);
            // The fault under the empty path holds for all paths without one of their own.
            fault = found == server.faults_.end() ? server.faults_[""] : found->second;
            // Counts requests of all paths together, and only while dropping is on: with 3, those
            // that bring the count to 3, 6 and 9 are dropped.
            if (server.dropsEach_ && ++server.asked_ % server.dropsEach_ == 0) fault.drops = true;
        }
        // Waits after the lock is released, or one slow answer would hold up all the others and
        // the test's own calls.
        server.Wait(fault.delay);
        // Refusing here closes the connection without any answer. The request has been noted all
        // the same.
        if (fault.drops) return MHD_NO;

        int status = fault.status;
        std::string body = "an error page";
        // Skips the leading slash: joined to a folder, an absolute path would replace it.
        std::ifstream file(server.folder_ / (path + 1), std::ios::binary);
        if (!status && (!file || std::strstr(path, ".."))) status = MHD_HTTP_NOT_FOUND;
        if (!status) {
            status = MHD_HTTP_OK;
            body.assign(std::istreambuf_iterator<char>(file), {});
            if (range && !fault.ignoresRange) status = Cut(body, range);
            // Flips the lowest bit of each byte, so the size stays right and only the content is
            // wrong.
            if (fault.spoils)
                for (char& byte : body) byte ^= 1;
        }
        // Has to be read before the body moves into the Connection below.
        const std::size_t size = body.size();
        // The response owns the new Connection, and the library calls Free when it is done with
        // it.
        MHD_Response* response = MHD_create_response_from_callback(
            size, 16384, &Read, new Connection{server, fault, std::move(body)}, &Free);
        const MHD_Result result = MHD_queue_response(connection, unsigned(status), response);
        // Gives up our own hold only; a queued response lives on until it is sent.
        MHD_destroy_response(response);
        return result;
    }

    // Leaves what "bytes=10-20" asks for. Clients may name an end behind the file.
    static int Cut(std::string& body, const char* range) {
        // The end is preset for "bytes=10-", where just one number is read. Without any number the
        // whole body stays, with status 200.
        std::size_t first = 0, last = body.size();
        if (std::sscanf(range, "bytes=%zu-%zu", &first, &last) < 1) return MHD_HTTP_OK;
        if (first >= body.size() || last < first) {
            body.clear();
            return MHD_HTTP_RANGE_NOT_SATISFIABLE;
        }
        // Both ends are included: "bytes=10-20" takes 11 bytes. In a body of 15, substr stops at
        // its end and gives 5.
        body = body.substr(first, last - first + 1);
        return MHD_HTTP_PARTIAL_CONTENT;
    }
};

ResourceServer::ResourceServer(std::filesystem::path folder, int port) : folder_(std::move(folder)) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(std::uint16_t(port));
    daemon_ =
        MHD_start_daemon(MHD_USE_THREAD_PER_CONNECTION | MHD_USE_INTERNAL_POLLING_THREAD, 0, nullptr, nullptr,
                         &Connection::Answer, this, MHD_OPTION_SOCK_ADDR, &address, MHD_OPTION_END);
    if (!daemon_) throw std::runtime_error("the resource server can't start");
}

ResourceServer::~ResourceServer() {
    // Must come before the stop, which waits for the connections' threads: one that stalls would
    // otherwise hold it for a day.
    isEnding_ = true;
    MHD_stop_daemon(daemon_);
}

void ResourceServer::Wait(std::chrono::milliseconds time) const {
    const auto end = std::chrono::steady_clock::now() + time;
    // Sleeps in short steps so that the end of the server is noticed soon.
    while (!isEnding_ && std::chrono::steady_clock::now() < end)
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
}

std::string ResourceServer::Address(const std::string& path) const {
    // Asks the daemon for the port, since a server started with port 0 gets whichever is free.
    const int port = MHD_get_daemon_info(daemon_, MHD_DAEMON_INFO_BIND_PORT)->port;
    return "http://127.0.0.1:" + std::to_string(port) + path;
}

void ResourceServer::SetFault(const std::string& path, Fault fault) {
    const std::lock_guard lock(mutex_);
    faults_[path] = fault;
}

void ResourceServer::DropEach(int nth) {
    const std::lock_guard lock(mutex_);
    dropsEach_ = nth;
}

// Hands the list over and leaves an empty one, so the next call tells only of requests that came
// after this one.
std::vector<std::string> ResourceServer::Requests() {
    const std::lock_guard lock(mutex_);
    return std::exchange(requests_, {});
}
