#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/objects/Scenes.h"
#include "engine/system/Program.h"
#include "engine/system/Steps.h"
#include "tilegame/progression/formats/LevelSources.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

using testing::HasSubstr;

namespace {

// The whole game, started with a level and played by a steps file.
class TileStepTest : public testing::Test {
protected:
    TileStepTest() : folder_(testing::TempDir() + "tile steps" + std::to_string(getpid())) {
        std::filesystem::create_directories(folder_);
        Steps::Register("look", [this](const std::string&) { return [this] { return Look(); }; });
    }
    ~TileStepTest() override { std::filesystem::remove_all(folder_); }

    // The exit code; what was written to standard error stays in `said`.
    int Run(const std::string& level, const std::string& steps) {
        std::ofstream(folder_ / "steps") << steps;
        testing::internal::CaptureStderr();
        const int code = Program::Run({"--headless", "--content", "build/pack", "--data", folder_, "--level",
                                       level, "--steps", folder_ / "steps"},
                                      "tile steps", [] { Scenes::Load("Start"); });
        said = testing::internal::GetCapturedStderr();
        return code;
    }

    std::string said;
    bool isWon = false;

private:
    Routine Look() {
        isWon = UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIGameSuccess);
        co_return;
    }

    std::filesystem::path folder_;
};

TEST_F(TileStepTest, WinsALevelInItsScene) {
    std::string steps;
    for (const int tile : LevelSources::Read("content").Taps(10005))
        steps += "tile " + std::to_string(tile) + "\n";
    EXPECT_EQ(Run("10005", steps + "wait 90\nlook\n"), 0);
    EXPECT_EQ(said, "");
    EXPECT_TRUE(isWon);
}

TEST_F(TileStepTest, ATileThatNeverComesFreeEndsTheRun) {
    EXPECT_EQ(Run("10005", "tile 1020\n"), 1);
    EXPECT_THAT(said, HasSubstr("line 1: tile 1020 can't be tapped"));
}

TEST_F(TileStepTest, RefusesWhatIsNoLevelOrNoTile) {
    EXPECT_EQ(Run("99999", ""), 2) << "without a step the answer is waited for";
    EXPECT_EQ(said, "there is no level 99999\n");
    EXPECT_EQ(Run("10005", "tile first\n"), 2);
    EXPECT_THAT(said, HasSubstr("\"first\" is no number of a tile"));
}

}  // namespace
