#include <benchmark/benchmark.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <ctime>
#include <filesystem>
#include <thread>

#include "engine/data/FileWriter.h"
#include "engine/data/Preferences.h"
#include "engine/data/Settings.h"
#include "engine/objects/ObjectWorld.h"
#include "engine/system/Program.h"
#include "gameserver/GameServer.h"
#include "network/BIManager.h"
#include "support/Saves.h"

namespace {

// How long this thread has worked so far, in milliseconds: the server's own work is none of the game's.
double Work() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return 1000 * double(time.tv_sec) + 1e-6 * double(time.tv_nsec);
}

// What the player feels of it when reports leave: the longest frame from the making of a batch to its answer,
// while so many wait.
void SendEvents(benchmark::State& state) {
    const auto folder = std::filesystem::temp_directory_path() / ("events" + std::to_string(getpid()));
    GameServer server(folder / "server", "secret");
    FileWriter::Replace(folder / "settings", R"({"version": "RELEASE", "API_Server_Secret_Release": "secret",
        "API_Server_URL_Release": ")" + server.Address() +
                                                 "\"}");
    Settings::SetFiles({folder / "settings"});
    ProvideKey();
    Preferences::Open(folder);
    Preferences::SetInt("GDPR", 1);
    Program::SetServers({server.Address()});
    StorageManager::Instance().Init();
    auto& reports = BIManager::Instance();
    reports.Start();

    double longest = 0;
    for (auto _ : state) {
        while (reports.WaitingEvents().size() < std::size_t(state.range(0)))
            reports.SendCommonGameEvent(0,
                                        {"a report of the usual length, which says what has happened here"});
        for (double seconds = 17; reports.WaitingEvents().size() == std::size_t(state.range(0));
             seconds = 0.01) {
            const double worked = Work();
            Program::Frame(seconds);
            longest = std::max(longest, Work() - worked);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    state.counters["longest_frame_ms"] = longest;
    ObjectWorld::Instance().Clear();
    Preferences::Close();
    std::filesystem::remove_all(folder);
}
BENCHMARK(SendEvents)->Arg(128)->Arg(4096)->Iterations(50)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
