/*
 * Runs a WebSocket against a local listener that gives bad answers, and against addresses that
 * lead nowhere. In each case the line must close by itself, hand over no message and leave a
 * reason in Error. EndOf drives the line by calling Move until then.
 */
#include "engine/system/WebSocket.h"

#include <gmock/gmock.h>

#include <chrono>
#include <thread>

#include "support/Listener.h"

namespace {

using State = WebSocket::State;

// Moves it until it has closed, for ten seconds at most, and tells why.
std::string EndOf(WebSocket& line) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    while (line.Now() != State::Closed && std::chrono::steady_clock::now() < end) {
        // Nothing the server sent may come out as a message, not even the text frame that follows
        // a greeting with the wrong key.
        EXPECT_TRUE(line.Move().empty());
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_EQ(line.Now(), State::Closed);
    return line.Error();
}

TEST(WebSocketTest, OnlyAServerThatKnowsTheProtocolIsListenedTo) {
    const std::string greeting = "HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\n";
    const struct {
        std::string answer, error;
    } cases[] = {
        {"", "hung up"},
        {"HTTP/1.1 403 Forbidden\r\n\r\n", "403"},
        {greeting, "hung up"},
        {greeting + "Sec-WebSocket-Accept: dGhlIHNhbXBsZSBub25jZQ==\r\n\r\n\x81\x01x", "101"},
        {std::string(100000, 'x'), "doesn't greet"},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.answer.substr(0, 120));
        const Listener listener;
        std::string heard;
        std::thread server([&] { heard = listener.Answer("\r\n\r\n", test.answer); });
        WebSocket line("http" + listener.Place() + "/socket.io/?token=a%20b");
        // Queued before any greeting; the request heard must still end at its blank line, without
        // this text.
        line.Send({"secret"});
        EXPECT_THAT(EndOf(line), testing::HasSubstr(test.error));
        // The thread writes to heard, so it may be read only after the join.
        server.join();
        EXPECT_THAT(heard, testing::StartsWith("GET /socket.io/?token=a%20b HTTP/1.1\r\nHost: 127.0.0.1:"));
        EXPECT_THAT(heard, testing::EndsWith("\r\n\r\n"));
    }
}

TEST(WebSocketTest, AWrongAddressClosesTheLine) {
    // The listener is a temporary and gone after this statement; only its address is kept.
    std::string unused = Listener().Place();
    for (const std::string& address : {std::string("file:///etc/passwd"), std::string(), "http" + unused}) {
        WebSocket line(address);
        EXPECT_NE(EndOf(line), "");
    }
}

}  // namespace
