/*
 * Lets games live in forked processes, kills them at chosen moments and judges how they ended.
 * LiveAndDie forks and waits; a child passes if it was killed by SIGKILL or left with 0. KillGames
 * repeats this, with DieIn as the killer, and has each game's remains checked before the next one
 * begins.
 */
#include "support/Kills.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>

#include <cstdlib>
#include <cstring>
#include <exception>
#include <random>
#include <string>
#include <thread>

#include "engine/data/Preferences.h"
#include "engine/objects/ObjectWorld.h"
#include "engine/system/Log.h"
#include "engine/system/Program.h"
#include "storage/StorageManager.h"

namespace {

constexpr unsigned longestLife = 300;  // Seconds.

[[noreturn]] void Fail(const std::string& fault) {
    std::fprintf(stderr, "The game: %s\n", fault.c_str());
    _exit(1);
}

}  // namespace

void LiveAndDie(const std::function<void()>& live) {
    // This comes before the fork, so the child doesn't inherit a running world or open
    // preferences.
    ObjectWorld::Instance().Clear();
    Preferences::Close();
    const pid_t game = fork();
    if (game == 0) {
        // The alarm ends the child with SIGALRM, which isn't SIGKILL, so a life that is too long
        // fails the test.
        alarm(longestLife);
        Log::SetHandler([](LogLevel level, const std::string& line) {
            if (level == LogLevel::Error) Fail(line);
        });
        // A failed expectation in the child would be unknown to the parent. As an exception it
        // reaches Fail and becomes exit code 1.
        GTEST_FLAG_SET(throw_on_failure, true);
        try {
            live();
        } catch (const std::exception& error) {
            Fail(error.what());
        }
        _exit(0);
    }
    int end = 0;
    waitpid(game, &end, 0);
    EXPECT_TRUE(WIFSIGNALED(end) ? WTERMSIG(end) == SIGKILL : WEXITSTATUS(end) == 0)
        << "a game hasn't lived: " << (WIFSIGNALED(end) ? strsignal(WTERMSIG(end)) : "it says why");
}

void DieIn(std::chrono::microseconds time) {
    // Being static, the thread starts with the first call only; later calls change nothing,
    // whatever their time.
    static const std::thread death([time] {
        std::this_thread::sleep_for(time);
        kill(getpid(), SIGKILL);
    });
}

int ShareOfKills(int usual, int players) {
    const char* wanted = std::getenv("KILLS");
    // Rounded up: 32 kills for 4 players are 35 / 4 = 8 each, and 10 kills are 13 / 4 = 3.
    return ((wanted ? std::atoi(wanted) : usual) + players - 1) / players;
}

void KillGames(int player, const std::function<void()>& begin, const std::function<void()>& play,
               const std::function<void()>& check) {
    // Each player has the same moments in every run. A seed of 0 would count as 1, so without the
    // + 1 players 0 and 1 would share theirs.
    std::minstd_rand chance(unsigned(player + 1));
    for (int kills = ShareOfKills(32, 4); kills > 0 && !testing::Test::HasFailure(); --kills) {
        // The time, 0 to 199 ms, is drawn before the fork. Drawn in the child, it would leave the
        // parent's generator where it was, and all games would get the same time.
        LiveAndDie([&, time = std::chrono::milliseconds(chance() % 200)] {
            begin();
            StorageManager::Instance().AfterSaved([=] { DieIn(time); });
            while (true) {
                play();
                Program::Frame(1.0 / 60);
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
            }
        });
        check();
    }
}
