#include <gtest/gtest.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "deco/film/CGVideoManager.h"
#include "deco/story/StorySubSystem.h"
#include "engine/objects/Scenes.h"
#include "engine/system/Program.h"
#include "engine/system/Steps.h"
#include "engine/time/Clock.h"

namespace {

namespace fs = std::filesystem;

// A new player on his way home, past the film.
class FilmTest : public testing::Test {
protected:
    FilmTest() { fs::create_directories(folder_ / "pack"); }
    ~FilmTest() override { fs::remove_all(folder_); }

    // How many seconds after the title somebody greets him at home, if he does this on the way.
    double SecondsToTheHome(const std::string& steps = "") {
        for (const auto& entry : fs::directory_iterator("build/pack"))
            if (entry.path().filename() != missing)
                fs::create_directory_symlink(fs::absolute(entry), folder_ / "pack" / entry.path().filename());
        double began = 0, seconds = 0;
        Steps::Register("begin", [&](const std::string&) { return [&] { return Note(began); }; });
        Steps::Register("arrive", [&](const std::string&) { return [&] { return Arrive(seconds); }; });
        std::ofstream(folder_ / "steps") << "tap UI/AgreeButton\ntap ButtonGroup/PlayButton\nbegin\n"
                                         << steps << "\narrive\n";
        testing::internal::CaptureStderr();
        EXPECT_EQ(Program::Run({"--headless", "--content", folder_ / "pack", "--data", folder_ / "data",
                                "--steps", folder_ / "steps"},
                               "film", [] { Scenes::Load("Start"); }),
                  0);
        errors_ = testing::internal::GetCapturedStderr();
        return seconds - began;
    }

    std::string missing, errors_;

private:
    static Routine Note(double& time) {
        time = Clock::RealTime();
        co_return;
    }
    static Routine Arrive(double& time) {
        const auto isThere = [](const char* name) { return SceneObject::FindActive(name) != nullptr; };
        co_await Until([] { return StorySubSystem::Instance().IsShowing(); });
        time = Clock::RealTime();
        EXPECT_FALSE(isThere("UICGVideo") || isThere("BlackMask"));
        EXPECT_FALSE(CGVideoManager::Instance().IsVideoPlaying());
    }

    const fs::path folder_ = testing::TempDir() + "film" + std::to_string(getpid());
};

TEST_F(FilmTest, LeadsHomeWhenItIsOver) {
    const double seconds = SecondsToTheHome();
    EXPECT_GT(seconds, 15);
    EXPECT_LT(seconds, 22);
    EXPECT_EQ(errors_, "");
}

TEST_F(FilmTest, CanBeSkippedAfterThreeSeconds) {
    const double seconds = SecondsToTheHome("tap SkipButton");
    EXPECT_GT(seconds, 3);
    EXPECT_LT(seconds, 7);
    EXPECT_EQ(errors_, "");
}

TEST_F(FilmTest, EndsAtTheBackKeyOnceItCanBeSkipped) {
    const double seconds = SecondsToTheHome("wait 120\nback\nwait 180\nback");
    EXPECT_GT(seconds, 3);
    EXPECT_LT(seconds, 7);
    EXPECT_EQ(errors_, "");
}

TEST_F(FilmTest, WithoutItTheHomeStandsThere) {
    missing = "CG";
    EXPECT_LT(SecondsToTheHome(), 4);
    EXPECT_EQ(std::ranges::count(errors_, '\n'), 1) << errors_;
}

}  // namespace
