#include <fmt/format.h>
#include <gmock/gmock.h>

#include <chrono>
#include <cstdlib>
#include <random>
#include <set>
#include <thread>

#include "engine/data/Preferences.h"
#include "engine/system/Http.h"
#include "engine/system/Program.h"
#include "engine/time/Clock.h"
#include "gameserver/GameServer.h"
#include "network/BIManager.h"
#include "support/Kills.h"
#include "support/Saves.h"
#include "support/Server.h"

// What the game reports has to reach the server once, whatever happens on the way. Here answers are lost,
// refused or late, the network goes and comes, and the game is killed with its server at any instant: a
// hundred times, or as often as the variable KILLS says.

namespace {

constexpr std::int64_t hour = 3'600'000;
constexpr std::int64_t firstDay = 1'800'000'000'000;

// What the game notes while it lives: that it reports this event now, or that all up to this one are on the
// disk.
struct Note {
    enum Kind : int { Reports, Safe } kind;
    int number = 0;
};

// One life of the game. Its minutes take milliseconds.
class Life {
public:
    Life(const Diary<Note>& diary, unsigned seed, int life)
        : diary_(diary), chance_(seed), begin_(firstDay + life * hour) {}

    // Reports events from this number on. The last life meets no more misfortune, and ends when the server
    // has everything.
    void Play(const std::filesystem::path& folder, int number, bool isLast) {
        GameServer server(folder / "server", "a secret");
        isLast ? BeKind(server) : BeUnkind(server);
        Begin(folder, server.Address());
        if (isLast) {
            while (!BIManager::Instance().WaitingEvents().empty()) Frame(1);
            return;
        }
        for (int frames = Below(30);; --frames) {
            if (frames == 0) DieIn(std::chrono::microseconds(Below(5000)));
            Step(number);
        }
    }

private:
    int Below(int end) { return int(chance_() % unsigned(end)); }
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
            diary_.Write({Note::Reports, ++number});
            reports.SendCommonGameEvent({}, {std::to_string(number)});
        }
        if (Below(4) == 0) {
            reports.LocalBackupImmediately();
            Preferences::AfterWritten([this, number] { diary_.Write({Note::Safe, number}); });
        }
        if (Below(20) == 0) Program::SetNetwork(Below(2) ? Reachability::None : Reachability::LocalNetwork);
        Frame(Below(3) ? 1.0 / 60 : Below(20));
        std::this_thread::sleep_for(std::chrono::milliseconds(Below(6)));  // Time for the server.
    }

    const Diary<Note>& diary_;
    std::minstd_rand chance_;
    const std::int64_t begin_;
};

class EventKillTest : public SaveTest, public testing::WithParamInterface<int> {
protected:
    // Lets the game live until it is killed, or to its end, and reads its notes.
    std::vector<Note> Live(unsigned seed, int life, int number, bool isLast) const {
        const Diary<Note> diary;
        LiveAndDie([&] { Life(diary, seed, life).Play(folder, number, isLast); });
        return diary.Read();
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
    const int kills = ShareOfKills(100);
    std::minstd_rand chance(unsigned(GetParam() + 1));
    std::filesystem::create_directories(folder);
    int last = 0;
    std::set<int> safe;
    for (int life = 0; life <= kills && !HasFailure(); ++life) {
        int newest = last;
        for (const Note& note : Live(unsigned(chance()), life, last, life == kills)) {
            if (note.kind == Note::Reports) newest = note.number;
            if (note.kind == Note::Safe)
                for (int number = last + 1; number <= note.number; ++number) safe.insert(number);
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
