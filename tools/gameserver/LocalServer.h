#pragma once

#include <atomic>
#include <chrono>
#include <functional>
#include <map>
#include <string>
#include <string_view>

struct MHD_Connection;
struct MHD_Daemon;

// A request that has arrived as a whole.
struct WebRequest {
    using Headers = std::map<std::string_view, std::string>;

    std::string method, path, body;
    MHD_Connection* connection = nullptr;

    // Both are empty when there is none. The name of a header may be in any letters.
    std::string Header(std::string_view name) const;
    std::string Argument(std::string_view name) const;

    // Each gives false when it can't be done.
    bool Answer(int status, const std::string& body, const Headers& headers = {}) const;
    // Makes a line of it that stays open until `talk` returns. `early` is what has come behind the request.
    bool KeepOpen(std::function<void(int socket, const std::string& early)> talk) const;
};

// A web server that only this machine can reach. Each of its visitors has a thread of his own, until the
// server is destroyed.
class LocalServer {
public:
    static constexpr std::chrono::hours forEver{24};

    // `answer` sends the answer, or gives false to hang up without a word. Without a port it takes a free
    // one. Whoever comes before it is open waits.
    LocalServer(int port, std::function<bool(const WebRequest&)> answer);
    ~LocalServer();
    // Begins to answer: once all is there that answers need.
    void Open();

    // "http://127.0.0.1:40123" and the path, which begins with a slash.
    std::string Address(const std::string& path = "") const;
    // Sleeps for a while, or until the server ends.
    void Wait(std::chrono::milliseconds time) const;
    bool IsEnding() const { return isEnding_; }

private:
    struct Visit;

    std::function<bool(const WebRequest&)> answer_;
    std::atomic<bool> isEnding_ = false;
    int door_;
    MHD_Daemon* daemon_ = nullptr;
};
