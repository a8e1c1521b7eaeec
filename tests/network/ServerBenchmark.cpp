#include <benchmark/benchmark.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <ctime>
#include <filesystem>
#include <thread>
#include <vector>

#include "engine/data/Preferences.h"
#include "engine/objects/ObjectWorld.h"
#include "engine/system/Program.h"
#include "gameserver/GameServer.h"
#include "network/APIManager.h"
#include "network/BIManager.h"
#include "network/account/AccountManager.h"
#include "protocol/error_code.pb.h"
#include "protocol/profile.pb.h"
#include "support/Saves.h"
#include "support/Server.h"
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

// A game with a server on this machine. Its address is read once, so all of them share the server.
class OnlineGame {
protected:
    OnlineGame() {
        NameServer(server_.Address());
        ProvideKey();
        Preferences::Open(Shared().folder / "device");
        StorageManager::Instance().Init();
    }
    ~OnlineGame() {
        ObjectWorld::Instance().Clear();
        Preferences::Close();
        std::filesystem::remove_all(Shared().folder / "device");
    }

    GameServer& server_ = Shared().server;

private:
    struct Place {
        ~Place() { std::filesystem::remove_all(folder); }
        const std::filesystem::path folder =
            std::filesystem::temp_directory_path() / ("online" + std::to_string(getpid()));
        GameServer server{folder / "server", "a secret"};
    };
    static Place& Shared() {
        static Place place;
        return place;
    }
};

// A player after a year, logged in at a server that has other progress of his, just as long.
class YearOnline : OnlineGame {
public:
    YearOnline() {
        PlayForAYear();
        server_.Memory().Run("INSERT OR REPLACE INTO profiles VALUES (1, 1, ?, 0)",
                             {StorageManager::Instance().ToJson()});
        Program::SetServers({server_.Address()});
        AccountManager::Instance().token = server_.LogIn(1);
        AccountManager::Instance().loginStatus = LoginStatus::LOGIN;
        // A save costs its frame as much as this does. It has a benchmark of its own, so the first ones go
        // ahead.
        for (int i = 0; i < 3000; ++i) Program::Frame(frameLength);
    }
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

// A player whose game has much to report.
class Reporter : OnlineGame {
public:
    Reporter() {
        Preferences::SetInt("GDPR", 1);
        Program::SetServers({server_.Address()});
        BIManager::Instance().Start();
        SendBatch(1);
    }

    // Lets so many events wait until the first of them have been answered, and gives the work of the longest
    // frame, in milliseconds.
    static double SendBatch(std::size_t waiting) {
        auto& reports = BIManager::Instance();
        while (reports.WaitingEvents().size() < waiting)
            reports.SendCommonGameEvent({}, {"a report of the usual length, which says what has happened"});
        double longest = 0;
        for (double seconds = 17; reports.WaitingEvents().size() >= waiting; seconds = 0.01) {
            const double worked = Work();
            Program::Frame(seconds);
            longest = std::max(longest, 1000 * (Work() - worked));
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return longest;
    }
};

// What the player feels of it when reports leave while so many wait: the longest frame.
void SendEvents(benchmark::State& state) {
    const Reporter reporter;
    std::vector<double> frames;
    for (auto _ : state) frames.push_back(Reporter::SendBatch(std::size_t(state.range(0))));
    std::ranges::sort(frames);
    state.counters["longest_frame_ms"] = frames.back();
    state.counters["usual_frame_ms"] = frames[frames.size() / 2];
}
BENCHMARK(SendEvents)->Arg(128)->Arg(4096)->Iterations(50)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
