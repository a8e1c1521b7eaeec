#include <fmt/format.h>
#include <gmock/gmock.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <cstring>
#include <random>
#include <set>
#include <thread>

#include "engine/data/Preferences.h"
#include "engine/system/Http.h"
#include "engine/system/Log.h"
#include "engine/system/Program.h"
#include "engine/time/Clock.h"
#include "gameserver/GameServer.h"
#include "network/BIManager.h"
#include "support/Saves.h"
#include "support/Server.h"

// What the game reports has to reach the server once, whatever happens on the way. Here answers are lost,
// refused or late, the network goes and comes, and the game is killed with its server at any instant: a
// hundred times, or as often as the variable KILLS says.

namespace {

constexpr std::int64_t hour = 3'600'000;
constexpr std::int64_t firstDay = 1'800'000'000'000;

// What the game tells while it lives: that it reports this event now, that all up to this one are on the
// disk, or what went wrong.
struct Message {
    enum Kind : int { Reports, Safe, Wrong } kind;
    int number = 0;
    char text[112] = {};
};

// One life of the game. Its minutes take milliseconds.
class Life {
public:
    Life(int pipe, unsigned seed, int life) : pipe_(pipe), chance_(seed), begin_(firstDay + life * hour) {}

    // Reports events from this number on. The last life meets no more misfortune, and ends when the server
    // has everything.
    [[noreturn]] void Play(const std::filesystem::path& folder, int number, bool isLast) {
        Log::SetHandler([this](LogLevel level, const std::string& line) {
            if (level == LogLevel::Error) TellFault(line);
        });
        try {
            GameServer server(folder / "server", "a secret");
            isLast ? BeKind(server) : BeUnkind(server);
            Begin(folder, server.Address());
            if (isLast)
                while (!BIManager::Instance().WaitingEvents().empty()) Frame(1);
            else
                for (int frames = Below(30);; --frames) {
                    if (frames == 0) DieWithin(std::chrono::microseconds(Below(5000)));
                    Step(number);
                }
        } catch (const std::exception& error) {
            TellFault(error.what());
        }
        _exit(0);
    }

private:
    int Below(int end) { return int(chance_() % unsigned(end)); }
    void Tell(const Message& message) { (void)!write(pipe_, &message, sizeof message); }
    void TellFault(const std::string& text) {
        Message message{Message::Wrong};
        std::strncpy(message.text, text.c_str(), sizeof message.text - 1);
        Tell(message);
    }

    // In the middle of whatever its threads, and those of its server, are doing then.
    static void DieWithin(std::chrono::microseconds time) {
        std::thread([time] {
            std::this_thread::sleep_for(time);
            kill(getpid(), SIGKILL);
        }).detach();
    }

