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
#include "network/APIManager.h"
#include "network/account/AccountManager.h"
#include "protocol/error_code.pb.h"
#include "protocol/profile.pb.h"
#include "support/Saves.h"
#include "support/Year.h"

namespace {

using namespace QuorraKit::Network::API::Protocol;
using Time = std::chrono::steady_clock;

constexpr double frameLength = 1.0 / 60;

// How long this thread has worked so far, in seconds. The server is on the same machine: when it takes its
// turn, that is no work of the game's.
double Work() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + 1e-9 * double(time.tv_nsec);
}

double Since(Time::time_point start) { return std::chrono::duration<double>(Time::now() - start).count(); }

// A player after a year, logged in at a server that has other progress of his, just as long.
class YearOnline {
public:
    YearOnline() {
        FileWriter::Replace(folder_ / "settings",
                            R"({"version": "RELEASE", "API_Server_Secret_Release": "secret",
            "API_Server_URL_Release": ")" +
                                server_.Address() + "\"}");
        Settings::SetFiles({folder_ / "settings"});
        ProvideKey();
        Preferences::Open(folder_);
        StorageManager::Instance().Init();
        PlayForAYear();
        server_.Memory().Run("INSERT INTO profiles VALUES (1, 1, ?, 0)",
                             {StorageManager::Instance().ToJson()});
        Program::SetServers({server_.Address()});
        AccountManager::Instance().token = server_.LogIn(1);
        AccountManager::Instance().loginStatus = LoginStatus::LOGIN;
        // A save costs its frame as much as this does. It has a benchmark of its own, so the first ones go
        // ahead.
        for (int i = 0; i < 3000; ++i) Program::Frame(frameLength);
    }
    ~YearOnline() {
        ObjectWorld::Instance().Clear();
        Preferences::Close();
        std::filesystem::remove_all(folder_);
    }

private:
    const std::filesystem::path folder_ =
        std::filesystem::temp_directory_path() / ("year-online" + std::to_string(getpid()));
    GameServer server_{folder_ / "server", "secret"};
};

// What the player feels of it when his progress goes to the server and comes back: the longest frame.
void SendAYear(benchmark::State& state) {
    YearOnline year;
    double longest = 0;
    for (auto _ : state) {
        std::string json = StorageManager::Instance().ToJson();
        state.counters["bytes"] = double(json.size());
        bool isOver = false;
        auto begin = Time::now();
        double worked = Work();
        CUpdateProfile request;
        request.mutable_profile()->set_json(std::move(json));
        APIManager::Instance().Send<CUpdateProfile, SUpdateProfile>(
            request, {}, [&](ErrorCode, const std::string& reason, const SUpdateProfile* answer) {
                if (!answer || !answer->has_profile()) state.SkipWithError(reason.c_str());
                isOver = true;
            });
        while (!isOver) {
            Program::Frame(frameLength);
            longest = std::max(longest, Work() - worked);
            std::this_thread::sleep_for(std::chrono::duration<double>(frameLength - Since(begin)));
            begin = Time::now();
            worked = Work();
        }
    }
    state.counters["longest_frame_ms"] = 1000 * longest;
}
BENCHMARK(SendAYear)->Iterations(100)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
