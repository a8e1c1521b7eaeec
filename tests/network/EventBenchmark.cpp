#include <benchmark/benchmark.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <ctime>
#include <filesystem>
#include <thread>
#include <vector>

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

// A game that reports to a server on this machine. Its settings are read once, so all runs share it.
class Reporter {
public:
    Reporter() {
        FileWriter::Replace(folder_ / "settings",
                            R"({"version": "RELEASE", "API_Server_Secret_Release": "secret",
            "API_Server_URL_Release": ")" +
                                server_.Address() + "\"}");
        Settings::SetFiles({folder_ / "settings"});
        ProvideKey();
        Preferences::Open(folder_);
        Preferences::SetInt("GDPR", 1);
        Program::SetServers({server_.Address()});
        StorageManager::Instance().Init();
        BIManager::Instance().Start();
        SendBatch(1);
    }
    ~Reporter() {
        ObjectWorld::Instance().Clear();
        Preferences::Close();
        std::filesystem::remove_all(folder_);
    }

    // Lets so many events wait until the first of them have been answered, and gives the work of the longest
    // frame.
    static double SendBatch(std::size_t waiting) {
        auto& reports = BIManager::Instance();
        while (reports.WaitingEvents().size() < waiting)
            reports.SendCommonGameEvent(0, {"a report of the usual length, which says what has happened"});
        double longest = 0;
        for (double seconds = 17; reports.WaitingEvents().size() >= waiting; seconds = 0.01) {
            const double worked = Work();
            Program::Frame(seconds);
            longest = std::max(longest, Work() - worked);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return longest;
    }

private:
    const std::filesystem::path folder_ =
        std::filesystem::temp_directory_path() / ("reporter" + std::to_string(getpid()));
    GameServer server_{folder_ / "server", "secret"};
};

// What the player feels of it when reports leave while so many wait: the longest frame.
void SendEvents(benchmark::State& state) {
    static const Reporter reporter;
    std::vector<double> frames;
    for (auto _ : state) frames.push_back(Reporter::SendBatch(std::size_t(state.range(0))));
    std::ranges::sort(frames);
    state.counters["longest_frame_ms"] = frames.back();
    state.counters["usual_frame_ms"] = frames[frames.size() / 2];
}
BENCHMARK(SendEvents)->Arg(128)->Arg(4096)->Iterations(50)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
