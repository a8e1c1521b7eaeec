#pragma once

#include <string>

// A port of this machine where somebody may call, and nobody speaks unless a test does.
class Listener {
public:
    Listener();
    Listener(const Listener&) = delete;
    ~Listener();

    // "://127.0.0.1:40123"
    const std::string& Place() const { return place_; }
    // Takes one call, listens until the caller has said `end`, answers with these bytes and hangs up. Gives
    // what was heard.
    std::string Answer(const std::string& end, const std::string& answer) const;

private:
    int socket_;
    std::string place_;
};
