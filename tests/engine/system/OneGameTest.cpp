/*
 * Lets two processes compete for one folder. SetUp forks a child that takes the folder as the
 * first game and goes on updating, while the test itself plays the second. What the child was told
 * to open comes back through a file, and signals stop, wake or kill it.
 */
#include "engine/system/OneGame.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <stdexcept>

#include "engine/system/Program.h"

namespace {

// A game in a folder with a very long name, which writes down the links that it is to open.
class OneGameTest : public testing::Test {
protected:
    // Worked out before the fork, so both processes use the same paths.
    const std::filesystem::path root = testing::TempDir() + "one-game-" + std::to_string(getpid());
    const std::filesystem::path folder = root / std::string(200, 'a');
    const std::filesystem::path links = root / "links";
    pid_t other = 0;

    void SetUp() override {
        int ready[2];
        ASSERT_EQ(pipe(ready), 0);
        other = fork();
        if (other == 0) {
            Program::LinkOpened().Add([this](const std::string& link) { std::ofstream(links) << link; });
            // The result is also the length of what is written: one byte for a game that has got
            // the folder.
            const bool isOpen = OneGame::Begin(folder, true, "");
            (void)!write(ready[1], "x", isOpen);
            while (isOpen) {
                OneGame::Update();
                usleep(1000);
            }
            // Leaves without running the test program's own ending in the child.
            _exit(1);
        }
        char sign;
        // Waits for the child's byte; otherwise the test could take the folder first.
        ASSERT_EQ(read(ready[0], &sign, 1), 1);
    }
    void TearDown() override {
        // The child goes first, since it would make its folder anew if that were deleted while it
        // runs.
        KillOther();
        OneGame::End();
        std::filesystem::remove_all(root);
    }

    void KillOther() const {
        kill(other, SIGKILL);
        // Returns only when the child is dead, and its hold on the folder with it.
        waitpid(other, nullptr, 0);
    }
    std::string Links() const {
        std::ifstream file(links);
        return {std::istreambuf_iterator(file), {}};
    }
};

TEST_F(OneGameTest, TheSecondLeadsToTheFirst) {
    EXPECT_FALSE(OneGame::Begin(folder, true, ""));
    EXPECT_EQ(Links(), "");
    // Begin comes back only after the first game has opened the link, so the file can be read at
    // once.
    EXPECT_FALSE(OneGame::Begin(folder, true, "rovanti://open?route=coupon"));
    EXPECT_EQ(Links(), "rovanti://open?route=coupon");

    KillOther();
    EXPECT_TRUE(OneGame::Begin(folder, true, "")) << "whoever was killed leaves the folder free";
}

TEST_F(OneGameTest, NobodyWaitsForeverForAGameThatStandsStill) {
    // A stopped process still holds its folder but can't answer.
    kill(other, SIGSTOP);
    EXPECT_THROW(OneGame::Begin(folder, true, ""), std::runtime_error);
    EXPECT_TRUE(OneGame::Begin(root / "another", true, ""));
}

TEST_F(OneGameTest, AFolderThatIsDeletedIsTakenAnew) {
    // Stopped meanwhile, so that it can't act on a folder that is only half deleted. Once awake,
    // it has about five seconds to notice.
    kill(other, SIGSTOP);
    std::filesystem::remove_all(folder);
    kill(other, SIGCONT);
    for (int wait = 0; wait < 5000 && !std::filesystem::exists(folder / "game.door"); ++wait) usleep(1000);
    EXPECT_FALSE(OneGame::Begin(folder, true, ""));
}

}  // namespace
