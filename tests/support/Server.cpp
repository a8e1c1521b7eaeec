/*
 * Leads games to a server, either one inside the test or one in a forked process. Both ways write
 * a small settings file with the server's address. The forked server sends its address through a
 * pipe, as the parent can't know it before the server exists.
 */
#include "support/Server.h"

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <stdexcept>

#include "engine/data/Settings.h"
#include "engine/system/Http.h"
#include "engine/system/Program.h"

void NameServer(const std::string& address, const std::string& more) {
    const auto file = std::filesystem::path(testing::TempDir()) / ("server-" + std::to_string(getpid()));
    // The text in more is pasted in behind the last value, so it has to begin with a comma.
    std::ofstream(file) << R"({"version": "RELEASE", "API_Server_URL_Release": ")" << address
                        << R"(", "API_Server_Secret_Release": "a secret")" << more << "}";
    Settings::SetFiles({file});
    std::filesystem::remove(file);
}

ServerProcess::ServerProcess(const std::filesystem::path& folder) : settings_(folder / "settings.json") {
    int ends[2];
    if (pipe(ends) != 0) throw std::runtime_error("no pipe");
    process_ = fork();
    if (process_ == 0) {
        const GameServer server(folder, "a secret");
        const std::string address = server.Address() + "\n";
        (void)!write(ends[1], address.data(), address.size());
        while (true) pause();
    }
    // With this end closed here, a child that dies early ends the read below instead of blocking
    // it.
    close(ends[1]);
    for (char letter; read(ends[0], &letter, 1) == 1 && letter != '\n';) address_ += letter;
    close(ends[0]);
    std::ofstream(settings_) << R"({"version": "RELEASE", "LocalServices": true, "API_Server_URL_Release": ")"
                             << address_ << R"(", "API_Server_Secret_Release": "a secret"})";
}

ServerProcess::~ServerProcess() {
    kill(process_, SIGKILL);
    waitpid(process_, nullptr, 0);
}

ServerTest::ServerTest() {
    NameServer(server.Address());
    Program::SetServers({server.Address()});
}

ServerTest::~ServerTest() {
    // The member server outlives this body, so Http closes while the server still runs.
    Program::SetServers({});
    Http::Close();
}
