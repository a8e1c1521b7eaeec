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
    const auto saved = StorageManager::Instance().GetStorage<StorageMain>();
    EXPECT_TRUE(saved->DailyLoginTime.Contains(1));
    const auto tiles = saved->InventoryData.TileGroupInBag.Get(100104);
    EXPECT_TRUE(tiles && tiles->TilesAlreadyGot.Count() == 2) << "the first turn is arranged";
    EXPECT_EQ(saved->Spin.WaitingPrize, 0);
    co_return;
}

// In the real game, without any server: both come up by themselves, and give something.
TEST(Gifts, WaitAtHomeAfterTheFifthAndTheTenthWin) {
    const std::filesystem::path folder = testing::TempDir() + "gifts" + std::to_string(getpid());
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "steps") << std::ifstream("tests/shop/gifts.steps").rdbuf() << "\nlook at gifts\n";
    Steps::Register("look", [](const std::string&) { return LookAround; });

    testing::internal::CaptureStderr();
    const std::vector<std::string> arguments = {"--headless", "--content", "build/pack",    "--data",
                                                folder,       "--steps",   folder / "steps"};
    EXPECT_EQ(Program::Run(arguments, "gifts", [] { Scenes::Load("Start"); }), 0);
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
    std::filesystem::remove_all(folder);
}

}  // namespace
