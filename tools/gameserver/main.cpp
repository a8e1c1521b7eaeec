// The servers of one device, on this machine: the game's own, and one that hands out files. It plays them
// until it is ended, or until the game ends that it has started.

#include <sys/mman.h>
#include <unistd.h>

#include <cstdio>
#include <cstring>
#include <exception>
#include <optional>
#include <stdexcept>
#include <string>

#include "Child.h"
#include "GameServer.h"
#include "PlayersSettings.h"
#include "ResourceServer.h"
#include "engine/data/NumberIn.h"

static constexpr const char* usage =
    "usage: gameserver FOLDER [--port N] [--files FOLDER [--delay MILLISECONDS] [--silence] [--cut BYTES]\n"
    "                         [--wrong] [--drop N]] [--play GAME OPTIONS...]\n"
    "  FOLDER     where it keeps what it knows, and writes settings.json for the game\n"
    "  --port     the game server's; the files are at the next one\n"
    "  --files    hands out this folder as the resource server, which on a bad day\n"
    "  --delay    waits before each answer\n"
    "  --silence  never answers\n"
    "  --cut      hangs up after so many bytes\n"
    "  --wrong    sends wrong bytes\n"
    "  --drop     hangs up on every Nth request\n"
    "  --play     starts the game, and ends with it\n";

namespace {

// Zero and empty mean "not asked for": port 0 takes a free one, drop 0 drops nothing, no files
// means no resource server, and without a game the program waits to be ended.
struct Options {
    std::filesystem::path folder, files;
    int port = 0, drop = 0;
    ResourceServer::Fault fault;
    std::vector<std::string> game;
};

// The text is null when an option stands last without its number. That has to throw, as Parse has
// by then stepped past the end of the arguments. Negative numbers are refused, which leaves -1
// free to mean "not a number".
int Number(const char* text) {
    const int number = NumberIn<int>(text ? text : "").value_or(-1);
    if (number < 0) throw std::invalid_argument("a number is expected");
    return number;
}

Options Parse(char** arguments) {
    Options options;
    if (!*arguments || **arguments == '-') throw std::invalid_argument("which folder?");
    options.folder = *arguments++;
    while (const char* option = *arguments++) {
        const auto is = [&](const char* name) { return !std::strcmp(option, name); };
        // Everything after this belongs to the game, so its options are never looked at here, even
        // if they have the same names.
        if (is("--play")) {
            while (*arguments) options.game.push_back(*arguments++);
            if (options.game.empty()) throw std::invalid_argument("which game?");
            return options;
        }
        // --silence and --delay set the same field, so the later one counts. --files without an
        // existing folder behind it matches nothing and ends up as unknown.
        if (is("--silence"))
            options.fault.delay = LocalServer::forEver;
        else if (is("--wrong"))
            options.fault.spoils = true;
        else if (is("--files") && *arguments && std::filesystem::is_directory(*arguments))
            options.files = *arguments++;
        else if (is("--port"))
            options.port = Number(*arguments++);
        else if (is("--delay"))
            options.fault.delay = std::chrono::milliseconds(Number(*arguments++));
        else if (is("--cut"))
            options.fault.cutAfter = Number(*arguments++);
        else if (is("--drop"))
            options.drop = Number(*arguments++);
        else
            throw std::invalid_argument(std::string("unknown: ") + option);
    }
    return options;
}

// Another device's server writes its own addresses into settings.json. So the game gets these once more,
// where nobody else can write.
std::string OwnFile(const std::string& text) {
    // Stays open and has no close-on-exec flag, so a started program inherits it and finds the
    // text under the same number, say "/proc/self/fd/7". If the file can't be created, the write
    // fails as well and throws.
    const int file = memfd_create("servers", 0);
    if (write(file, text.data(), text.size()) != ssize_t(text.size()))
        throw std::runtime_error("there is no memory for the settings");
    return "/proc/self/fd/" + std::to_string(file);
}

int Run(Options options) {
    Child::HoldSignals();
    using Json = PlayersSettings::Json;
    // emplace adds only what is missing, so secrets of an earlier run and entries made by hand
    // stay. The server below has to use the secret that comes back from here, since the one just
    // made may not have been taken.
    const Json settings = PlayersSettings::Change(options.folder, [](Json& settings) {
        settings.emplace("API_Server_Secret_Release", GameServer::MadeByChance());
        settings.emplace("AesKey", GameServer::MadeByChance());
        settings.emplace("Socket_IO_Enabled", true);
        settings.emplace("LocalServices", true);
    });
    std::optional<ResourceServer> files;
    if (!options.files.empty()) {
        // With --port 8000 the files are at 8001. Without a port both servers look for free ones.
        files.emplace(options.files, options.port ? options.port + 1 : 0);
        files->SetFault("", options.fault);
        files->DropEach(options.drop);
    }
    GameServer server(options.folder, settings["API_Server_Secret_Release"], options.port,
                      files ? files->Address("/") : "");
    // Known only now, because a server without a given port has its address once it runs.
    const Json addresses{{"API_Server_URL_Release", server.Address()},
                         {"Res_Server_URL_Release", server.filesAddress},
                         {"gpstore_url", server.Address() + "/store"},
                         {"facebook_url", server.Address() + "/our_page"},
                         {"fbAvatarUrl", server.PictureAddress("share/{0}.png")}};
    // Unlike emplace above, update overwrites: addresses of an earlier run are of no use.
    PlayersSettings::Change(options.folder, [&](Json& settings) { settings.update(addresses); });

    const std::string file = (options.folder / "settings.json").string();
    if (options.game.empty()) {
        std::printf("%s\nThe game finds it with --settings %s\n", addresses.dump(4).c_str(), file.c_str());
        // Output into a pipe is buffered, and whoever reads it needs the addresses while this
        // program is still waiting.
        std::fflush(stdout);
        Child::AwaitEnd();
        return 0;
    }
    const std::vector<std::string> found{"--settings", file, "--settings", OwnFile(addresses.dump())};
    // Goes between the program's name and its own options: "game --x" becomes "game --settings
    // FILE --settings /proc/self/fd/7 --x". Parse has made sure that there is a name.
    options.game.insert(options.game.begin() + 1, found.begin(), found.end());
    return Child::Run(options.game);
}

}  // namespace

// Parse relies on the null that ends the arguments. Wrong arguments print the usage too, other
// failures only their message, and both end with 2. Otherwise the result is what Run returns.
int main(int, char** arguments) {
    try {
        return Run(Parse(arguments + 1));
    } catch (const std::invalid_argument& error) {
        std::fprintf(stderr, "%s\n%s", error.what(), usage);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
    }
    return 2;
}