    // Lives are hours apart, though they last for moments: nothing may look alike that isn't.
    std::string Time() const { return std::to_string(begin_); }
    void BeKind(GameServer& server) { server.Misbehave({.time = Time()}, 10'000); }
    void BeUnkind(GameServer& server) {
        int refusals = Below(4);  // Six of them would end a batch.
        for (int answers = 0; answers < 300; ++answers) {
            GameServer::Fault fault{.delay = std::chrono::milliseconds(Below(4) ? 0 : Below(20)),
                                    .isLost = Below(3) == 0,
                                    .time = Time()};
            if (Below(8) == 0) fault.status = 503;
            if (Below(8) == 0 && refusals-- > 0) fault.code = 18;
            server.Misbehave(fault);
        }
    }

    void Begin(const std::filesystem::path& folder, const std::string& address) {
        NameServer(address);
        Program::SetServers({address});
        Preferences::Open(folder / "device");
        Clock::SetWallTime(begin_);
        StorageManager::Instance().Init();
        Preferences::SetInt("GDPR", 1);
        BIManager::Instance().Start();
    }

    static void Frame(double seconds) {
        Program::Frame(seconds);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }

    void Step(int& number) {
        using Program::Reachability;
        auto& reports = BIManager::Instance();
        // On a busy machine few batches get through, and a full queue would have to drop something.
        const bool isFull = reports.WaitingEvents().size() > BIManager::MAX_QUEUE_SIZE / 2;
        for (int count = isFull || Below(10) ? 0 : Below(20); count > 0; --count) {
            Tell({Message::Reports, ++number});
            reports.SendCommonGameEvent(0, {std::to_string(number)});
        }
        if (Below(4) == 0) {
            reports.LocalBackupImmediately();
            Preferences::AfterWritten([this, number] { Tell({Message::Safe, number}); });
        }
        if (Below(20) == 0) Program::SetNetwork(Below(2) ? Reachability::None : Reachability::LocalNetwork);
        Frame(Below(3) ? 1.0 / 60 : Below(20));
        std::this_thread::sleep_for(std::chrono::milliseconds(Below(6)));  // Time for the server.
    }

    const int pipe_;
    std::minstd_rand chance_;
    const std::int64_t begin_;
};

class EventKillTest : public SaveTest, public testing::WithParamInterface<int> {
protected:
    // Lets the game live until it is killed, or to its end.
    std::vector<Message> Live(unsigned seed, int life, int number, bool isLast) const {
        int ends[2];
        if (pipe(ends) != 0) throw std::runtime_error("no pipe");
        const pid_t game = fork();
        if (game == 0) {
            close(ends[0]);
            Life(ends[1], seed, life).Play(folder, number, isLast);
        }
        close(ends[1]);
        std::vector<Message> told;
        for (Message message; read(ends[0], &message, sizeof message) == sizeof message;)
            told.push_back(message);
        close(ends[0]);
        waitpid(game, nullptr, 0);
        return told;
    }

    // The numbers of all events that the server has counted, in their order.
    std::vector<int> Counted() const {
        constexpr std::string_view before = "params: \"";
        std::vector<int> numbers;
        Database memory(folder / "server/server.db");
        for (const auto& row : memory.Run("SELECT event FROM events ORDER BY rowid"))
            if (const auto at = row.Text(0).find(before); at != std::string::npos)
                numbers.push_back(std::atoi(row.Text(0).c_str() + at + before.size()));
        return numbers;
    }
};

TEST_P(EventKillTest, EachEventThatWasOnTheDiskIsCountedOnceAndInItsPlace) {
    const char* wanted = std::getenv("KILLS");
    const int kills = ((wanted ? std::atoi(wanted) : 100) + 7) / 8;
    std::minstd_rand chance(unsigned(GetParam() + 1));
    std::filesystem::create_directories(folder);
    int last = 0;
    std::set<int> safe;
    for (int life = 0; life <= kills && !HasFailure(); ++life) {
        int newest = last;
        for (const Message& message : Live(unsigned(chance()), life, last, life == kills)) {
            EXPECT_NE(message.kind, Message::Wrong) << "life " << life << ": " << message.text;
            if (message.kind == Message::Reports) newest = message.number;
            if (message.kind == Message::Safe)
                for (int number = last + 1; number <= message.number; ++number) safe.insert(number);
        }
        last = newest;
    }

    const std::vector<int> counted = Counted();
    EXPECT_EQ(std::ranges::adjacent_find(counted, std::greater_equal<>()), counted.end())
        << "twice, or in another order: " << *std::ranges::adjacent_find(counted, std::greater_equal<>());
    std::vector<int> lost;
    std::ranges::set_difference(safe, counted, std::back_inserter(lost));
    EXPECT_THAT(lost, testing::IsEmpty());
    std::printf("%d kills; of %d events %zu were on the disk, and %zu were counted\n", kills, last,
                safe.size(), counted.size());
}

// Several at a time, each with a folder of its own.
INSTANTIATE_TEST_SUITE_P(Players, EventKillTest, testing::Range(0, 8));

}  // namespace
