/*
 * Runs the whole program headless over a scripted list of steps and looks at what it leaves
 * behind. The test adds one step of its own, which runs inside the program and reads the stored
 * rooms while they are still loaded. The run succeeds with exit code 0 and an empty error stream.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/objects/Scenes.h"
#include "engine/system/Program.h"
#include "engine/system/Steps.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"

namespace {

Routine LookAtSofa() {
    const auto& home = StorageManager::Instance().GetStorage<StorageMain>()->HomeData;
    EXPECT_EQ(home.Rooms.Get(1)->Nodes.Get(400101)->SelectedItemId.Get(), "400101_honey");
    co_return;
}

// What every new player does, in the real game: nothing goes wrong, and nobody waits for him in vain.
TEST(FirstMinute, LeadsFromTheConsentToASofaAndIntoALevel) {
    const std::filesystem::path folder = testing::TempDir() + "minute" + std::to_string(getpid());
    std::filesystem::create_directories(folder);
    // The unnamed stream is closed at the end of this statement, so the file is complete before
    // Run reads it; "sofa" comes last.
    std::ofstream(folder / "steps") << std::ifstream("tests/deco/first_minute.steps").rdbuf() << "\nsofa\n";
    Steps::Register("sofa", [](const std::string&) { return LookAtSofa; });

    testing::internal::CaptureStderr();
    const std::vector<std::string> arguments = {"--headless", "--content", "build/pack",    "--data",
                                                folder,       "--steps",   folder / "steps"};
    EXPECT_EQ(Program::Run(arguments, "minute", [] { Scenes::Load("Start"); }), 0);
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
    std::filesystem::remove_all(folder);
}

}  // namespace
