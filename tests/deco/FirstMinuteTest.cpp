#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "engine/objects/Scenes.h"
#include "engine/system/Program.h"

namespace {

// What every new player does, in the real game: nothing goes wrong, and nobody waits for him in vain.
TEST(FirstMinute, LeadsFromTheConsentToASofaAndIntoALevel) {
    const std::filesystem::path folder = testing::TempDir() + "minute" + std::to_string(getpid());
    testing::internal::CaptureStderr();
    const std::vector<std::string> arguments = {"--headless",
                                                "--content",
                                                "build/pack",
                                                "--data",
                                                folder,
                                                "--steps",
                                                "tests/deco/first_minute.steps"};
    EXPECT_EQ(Program::Run(arguments, "minute", [] { Scenes::Load("Start"); }), 0);
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
    std::filesystem::remove_all(folder);
}

}  // namespace
