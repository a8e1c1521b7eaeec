#pragma once

#include <chrono>
#include <filesystem>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "LocalServer.h"

// A web server on this machine that hands out a folder, as publishers' servers do, and misbehaves where a
// test wants it to. It runs on threads of its own until it is destroyed.
class ResourceServer {
public:
    // What goes wrong with one path.
    struct Fault {
        int status = 0;                       // Answers with this one and an error page.
        bool drops = false;                   // Hangs up without a word.
        bool ignoresRange = false;            // Always sends the whole file.
        std::optional<std::size_t> cutAfter;  // Hangs up after so many bytes,
        bool stalls = false;                  // or falls silent there.
        bool spoils = false;                  // Sends as many bytes, but wrong ones.
        std::size_t adds = 0;                 // Sends so many more than it has named.
        std::string movedTo;                  // Names another address.
        std::chrono::milliseconds delay{0};   // Thinks before it answers.
    };

    // Without a port it takes a free one.
    explicit ResourceServer(std::filesystem::path folder, int port = 0);

    // "http://127.0.0.1:40123" and the path, which begins with a slash.
    std::string Address(const std::string& path = "") const { return web_.Address(path); }
    // An empty path stands for all that have no fault of their own.
    void SetFault(const std::string& path, Fault fault);
    // Hangs up on each third request, say, whatever it is for.
    void DropEach(int nth);
    // What was asked for since the last call: "GET /a.ab bytes=10-20".
    std::vector<std::string> Requests();

private:
    struct Transfer;

    bool Answer(const WebRequest& request);

    std::filesystem::path folder_;
    std::mutex mutex_;
    std::map<std::string, Fault> faults_;
    std::vector<std::string> requests_;
    int dropsEach_ = 0, asked_ = 0;
    LocalServer web_;  // Goes first: whoever is still being answered needs the others.
};
