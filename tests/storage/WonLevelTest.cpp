#include <gmock/gmock.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/objects/Scenes.h"
#include "engine/system/Program.h"
#include "engine/system/Steps.h"
#include "storage/StorageManager.h"
#include "storage/resources/CoinModel.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/formats/LevelSources.h"

namespace {

const std::filesystem::path folder = testing::TempDir() + "won level" + std::to_string(getpid());

Routine Say(int pipe) {
    // A run without a window plays seconds in an instant, and the disk needs its time.
    bool isSaved = false;
    StorageManager::Instance().AfterSaved([&] { isSaved = true; });
    co_await Until([&] { return isSaved; });
    const int now[] = {InGameLevelSubSystem::Instance().GetCurLevelID(), CoinModel::Instance().CoinNumber()};
    (void)!write(pipe, now, sizeof now);
    co_return;
}

// Plays the first level with these steps, among them "say", which tells through the pipe what comes next
// and how many coins there are.
void Play(const std::string& steps, int pipe) {
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "steps") << steps;
    Steps::Register("say", [pipe](const std::string&) { return [pipe] { return Say(pipe); }; });
    Program::Run({"--headless", "--level", "10001", "--content", "build/pack", "--data", folder, "--steps",
                  folder / "steps"},
                 "won level", [] { Scenes::Load("Start"); });
}

// The whole game, with fingers on the tiles: it is killed while the end of the level is on the screen.
TEST(WonLevel, StaysWonAndPaidWhenTheGameIsKilled) {
    std::string steps;
    for (const int tile : LevelSources::Read("content").Taps(10001))
        steps += "tile " + std::to_string(tile) + "\n";
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    const pid_t game = fork();
    if (game == 0) {
        Play(steps + "wait 120\nsay\nwait 1000000\n", ends[1]);
        _exit(1);
    }
    int now[2] = {};
    ASSERT_EQ(read(ends[0], now, sizeof now), long(sizeof now));
    EXPECT_THAT(now, testing::ElementsAre(10002, 50));
    kill(game, SIGKILL);
    waitpid(game, nullptr, 0);

    Play("wait 300\nsay\n", ends[1]);
    ASSERT_EQ(read(ends[0], now, sizeof now), long(sizeof now));
    EXPECT_THAT(now, testing::ElementsAre(10002, 50));
    std::filesystem::remove_all(folder);
}

}  // namespace
