#include "support/Server.h"

#include <chrono>
#include <fstream>
#include <thread>

#include "engine/data/Settings.h"
#include "engine/system/Http.h"
#include "engine/system/Program.h"

ServerTest::ServerTest() {
    const auto file = folder / "settings.json";
    std::ofstream(file) << R"({"version": "RELEASE", "API_Server_URL_Release": ")" << server.Address()
                        << R"(", "API_Server_Secret_Release": "a secret"})";
    Settings::SetFiles({file});
    Program::SetServers({server.Address()});
}

ServerTest::~ServerTest() {
    Program::SetServers({});
    Http::Close();
}

bool ServerTest::Comes(const std::function<bool()>& moment, int seconds) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
    while (!moment() && std::chrono::steady_clock::now() < end) {
        Frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return moment();
}
