/*
 * Opens a TCP socket on the loopback address and holds one scripted exchange per call of Answer,
 * which blocks until somebody calls.
 */
#include "support/Listener.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

Listener::Listener() : socket_(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    EXPECT_EQ(bind(socket_, reinterpret_cast<sockaddr*>(&address), size), 0);
    EXPECT_EQ(listen(socket_, 5), 0);
    // The bind asked for port 0, so the system picked a free one; its number can be asked for only
    // now.
    getsockname(socket_, reinterpret_cast<sockaddr*>(&address), &size);
    place_ = "://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
}

Listener::~Listener() { close(socket_); }

std::string Listener::Answer(const std::string& end, const std::string& answer) const {
    const int caller = accept(socket_, nullptr, nullptr);
    std::string heard;
    // The end may arrive split over several reads, so it is sought in everything heard so far. A
    // caller who hangs up stops the loop as well.
    for (char bytes[4096]; heard.find(end) == heard.npos;) {
        const ssize_t size = read(caller, bytes, sizeof bytes);
        if (size <= 0) break;
        heard.append(bytes, std::size_t(size));
    }
    EXPECT_EQ(write(caller, answer.data(), answer.size()), ssize_t(answer.size()));
    close(caller);
    return heard;
}
