#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <utility>

#include "engine/objects/SceneObject.h"
#include "engine/objects/Scenes.h"
#include "engine/system/Program.h"
#include "engine/system/Steps.h"

namespace {

// The whole game from its first scene on, played by a steps file.
class WayHomeTest : public testing::Test {
protected:
    WayHomeTest() : folder_(testing::TempDir() + "way home" + std::to_string(getpid())) {
        std::filesystem::create_directories(folder_);
        Steps::Register("look", [this](const std::string&) { return [this] { return Look(); }; });
    }
    ~WayHomeTest() override { std::filesystem::remove_all(folder_); }

    // The scene that the player sees some seconds after he did this on the title.
    std::string SeenAfter(const std::string& steps) {
        const char* begin = std::exchange(isNew_, false) ? "tap UI/AgreeButton\n" : "";
        std::ofstream(folder_ / "steps") << begin << "wait 300\n" << steps << "\nwait 300\nlook\n";
        const std::vector<std::string> arguments = {"--headless", "--content", "build/pack",     "--data",
                                                    folder_,      "--steps",   folder_ / "steps"};
        testing::internal::CaptureStderr();
        EXPECT_EQ(Program::Run(arguments, "way home", [] { Scenes::Load("Start"); }), 0);
        EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
        return seen_;
    }

    const std::filesystem::path folder_;

private:
    Routine Look() {
        seen_ = SceneObject::FindActive("Windows/Loading") ? "the loading screen" : Scenes::Current();
        co_return;
    }

    std::string seen_;
    bool isNew_ = true;
};

TEST_F(WayHomeTest, TheTitleStaysUntilTapped) { EXPECT_EQ(SeenAfter(""), "LoginScene"); }

TEST_F(WayHomeTest, ThePlayButtonLeadsHome) {
    EXPECT_EQ(SeenAfter("tap ButtonGroup/PlayButton"), "DecorationStart");
}

TEST_F(WayHomeTest, HalvedFilesKeepNobodyFromHome) {
    SeenAfter("");
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder_ / "DownLoad"))
        if (entry.is_regular_file()) std::filesystem::resize_file(entry, entry.file_size() / 2);
    EXPECT_EQ(SeenAfter("tap ButtonGroup/PlayButton"), "DecorationStart");
}

TEST_F(WayHomeTest, ATapOnATileLeadsNowhere) { EXPECT_EQ(SeenAfter("tap Heap/Bear 1"), "LoginScene"); }

}  // namespace
