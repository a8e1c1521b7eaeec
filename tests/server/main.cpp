// Hands out a folder as the game's resource server would on a bad day, to see what the player sees then.

#include <charconv>
#include <csignal>
#include <cstdio>
#include <cstring>
#include <exception>
#include <stdexcept>
#include <string>

#include "support/ResourceServer.h"

static constexpr const char* usage =
    "usage: resource_server FOLDER [--port N] [--delay MILLISECONDS] [--silence] [--cut BYTES] [--wrong]\n"
    "                       [--drop N]\n"
    "  --delay    waits before each answer\n"
    "  --silence  never answers\n"
    "  --cut      hangs up after so many bytes\n"
    "  --wrong    sends wrong bytes\n"
    "  --drop     hangs up on every Nth request\n";

// A missing value arrives as null, which makes an empty range that from_chars refuses. "12x" fails
// because rest stops at the x, "-5" because it is below zero, and a number too large for an int
// because of its error code.
static int Number(const char* text) {
    int number = 0;
    const char* end = text ? text + std::strlen(text) : nullptr;
    const auto [rest, error] = std::from_chars(text, end, number);
    if (error != std::errc() || rest != end || number < 0)
        throw std::invalid_argument("a number is expected");
    return number;
}

// Walks through the arguments up to the null that ends them. An option that lacks its value hands
// that null to Number, which throws before the loop could step beyond it.
static void Run(char** arguments) {
    ResourceServer::Fault fault;
    int port = 0, drop = 0;
    const char* folder = *arguments++;
    if (!folder || !std::filesystem::is_directory(folder)) throw std::invalid_argument("which folder?");
    while (const char* option = *arguments++) {
        const auto is = [&](const char* name) { return !std::strcmp(option, name); };
        // Silence is a very long delay, so it shares a field with --delay and the later of the two
        // options wins.
        if (is("--silence"))
            fault.delay = std::chrono::hours(24);
        else if (is("--wrong"))
            fault.spoils = true;
        else if (is("--port"))
            port = Number(*arguments++);
        else if (is("--delay"))
            fault.delay = std::chrono::milliseconds(Number(*arguments++));
        else if (is("--cut"))
            fault.cutAfter = Number(*arguments++);
        else if (is("--drop"))
            drop = Number(*arguments++);
        else
            throw std::invalid_argument(std::string("unknown: ") + option);
    }

    // Blocked before the server starts its threads, so that they leave the signal to this one.
    sigset_t end;
    sigemptyset(&end);
    sigaddset(&end, SIGINT);
    sigaddset(&end, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &end, nullptr);
    ResourceServer server(folder, port);
    server.SetFault("", fault);
    server.DropEach(drop);
    std::printf("%s\n", server.Address("/").c_str());
    // A pipe is buffered, and from here on the program only waits, so without this a script that
    // started it wouldn't see the address.
    std::fflush(stdout);
    int signal = 0;
    // sigwait takes only signals that are blocked. It returns normally instead of killing the
    // process, so the server is still destroyed in good order.
    sigwait(&end, &signal);
}

// Wrong arguments and exceptions from the server alike end here, with the usage and a status of 2.
int main(int, char** arguments) {
    try {
        Run(arguments + 1);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n%s", error.what(), usage);
        return 2;
    }
}
