#pragma once

#include <memory>
#include <string>
#include <vector>

// A line to a web server that stays open, so that the server too can speak first. It never holds a frame up
// and calls nobody back: its owner moves it once a frame, and decides how long it may take to open.
class WebSocket {
public:
    enum class State { Opening, Open, Closed };
    struct Message {
        std::string bytes;
        bool isText = true;  // Then it is UTF-8.
    };

    // Calls the server; the address begins with http:// or https://.
    explicit WebSocket(const std::string& url);
    // Hangs up.
    ~WebSocket();

    // Waits until the line is open, if need be. On a closed one it is lost.
    void Send(const Message& message);
    // Sends what waits, and gives what has come since.
    std::vector<Message> Move();

    State Now() const;
    // Why it has closed, in words for the log.
    const std::string& Error() const;

    // What a server answers to a call with this key, if it knows the protocol and has read the call.
    static std::string ProofFor(const std::string& key);

private:
    struct Line;
    std::unique_ptr<Line> line_;
};
