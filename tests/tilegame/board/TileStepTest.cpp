/*
 * Runs the whole game with a script of steps and checks its exit code and what it said: 0 for a
 * script that went through, 1 for a step that couldn't be done, 2 for a level or script that is
 * refused.
 */
#include <gmock/gmock.h>

#include "engine/system/Steps.h"
#include "levels/LevelSources.h"
#include "support/PlayedGame.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

using testing::HasSubstr;

namespace {

const std::vector<std::string> level = {"--level", "10005"};

// The whole game, started with a level and played by a steps file.
class TileStepTest : public testing::Test {
protected:
    TileStepTest() {
        // Registered before Run reads the script, so that "look" is known there.
        Steps::Register("look", [this](const std::string&) { return [this] { return Look(); }; });
    }

    PlayedGame game;
    bool isWon = false;

private:
    Routine Look() {
        // The window can be asked for only while the game runs, so the answer is kept for after
        // Run.
        isWon = UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIGameSuccess);
        co_return;
    }
};

TEST_F(TileStepTest, WinsALevelInItsScene) {
    // The known solution becomes one line for each tap, such as "tile 12"; the wait gives the
    // window time to open.
    std::string steps;
    for (const int tile : LevelSources::Read("content").Taps(10005))
        steps += "tile " + std::to_string(tile) + "\n";
    EXPECT_EQ(game.Run(steps + "wait 90\nlook\n", level), 0);
    EXPECT_EQ(game.said, "");
    EXPECT_TRUE(isWon);
}

TEST_F(TileStepTest, ATileThatNeverComesFreeEndsTheRun) {
    EXPECT_EQ(game.Run("tile 1020\n", level), 1);
    EXPECT_THAT(game.said, HasSubstr("line 1: tile 1020 can't be tapped"));
}

TEST_F(TileStepTest, RefusesWhatIsNoLevelOrNoTile) {
    EXPECT_EQ(game.Run("", {"--level", "99999"}), 2) << "without a step the answer is waited for";
    EXPECT_EQ(game.said, "there is no level 99999\n");
    EXPECT_EQ(game.Run("tile first\n", level), 2);
    EXPECT_THAT(game.said, HasSubstr("\"first\" is no number of a tile"));
}

}  // namespace
