/*
 * Plays the game from its first scene with a steps file and checks which scene is up at the end. A
 * test hands its taps to SeenAfter, which puts waits around them and a closing "look". That step
 * is registered in the fixture's constructor and stores the scene's name, which SeenAfter returns
 * when Play is done.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <utility>

#include "engine/objects/SceneObject.h"
#include "engine/objects/Scenes.h"
#include "engine/system/Steps.h"
#include "support/PlayedGame.h"

namespace {

// The whole game from its first scene on, played by a steps file.
class WayHomeTest : public testing::Test {
protected:
    WayHomeTest() {
        Steps::Register("look", [this](const std::string&) { return [this] { return Look(); }; });
    }

    // The scene that the player sees some seconds after he did this on the title.
    std::string SeenAfter(const std::string& steps) {
        // Just the first run of a test taps AgreeButton: exchange gives the old flag and clears it
        // for later runs.
        const char* begin = std::exchange(isNew_, false) ? "tap UI/AgreeButton\n" : "";
        // The inner brackets make a std::string first, as two char pointers can't be added.
        game.Play(begin + ("wait 300\n" + steps) + "\nwait 300\nlook\n");
        return seen_;
    }

    PlayedGame game;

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
    for (const auto& entry : std::filesystem::recursive_directory_iterator(game.folder / "DownLoad"))
        if (entry.is_regular_file()) std::filesystem::resize_file(entry, entry.file_size() / 2);
    EXPECT_EQ(SeenAfter("tap ButtonGroup/PlayButton"), "DecorationStart");
}

TEST_F(WayHomeTest, ATapOnATileLeadsNowhere) { EXPECT_EQ(SeenAfter("tap Heap/Bear 1"), "LoginScene"); }

}  // namespace
