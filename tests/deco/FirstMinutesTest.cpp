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

Routine LookAround() {
    const auto room = StorageManager::Instance().GetStorage<StorageMain>()->HomeData.Rooms.Get(1);
    EXPECT_EQ(room->Nodes.Get(400101)->SelectedItemId.Get(), "400101_honey");
    EXPECT_EQ(room->Nodes.Get(400102)->SelectedItemId.Get(), "400102_woven");
    co_return;
}

// What every new player does, in the real game: nothing goes wrong, and nobody waits for him in vain.
TEST(FirstMinutes, LeadFromTheConsentToTheSecondPiece) {
    const std::filesystem::path folder = testing::TempDir() + "minutes" + std::to_string(getpid());
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "steps") << std::ifstream("tests/deco/first_minutes.steps").rdbuf() << "\nlook\n";
    Steps::Register("look", [](const std::string&) { return LookAround; });

    testing::internal::CaptureStderr();
    const std::vector<std::string> arguments = {"--headless", "--content", "build/pack",    "--data",
                                                folder,       "--steps",   folder / "steps"};
    EXPECT_EQ(Program::Run(arguments, "minutes", [] { Scenes::Load("Start"); }), 0);
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
    std::filesystem::remove_all(folder);
}

}  // namespace
