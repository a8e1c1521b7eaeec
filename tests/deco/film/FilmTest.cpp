/*
 * Measures how long a new player needs from the title to the first greeting at home, with the film
 * played out, skipped, ended by the back key or absent. SecondsToTheHome adds two steps of its own
 * to the script of a game, which note the clock at either end, and returns the difference. What
 * the game said meanwhile is left in game.said for the tests to look at.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>

#include "deco/film/CGVideoManager.h"
#include "deco/story/StorySubSystem.h"
#include "engine/system/Steps.h"
#include "engine/time/Clock.h"
#include "support/PlayedGame.h"

namespace {

namespace fs = std::filesystem;

// A new player on his way home, past the film.
class FilmTest : public testing::Test {
protected:
    FilmTest() { fs::create_directories(pack_); }

    // How many seconds after the title somebody greets him at home, if he does this on the way.
    double SecondsToTheHome(const std::string& steps = "") {
        // The game gets a folder of links to the real pack, so that one entry can be left out
        // without touching the pack itself.
        for (const auto& entry : fs::directory_iterator("build/pack"))
            if (entry.path().filename() != missing)
                fs::create_directory_symlink(fs::absolute(entry), pack_ / entry.path().filename());
        double began = 0, seconds = 0;
        Steps::Register("begin", [&](const std::string&) { return [&] { return Note(began); }; });
        Steps::Register("arrive", [&](const std::string&) { return [&] { return Arrive(seconds); }; });
        EXPECT_EQ(game.Run("tap UI/AgreeButton\ntap ButtonGroup/PlayButton\nbegin\n" + steps + "\narrive\n",
                           {"--content", pack_}),
                  0);
        return seconds - began;
    }

    // Name of the entry to leave out of the pack. It must be set before SecondsToTheHome, which
    // makes the links.
    std::string missing;
    PlayedGame game;

private:
    static Routine Note(double& time) {
        time = Clock::RealTime();
        co_return;
    }
    static Routine Arrive(double& time) {
        const auto isThere = [](const char* name) { return SceneObject::FindActive(name) != nullptr; };
        co_await Until([] { return StorySubSystem::Instance().IsShowing(); });
        time = Clock::RealTime();
        // Checked at the very moment of the greeting: the film must have cleared away its window
        // and the mask by then.
        EXPECT_FALSE(isThere("UICGVideo") || isThere("BlackMask"));
        EXPECT_FALSE(CGVideoManager::Instance().IsVideoPlaying());
    }

    // Must stay below game, whose folder it is made from: members are initialized in the order
    // they are declared.
    const fs::path pack_ = game.folder / "pack";
};

TEST_F(FilmTest, LeadsHomeWhenItIsOver) {
    const double seconds = SecondsToTheHome();
    EXPECT_GT(seconds, 15);
    EXPECT_LT(seconds, 22);
    EXPECT_EQ(game.said, "");
}

TEST_F(FilmTest, CanBeSkippedAfterThreeSeconds) {
    const double seconds = SecondsToTheHome("tap SkipButton");
    EXPECT_GT(seconds, 3);
    EXPECT_LT(seconds, 7);
    EXPECT_EQ(game.said, "");
}

TEST_F(FilmTest, EndsAtTheBackKeyOnceItCanBeSkipped) {
    const double seconds = SecondsToTheHome("wait 120\nback\nwait 180\nback");
    // The lower bound speaks against the first, earlier press having ended the film.
    EXPECT_GT(seconds, 3);
    EXPECT_LT(seconds, 7);
    EXPECT_EQ(game.said, "");
}

TEST_F(FilmTest, WithoutItTheHomeStandsThere) {
    missing = "CG";
    EXPECT_LT(SecondsToTheHome(), 4);
    // One line is said about the missing film, no more.
    EXPECT_EQ(std::ranges::count(game.said, '\n'), 1) << game.said;
}

}  // namespace
