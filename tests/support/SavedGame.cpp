/*
 * Plays whole games one after another over one folder, each in a forked child, so that what one
 * leaves on the disk is there for the next while the test's own process stays as it was.
 */
#include "support/SavedGame.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <vector>

#include "engine/objects/Scenes.h"
#include "engine/system/Program.h"

SavedGame::SavedGame() : folder_(testing::TempDir() + "saved game" + std::to_string(getpid())) {
    std::filesystem::create_directories(folder_);
}

SavedGame::~SavedGame() { std::filesystem::remove_all(folder_); }

void SavedGame::PlayOn(const std::string& day, const std::string& steps) const {
    const pid_t game = fork();
    if (game == 0) {
        testing::internal::CaptureStderr();
        const std::vector<std::string> options = {"--headless", "--content", "build/pack", "--data", folder_,
                                                  "--date",     day,         "--steps",    steps};
        const int code = Program::Run(options, "season", [] { Scenes::Load("Start"); });
        // _exit passes over the exit handlers that the child has inherited from the test.
        _exit(code == 0 && testing::internal::GetCapturedStderr().empty() ? 0 : 1);
    }
    // Should waitpid fail, the -1 stays and counts as a failure.
    int result = -1;
    waitpid(game, &result, 0);
    EXPECT_EQ(result, 0) << steps;
}
