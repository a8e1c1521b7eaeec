/*
 * Runs the whole program within the test's process, on a folder that lives as long as the object,
 * so that several runs share one player's progress.
 */
#include "support/PlayedGame.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <fstream>

#include "engine/objects/Scenes.h"
#include "engine/system/Program.h"

PlayedGame::PlayedGame() : folder(testing::TempDir() + "played game" + std::to_string(getpid())) {
    std::filesystem::create_directories(folder);
}

PlayedGame::~PlayedGame() { std::filesystem::remove_all(folder); }

void PlayedGame::Play(const std::string& steps, const std::vector<std::string>& options) {
    EXPECT_EQ(Run(steps, options), 0) << steps;
    EXPECT_EQ(said, "");
}

int PlayedGame::Run(const std::string& steps, const std::vector<std::string>& options) {
    // The stream is a temporary that closes at the end of this statement, so the steps are on disk
    // before the program reads them.
    std::ofstream(folder / "steps") << steps;
    std::vector<std::string> arguments = {"--headless", "--content", "build/pack",    "--data",
                                          folder,       "--steps",   folder / "steps"};
    arguments.insert(arguments.end(), options.begin(), options.end());
    testing::internal::CaptureStderr();
    const int code = Program::Run(arguments, "played", [] { Scenes::Load("Start"); });
    // Replaces what the run before has said, so Play judges its own run alone.
    said = testing::internal::GetCapturedStderr();
    return code;
}
