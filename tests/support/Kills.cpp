#include "support/Kills.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <random>
#include <thread>

void KillGames(int player, const std::function<void()>& live, const std::function<void()>& check) {
    const char* wanted = std::getenv("KILLS");
    const int kills = ((wanted ? std::atoi(wanted) : 32) + 3) / 4;
    std::minstd_rand chance(unsigned(player + 1));
    for (int round = 0; round < kills && !testing::Test::HasFailure(); ++round) {
        const pid_t game = fork();
        if (game == 0) {
            live();
            _exit(0);
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(30 + chance() % 200));
        kill(game, SIGKILL);
        waitpid(game, nullptr, 0);
        check();
    }
}
