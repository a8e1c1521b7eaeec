#include "engine/data/Preferences.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>

#include "engine/system/Log.h"

namespace {

class PreferencesTest : public testing::Test {
protected:
    const std::filesystem::path folder =
        std::filesystem::path(testing::TempDir()) / ("preferences-" + std::to_string(getpid()));

    void SetUp() override { std::filesystem::remove_all(folder); }
    void TearDown() override {
        Preferences::Close();
        std::filesystem::remove_all(folder);
    }
};

TEST_F(PreferencesTest, OutliveTheProgram) {
    const std::string odd("'; DROP TABLE preferences; --\0end", 33);
    Preferences::Open(folder);
    Preferences::SetInt("coins", (std::int64_t(1) << 60) + 1);
    Preferences::SetFloat("volume", 1);
    Preferences::SetText(odd, odd);
    Preferences::SetText("gone", "soon");
    Preferences::Open(folder);
    Preferences::Delete("gone");

    Preferences::Open(folder);
    EXPECT_EQ(Preferences::GetInt("coins"), (std::int64_t(1) << 60) + 1);
    EXPECT_EQ(Preferences::GetFloat("volume", 0.5), 1) << "a whole fraction stays a fraction";
    EXPECT_EQ(Preferences::GetText(odd), odd);
    EXPECT_FALSE(Preferences::Has("gone"));
    EXPECT_EQ(Preferences::GetInt("volume", 7), 7) << "of another kind";

    Preferences::DeleteAll();
    Preferences::SetInt("new", 1);
    Preferences::Open(folder);
    EXPECT_FALSE(Preferences::Has("coins"));
    EXPECT_EQ(Preferences::GetInt("new"), 1);
}

// A price and its goods are written in one frame. Whenever the game is killed, both are there or neither.
TEST_F(PreferencesTest, AreKeptWholeByAKilledGame) {
    Preferences::Open(folder);
    Preferences::Close();
    int highest = 0;
    for (int round = 0; round < 12; ++round) {
        int ready[2];
        ASSERT_EQ(pipe(ready), 0);
        const pid_t game = fork();
        if (game == 0) {
            Preferences::Open(folder);
            for (std::int64_t i = highest + 1;; ++i) {
                Preferences::SetInt("coins spent", i);
                for (int item = 0; item < 20; ++item) Preferences::SetInt("item" + std::to_string(item), i);
                Preferences::SetInt("goods", i);
                Preferences::Flush();
                if (i == highest + 1) (void)!write(ready[1], "x", 1);
            }
        }
        char first;
        ASSERT_EQ(read(ready[0], &first, 1), 1);
        usleep(500 + 700 * round);
        kill(game, SIGKILL);
        waitpid(game, nullptr, 0);
        close(ready[0]);
        close(ready[1]);

        Preferences::Open(folder);
        const auto spent = int(Preferences::GetInt("coins spent"));
        EXPECT_GT(spent, highest) << "what was flushed is durable";
        EXPECT_EQ(Preferences::GetInt("goods"), spent);
        EXPECT_EQ(Preferences::GetInt("item7"), spent);
        highest = spent;
        Preferences::Close();
    }
}

TEST_F(PreferencesTest, BeginAnewWhenTheStoreIsDamaged) {
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "preferences.db") << std::string(8192, 'x');
    std::string errors;
    const auto before = Log::SetHandler([&](LogLevel, const std::string& line) { errors += line; });
    Preferences::Open(folder);
    Log::SetHandler(before);
    EXPECT_NE(errors.find("preferences.db is damaged"), errors.npos) << errors;
    EXPECT_TRUE(std::filesystem::exists(folder / "preferences.db.damaged"));
    Preferences::SetInt("coins", 5);
    Preferences::Open(folder);
    EXPECT_EQ(Preferences::GetInt("coins"), 5);
}

TEST_F(PreferencesTest, NameAFolderThatCannotBeWritten) {
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "file") << "in the way";
    try {
        Preferences::Open(folder / "file" / "data");
        FAIL();
    } catch (const std::runtime_error& error) {
        EXPECT_NE(std::string(error.what()).find("file/data: can't be written"), std::string::npos)
            << error.what();
    }
}

}  // namespace
