/*
 * Hands out files through libmicrohttpd and lets each answer go wrong as its fault says. Answer
 * notes the request and copies the fault under the mutex, then lets go of it before it waits and
 * reads the file. The finished body moves into a Transfer, from which the library fetches it piece
 * by piece.
 */
#include "ResourceServer.h"

#include <microhttpd.h>

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <fstream>
#include <iterator>
#include <utility>

#include "engine/data/Resources.h"

// One answer on its way.
struct ResourceServer::Transfer {
    const LocalServer& web;
    Fault fault;
    std::string body;

    // The full size has been announced, so stopping early looks like a broken connection. With a
    // body of 100 bytes and a cut after 30, the first calls give 30 bytes, and the one at position
    // 30 ends with an error.
    static ssize_t Read(void* user, std::uint64_t position, char* bytes, std::size_t most) {
        const Transfer& self = *static_cast<Transfer*>(user);
        const std::size_t end = std::min(self.fault.cutAfter.value_or(self.body.size()), self.body.size());
        if (position >= end) {
            if (self.fault.stalls) self.web.Wait(LocalServer::forEver);
            return MHD_CONTENT_READER_END_WITH_ERROR;
        }
        const std::size_t size = std::min(most, end - position);
        std::memcpy(bytes, self.body.data() + position, size);
        return ssize_t(size);
    }

    // The library calls this when it lets go of the response, which owns the Transfer.
    static void Free(void* user) { delete static_cast<Transfer*>(user); }
};

// Leaves what "bytes=10-20" asks for. Clients may name an end behind the file.
static int Cut(std::string& body, const std::string& range) {
    // Both ends count, so "bytes=10-20" leaves 11 bytes. For "bytes=10-" the last stays at the
    // size, and substr stops at the end of the body.
    std::size_t first = 0, last = body.size();
    if (std::sscanf(range.c_str(), "bytes=%zu-%zu", &first, &last) < 1) return MHD_HTTP_OK;
    if (first >= body.size() || last < first) {
        body.clear();
        return MHD_HTTP_RANGE_NOT_SATISFIABLE;
    }
    body = body.substr(first, last - first + 1);
    return MHD_HTTP_PARTIAL_CONTENT;
}

ResourceServer::ResourceServer(std::filesystem::path folder, int port)
    : folder_(std::move(folder)), web_(port, [this](const WebRequest& request) { return Answer(request); }) {
    web_.Open();
}

bool ResourceServer::Answer(const WebRequest& request) {
    const std::string range = request.Header("Range");
    Fault fault;
    {
        const std::lock_guard lock(mutex_);
        // Noted before any fault takes effect, so that requests without an answer are listed too.
        requests_.push_back(request.method + " " + request.path + (range.empty() ? "" : " ") + range);
        const auto found = faults_.find(request.path);
        // A path's own fault replaces the general one and isn't combined with it.
        fault = found == faults_.end() ? faults_[""] : found->second;
        // After DropEach(3) this hits the third request, the sixth and so on. It changes only this
        // request's copy of the fault.
        if (dropsEach_ && ++asked_ % dropsEach_ == 0) fault.drops = true;
    }
    // Waiting with the mutex held would stop all other requests as well.
    web_.Wait(fault.delay);
    if (fault.drops) return false;
    if (!fault.movedTo.empty())
        return request.Answer(MHD_HTTP_FOUND, "", {{MHD_HTTP_HEADER_LOCATION, fault.movedTo}});

    int status = fault.status;
    std::string body = "an error page";
    const std::string name = request.path.substr(1);
    std::ifstream file;
    if (Resources::IsSafePath(name)) file.open(folder_ / name, std::ios::binary);
    if (!status && !file.is_open()) status = MHD_HTTP_NOT_FOUND;
    if (!status) {
        status = MHD_HTTP_OK;
        body.assign(std::istreambuf_iterator<char>(file), {});
        if (!range.empty() && !fault.ignoresRange) status = Cut(body, range);
        if (fault.spoils)
            for (char& byte : body) byte ^= 1;
        // HEAD names the file's true size, and a GET then sends more: 105 bytes instead of 100
        // when 5 are added.
        if (request.method == MHD_HTTP_METHOD_GET) body.append(fault.adds, '+');
    }
    // Taken beforehand, because the call below moves the body away and its arguments have no fixed
    // order.
    const std::size_t size = body.size();
    MHD_Response* response = MHD_create_response_from_callback(
        size, 16384, &Transfer::Read, new Transfer{web_, fault, std::move(body)}, &Transfer::Free);
    const MHD_Result result = MHD_queue_response(request.connection, unsigned(status), response);
    // Gives up only this function's share: a queued response lives on until it has been sent.
    MHD_destroy_response(response);
    return result == MHD_YES;
}

void ResourceServer::SetFault(const std::string& path, Fault fault) {
    const std::lock_guard lock(mutex_);
    faults_[path] = fault;
}

void ResourceServer::DropEach(int nth) {
    const std::lock_guard lock(mutex_);
    dropsEach_ = nth;
}

std::vector<std::string> ResourceServer::Requests() {
    const std::lock_guard lock(mutex_);
    return std::exchange(requests_, {});
}
