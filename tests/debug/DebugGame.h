#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

#include "engine/objects/Scenes.h"
#include "engine/system/Program.h"

// The whole game with its panel, played by a steps file from the moment in which the player agrees.
class DebugGameTest : public testing::Test {
protected:
    DebugGameTest() { std::filesystem::create_directories(folder); }
    ~DebugGameTest() override { std::filesystem::remove_all(folder); }

    // The exit code; what was written to standard error stays in `said`.
    int Run(const std::string& steps, const std::vector<std::string>& more = {}) {
        std::ofstream(folder / "steps") << "tap UI/AgreeButton\n" << steps;
        std::vector<std::string> options = {"--debug", "--headless", "--content", "build/pack",
                                            "--data",  folder,       "--steps",   folder / "steps"};
        options.insert(options.end(), more.begin(), more.end());
        testing::internal::CaptureStderr();
        const int code = Program::Run(options, "panel", [] { Scenes::Load("Start"); });
        said = testing::internal::GetCapturedStderr();
        return code;
    }

    // What the game has written into a file of its folder.
    std::string Read(const std::string& name) const {
        std::ifstream file(folder / name);
        return {std::istreambuf_iterator<char>(file), {}};
    }

    const std::filesystem::path folder = testing::TempDir() + "panel" + std::to_string(getpid());
    std::string said;
};
