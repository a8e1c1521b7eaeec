/*
 * Checks that a process which runs a command as its child passes on the exit code, and that the
 * command can still save when that process is ended. Start forks a copy of the test program to be
 * the parent, Comes waits for files that the shell script touches, and ExitOf collects the
 * parent's status. Script and test tell each other nothing except through these files.
 */
#include "gameserver/Child.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <functional>
#include <thread>

namespace {

class ChildTest : public testing::Test {
protected:
    ~ChildTest() override { std::filesystem::remove_all(folder_); }

    // A program that runs this one as its child.
    pid_t Start(const std::string& script) const {
        const pid_t parent = fork();
        if (parent == 0) {
            Child::HoldSignals();
            // Leaves without the exit handlers and unwritten buffers that the fork copied from the
            // test program.
            _exit(Child::Run({"/bin/sh", "-c", "cd " + folder_.string() + "; " + script}));
        }
        return parent;
    }
    bool Comes(const std::string& file) const {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
        while (!std::filesystem::exists(folder_ / file) && std::chrono::steady_clock::now() < end)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return std::filesystem::exists(folder_ / file);
    }
    static int ExitOf(pid_t program) {
        int status = 0;
        waitpid(program, &status, 0);
        // An end by signal comes out negative, so it can't be taken for an exit code: SIGKILL
        // gives -9, "exit 5" gives 5.
        return WIFEXITED(status) ? WEXITSTATUS(status) : -WTERMSIG(status);
    }

    const std::filesystem::path folder_ = [] {
        std::filesystem::path folder = testing::TempDir() + "child" + std::to_string(getpid());
        std::filesystem::create_directories(folder);
        return folder;
    }();
    // Plays until it is told to end, and then has something to save.
    const std::string game = "trap 'touch saved; exit 5' TERM; touch started; while :; do sleep 0.01; done";
};

TEST_F(ChildTest, TheExitCodeIsTheGames) {
    EXPECT_EQ(ExitOf(Start("exit 0")), 0);
    EXPECT_EQ(ExitOf(Start("exit 2")), 2);
    // The shell kills itself here, and Run turns that into an ordinary exit code, 128 + 9 = 137.
    EXPECT_EQ(ExitOf(Start("kill -9 $$")), 128 + SIGKILL);
}

TEST_F(ChildTest, WhoeverEndsTheServerEndsTheGameInOrder) {
    for (const int signal : {SIGTERM, SIGKILL}) {
        // Both rounds share the folder, and files left from the first would satisfy Comes at once
        // in the second.
        std::filesystem::remove(folder_ / "started");
        std::filesystem::remove(folder_ / "saved");
        const pid_t server = Start(game);
        ASSERT_TRUE(Comes("started"));
        kill(server, signal);
        // A parent ended by SIGKILL can't pass anything on any more, yet the script must still get
        // the TERM that its trap waits for.
        EXPECT_TRUE(Comes("saved")) << signal;
        EXPECT_EQ(ExitOf(server), signal == SIGKILL ? -SIGKILL : 5);
    }
}

}  // namespace
