/*
 * Checks that preferences survive whatever may happen to the game and its files: restarts, kills,
 * damage, deletion, locks, full disks and missing rights. Most tests set values, bring about one
 * mishap, open the folder again and compare. Values are set at once but written behind the frames,
 * so Flush, AfterWritten or a new Open is used wherever a test needs them on the disk. Preferences
 * and the log handler belong to the whole process, and the fixture gives each test a fresh folder
 * and closes everything afterwards.
 */
#include "engine/data/Preferences.h"

#include <gtest/gtest.h>
#include <sched.h>
#include <signal.h>
#include <sqlite3.h>
#include <sys/mount.h>
#include <sys/resource.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <fstream>
#include <thread>

#include "engine/system/Log.h"
#include "support/Kills.h"

namespace {

class PreferencesTest : public testing::Test {
protected:
    // The process id keeps test programs that run side by side out of each other's folders.
    const std::filesystem::path folder =
        std::filesystem::path(testing::TempDir()) / ("preferences-" + std::to_string(getpid()));
    const std::filesystem::path file = folder / "preferences.db";
    std::string errors;

    void SetUp() override {
        std::filesystem::remove_all(folder);
        // Only errors are gathered, one line each, so tests can count the line breaks or demand
        // that there are none.
        Log::SetHandler([this](LogLevel level, const std::string& line) {
            if (level == LogLevel::Error) errors += line + "\n";
        });
    }
    void TearDown() override {
        // Closed before the folder goes, so that nothing is written into it any more. The handler
        // has to go too, since it holds a pointer to this fixture.
        Preferences::Close();
        Log::SetHandler({});
        std::filesystem::remove_all(folder);
    }

    // What the player is told when they can't be opened there.
    static std::string Fault(const std::filesystem::path& folder) {
        try {
            Preferences::Open(folder);
            return "none";
        } catch (const std::runtime_error& error) {
            return error.what();
        }
    }
    // Plays frames until this is true; false when it takes too long.
    template <class F>
    static bool PlayUntil(F isOver) {
        // Gives up after 5000 frames of 2 milliseconds, some ten seconds.
        for (int i = 0; i < 5000 && !isOver(); ++i) {
            Preferences::BeginFrame(false);
            Preferences::EndFrame();
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        return isOver();
    }
};

// Stands for a cipher whose effect is easy to see: a text that is set as "desrever" is stored as
// "reversed".
std::string Reversed(const std::string& text) { return {text.rbegin(), text.rend()}; }

TEST_F(PreferencesTest, OutliveTheProgram) {
    // The length is given because the text goes on after a null byte, where it would otherwise
    // end. The quote would break any statement the text were pasted into.
    const std::string odd("'; DROP TABLE preferences; --\0end", 33);
    Preferences::Open(folder);
    // 2^60 + 1 would lose its last bit on a way through double.
    Preferences::SetInt("coins", (std::int64_t(1) << 60) + 1);
    Preferences::SetFloat("volume", 1);
    Preferences::SetText(odd, odd);
    Preferences::SetText("gone", "soon");
    Preferences::SetText("secret", "desrever", Reversed);
    EXPECT_EQ(Preferences::GetText("secret"), "reversed") << "also while it is on its way";
    // Opening anew while still open serves as a restart: what was set before must be found
    // afterwards without any Flush.
    Preferences::Open(folder);
    Preferences::Delete("gone");

    Preferences::Open(folder);
    EXPECT_EQ(Preferences::GetInt("coins"), (std::int64_t(1) << 60) + 1);
    EXPECT_EQ(Preferences::GetFloat("volume", 0.5), 1) << "a whole fraction stays a fraction";
    EXPECT_EQ(Preferences::GetText(odd), odd);
    EXPECT_EQ(Preferences::GetText("secret"), "reversed");
    EXPECT_FALSE(Preferences::Has("gone"));
    EXPECT_EQ(Preferences::GetInt("volume", 7), 7) << "of another kind";

    Preferences::DeleteAll();
    // Set after everything was deleted, so it must survive. Were the two written in the wrong
    // order, it would be gone.
    Preferences::SetInt("new", 1);
    Preferences::Open(folder);
    EXPECT_FALSE(Preferences::Has("coins"));
    EXPECT_EQ(Preferences::GetInt("new"), 1);
    EXPECT_EQ(errors, "");
}

// A price and its goods are written in one frame. Whenever the game is killed, both are there or neither.
TEST_F(PreferencesTest, AreKeptWholeByAKilledGame) {
    int highest = 0;
    for (int round = 0; round < 12; ++round) {
        LiveAndDie([&] {
            Preferences::Open(folder);
            // Each round begins above the highest number found on the disk so far, so a number
            // left from an earlier round can't pass for a new one.
            for (std::int64_t i = highest + 1;; ++i) {
                Preferences::SetInt("coins spent", i);
                for (int item = 0; item < 20; ++item) Preferences::SetInt("item" + std::to_string(item), i);
                Preferences::SetInt("goods", i);
                Preferences::EndFrame();
                // Only the first frame of a round is flushed, and only then does the time to live
                // begin: 0.5 milliseconds in round 0, 8.2 in round 11. Later frames are written
                // while the end may come at any point.
                if (i > highest + 1) continue;
                Preferences::Flush();
                DieIn(std::chrono::microseconds(500 + 700 * round));
            }
        });

        Preferences::Open(folder);
        const auto spent = int(Preferences::GetInt("coins spent"));
        // The flushed frame wrote highest + 1, so at least that must be there.
        EXPECT_GT(spent, highest) << "what was flushed is durable";
        // "coins spent" is the first value of a frame, "goods" the last and "item7" one from
        // between. If they are equal, the frame was written as a whole.
        EXPECT_EQ(Preferences::GetInt("goods"), spent);
        EXPECT_EQ(Preferences::GetInt("item7"), spent);
        highest = spent;
        Preferences::Close();
    }
    EXPECT_EQ(errors, "");
}

TEST_F(PreferencesTest, GoOnFromTheCopyWhenTheirFileIsDamaged) {
    const auto cut = [](const std::filesystem::path& file) {
        std::filesystem::resize_file(file, std::filesystem::file_size(file) / 2);
    };
    const auto scrawl = [](const std::filesystem::path& file) {
        std::ofstream(file) << std::string(9000, 'x');
    };
    const auto misspell = [](const std::string& word) {
        return [word](const std::filesystem::path& file) {
            std::ifstream source(file, std::ios::binary);
            std::string bytes{std::istreambuf_iterator(source), {}};
            // Flips the case of the word's first letter, so "long" becomes "Long". If the word
            // isn't in the file, at() throws, and the case can't pass without any damage done.
            bytes.at(bytes.find(word)) ^= 0x20;
            std::ofstream(file, std::ios::binary) << bytes;
        };
    };
    const auto retype = [](const std::filesystem::path& file) {
        sqlite3* database = nullptr;
        ASSERT_EQ(sqlite3_open(file.c_str(), &database), SQLITE_OK);
        // The file stays a valid database, but the key is now a blob. SQLite never takes a blob
        // and a text for equal, even with the same bytes.
        sqlite3_exec(database, "UPDATE preferences SET key = CAST(key AS BLOB) WHERE key = 'coins'", nullptr,
                     nullptr, nullptr);
        sqlite3_close(database);
    };
    const auto empty = [](const std::filesystem::path& file) { std::filesystem::resize_file(file, 0); };
    const auto remove = [](const std::filesystem::path& file) { std::filesystem::remove(file); };
    using Damage = std::function<void(const std::filesystem::path&)>;
    // An empty function leaves that file alone. The coins tell where the values came from: 7 from
    // the file, 5 from the older copy, 0 from neither. A missing file is told as an error, but
    // there is nothing to put aside; a damaged copy beside a good file isn't even mentioned.
    const struct {
        const char* name;
        Damage file, copy;
        int coins;
        int lines, kept;  // Errors told, and files put aside.
    } cases[] = {
        {"cut", cut, {}, 5, 1, 1},
        {"no database", scrawl, {}, 5, 1, 1},
        {"empty", empty, {}, 5, 1, 1},
        {"a name", misspell("long"), {}, 5, 1, 1},
        {"the table", misspell("table"), {}, 5, 1, 1},
        {"what kind a name is", retype, {}, 5, 1, 1},
        {"missing", remove, {}, 5, 1, 0},
        {"both cut", cut, cut, 0, 2, 2},
        {"none", {}, scrawl, 7, 0, 0},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.name);
        errors.clear();
        std::filesystem::remove_all(folder);
        Preferences::Open(folder);
        Preferences::SetInt("coins", 5);
        Preferences::SetText("long", std::string(50000, 'a'));
        Preferences::Flush();
        // The copy is made while there are 5 coins. The 7 that follow reach only the file itself.
        Preferences::KeepCopy();
        Preferences::Close();
        Preferences::Open(folder);
        Preferences::SetInt("coins", 7);
        Preferences::Close();

        if (one.file) one.file(file);
        if (one.copy) one.copy(folder / "preferences.copy.db");
        Preferences::Open(folder);
        EXPECT_EQ(Preferences::GetInt("coins"), one.coins);
        EXPECT_EQ(std::count(errors.begin(), errors.end(), '\n'), one.lines) << errors;
        // What was recovered must also be writable again, and last through another start.
        Preferences::SetInt("coins", 9);
        Preferences::Open(folder);
        EXPECT_EQ(Preferences::GetInt("coins"), 9);
        int kept = 0;
        // The prefix passes over both preferences.db and the copy, so only files put aside are
        // counted.
        for (const auto& entry : std::filesystem::directory_iterator(folder))
            kept += entry.path().filename().string().starts_with("preferences.db.2");
        EXPECT_EQ(kept, one.kept);
    }
}

// One changed byte in its head must not end the game for ever, whatever the database calls the fault.
TEST_F(PreferencesTest, GoOnWhicheverByteOfTheirHeadIsDamaged) {
    Preferences::Open(folder);
    Preferences::SetInt("coins", 5);
    Preferences::Flush();
    Preferences::KeepCopy();
    Preferences::Close();
    const std::filesystem::path whole = folder.string() + "-whole";
    // The good folder is kept elsewhere and copied back for each try, as opening a damaged one
    // changes what lies there.
    std::filesystem::rename(folder, whole);
    // The head of an SQLite file is 100 bytes long. Each byte is damaged twice, once in its lowest
    // bit and once in all of them, and neither change can leave it as it was.
    for (int place = 0; place < 100; ++place) {
        for (const int change : {0x01, 0xff}) {
            std::filesystem::remove_all(folder);
            std::filesystem::copy(whole, folder);
            std::fstream stream(file, std::ios::in | std::ios::out | std::ios::binary);
            stream.seekg(place);
            const int byte = stream.get();
            // Reading the byte has moved the position on, and a file stream needs a seek between
            // reading and writing anyway.
            stream.seekp(place);
            stream.put(char(byte ^ change));
            stream.close();
            ASSERT_NO_THROW(Preferences::Open(folder)) << place << " ^ " << change;
            // File and copy both hold 5, so it doesn't matter here which of them was used.
            ASSERT_EQ(Preferences::GetInt("coins"), 5) << place << " ^ " << change;
            Preferences::SetInt("coins", 6);
            Preferences::Open(folder);
            ASSERT_EQ(Preferences::GetInt("coins"), 6) << place << " ^ " << change;
            Preferences::Close();
        }
    }
    std::filesystem::remove_all(whole);
}

TEST_F(PreferencesTest, ComeBackWhenSomebodyDeletesThem) {
    const std::function<void()> losses[] = {
        [&] { std::filesystem::remove_all(folder); },
        [&] { std::filesystem::remove(file); },
        [&] {
            std::filesystem::remove(file);
            std::ofstream(file) << "an older one, fetched back";
        },
    };
    for (const auto& lose : losses) {
        std::filesystem::remove_all(folder);
        Preferences::Open(folder);
        Preferences::SetInt("coins", 5);
        Preferences::Flush();
        lose();
        // Only the goods are set after the loss. The coins can come back only if everything still
        // in memory is written again, not just what has changed.
        Preferences::SetInt("goods", 1);
        Preferences::Flush();
        Preferences::SetInt("goods", 2);
        Preferences::Open(folder);
        EXPECT_EQ(Preferences::GetInt("coins"), 5);
        EXPECT_EQ(Preferences::GetInt("goods"), 2);
    }
    EXPECT_EQ(errors, "");
}

TEST_F(PreferencesTest, NeverLetAFrameWaitForTheDisk) {
    Preferences::Open(folder);
    Preferences::SetInt("coins", 1);
    Preferences::Flush();
    sqlite3* other = nullptr;
    ASSERT_EQ(sqlite3_open(file.c_str(), &other), SQLITE_OK);
    // Takes the lock for writing at once, so no one else can write to the database until the
    // COMMIT below.
    ASSERT_EQ(sqlite3_exec(other, "BEGIN IMMEDIATE", nullptr, nullptr, nullptr), SQLITE_OK);

    bool isWritten = false;
    const auto start = std::chrono::steady_clock::now();
    for (int coins = 2; coins <= 10; ++coins) {
        Preferences::SetInt("coins", coins);
        if (coins == 3) Preferences::AfterWritten([&] { isWritten = true; });
        Preferences::EndFrame();
        Preferences::BeginFrame(false);
    }
    // Nine frames pass under the lock. Had they waited for it to be released, they would never
    // end, as that happens only further down.
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(2));
    EXPECT_FALSE(isWritten);
    sqlite3_exec(other, "COMMIT", nullptr, nullptr, nullptr);
    sqlite3_close(other);
    EXPECT_TRUE(PlayUntil([&] { return isWritten; }));
    Preferences::Open(folder);
    EXPECT_EQ(Preferences::GetInt("coins"), 10);
}

TEST_F(PreferencesTest, ArriveWhenAFullDiskHasRoomAgain) {
    Preferences::Open(folder);
    Preferences::SetInt("coins", 1);
    Preferences::SetInt("goods", 1);
    Preferences::Flush();
    // Otherwise the signal would end the program at the first write beyond the limit. Ignored, it
    // lets the write fail with an error, much like a full disk.
    signal(SIGXFSZ, SIG_IGN);
    rlimit unlimited{};
    getrlimit(RLIMIT_FSIZE, &unlimited);
    rlimit full = unlimited;
    // Only the soft limit is lowered, so it can be raised again later without special rights. The
    // text of 200,000 bytes can't fit below it.
    full.rlim_cur = 100'000;
    setrlimit(RLIMIT_FSIZE, &full);

    bool isWritten = false;
    Preferences::SetInt("coins", 2);
    Preferences::SetText("long", std::string(200'000, 'a'));
    Preferences::SetInt("goods", 2);
    Preferences::AfterWritten([&] { isWritten = true; });
    Preferences::Flush();
    Preferences::SetInt("goods", 3);
    Preferences::Flush();
    Preferences::BeginFrame(true);
    EXPECT_FALSE(isWritten);
    // Two flushes have failed by now, but the trouble is told only once.
    EXPECT_EQ(std::count(errors.begin(), errors.end(), '\n'), 1) << errors;

    setrlimit(RLIMIT_FSIZE, &unlimited);
    EXPECT_TRUE(PlayUntil([&] { return isWritten; }));
    Preferences::Open(folder);
    EXPECT_EQ(Preferences::GetInt("coins"), 2);
    // The goods set during the trouble arrive as well, and the later value wins over the 2.
    EXPECT_EQ(Preferences::GetInt("goods"), 3);
}

// Gives this process a disk of its own there. False where the system doesn't let its players do that.
bool MountDisk(const std::filesystem::path& folder, const char* size) {
    // Asked before unshare: in the new namespace the ids have no mapping yet and would read as
    // those of nobody.
    const std::string user = std::to_string(geteuid()), group = std::to_string(getegid());
    if (unshare(CLONE_NEWUSER | CLONE_NEWNS) != 0) return false;
    // Linux lets a user without rights write gid_map only after setgroups has been denied, so this
    // order matters.
    std::ofstream("/proc/self/setgroups") << "deny";
    // Makes this user number 0 within the namespace. The mount is seen only by this process and
    // those it starts.
    std::ofstream("/proc/self/uid_map") << "0 " << user << " 1";
    std::ofstream("/proc/self/gid_map") << "0 " << group << " 1";
    std::filesystem::create_directories(folder);
    return mount("disk", folder.c_str(), "tmpfs", 0, size) == 0;
}

// A save a second fills any disk that is nearly full, unless what is outdated makes room for it.
TEST_F(PreferencesTest, NeedLittleMoreRoomThanTheyHold) {
    // Must come before the first Open, because a process with more than one thread can't enter a
    // new user namespace. The process stays in it afterwards.
    if (!MountDisk(folder, "size=1m")) GTEST_SKIP() << "no disk of that size can be had here";
    Preferences::Open(folder);
    // The texts grow from 1,000 to 200,000 bytes and come to about 20 MB together, some twenty
    // times what the disk holds. The last one alone fits easily.
    for (int i = 1; i <= 200; ++i) {
        Preferences::SetText("long", std::string(std::size_t(1000 * i), 'a'));
        Preferences::SetInt("coins", i);
        Preferences::Flush();
        ASSERT_EQ(errors, "") << i;
    }
    Preferences::KeepCopy();
    Preferences::Open(folder);
    EXPECT_EQ(Preferences::GetInt("coins"), 200);
    // Files still open would keep the disk busy, and it couldn't be unmounted.
    Preferences::Close();
    umount(folder.c_str());
}

// The copy is older: it may only take the place of what is damaged.
TEST_F(PreferencesTest, WaitForBetterTimesWithoutRoomOrBesideAnotherGame) {
    Preferences::Open(folder);
    Preferences::SetInt("coins", 5);
    Preferences::Flush();
    Preferences::KeepCopy();
    Preferences::SetInt("coins", 7);
    Preferences::Close();

    signal(SIGXFSZ, SIG_IGN);
    rlimit unlimited{};
    getrlimit(RLIMIT_FSIZE, &unlimited);
    // With a limit of 0 no file can grow at all. The hard limit stays, so that the old one can be
    // set again.
    const rlimit full{0, unlimited.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    EXPECT_NE(Fault(folder).find("can't be written"), std::string::npos);
    setrlimit(RLIMIT_FSIZE, &unlimited);

    sqlite3* other = nullptr;
    ASSERT_EQ(sqlite3_open(file.c_str(), &other), SQLITE_OK);
    ASSERT_EQ(sqlite3_exec(other, "BEGIN IMMEDIATE", nullptr, nullptr, nullptr), SQLITE_OK);
    EXPECT_NE(Fault(folder).find("can't be written: database is locked"), std::string::npos);
    // Closing rolls the open transaction back and thereby releases the lock.
    sqlite3_close(other);

    Preferences::Open(folder);
    // Had either failure been taken for damage, the 5 of the copy would be here.
    EXPECT_EQ(Preferences::GetInt("coins"), 7);
    EXPECT_EQ(errors, "");
}

TEST_F(PreferencesTest, GoOnWithoutACopyWhereNoneCanBeMade) {
    // A folder stands where the new copy would be written. It isn't empty, so a plain remove can't
    // clear it away either.
    std::filesystem::create_directories(folder / "preferences.copy.db.new/in the way");
    Preferences::Open(folder);
    Preferences::SetInt("coins", 5);
    Preferences::KeepCopy();
    Preferences::SetInt("coins", 7);
    Preferences::Open(folder);
    EXPECT_EQ(Preferences::GetInt("coins"), 7);
    EXPECT_EQ(errors, "");
}

TEST_F(PreferencesTest, NameAFolderThatCannotBeWritten) {
    std::filesystem::create_directories(folder);
    // First a file stands where a folder is needed, and further down a folder where the database
    // should be. Both must be told with the path concerned.
    std::ofstream(folder / "file") << "in the way";
    EXPECT_NE(Fault(folder / "file" / "data").find("file/data: can't be written"), std::string::npos);
    std::filesystem::create_directories(folder / "other/preferences.db");
    EXPECT_NE(Fault(folder / "other").find("other: can't be written"), std::string::npos);

    // A damaged file can't be put aside there either.
    std::ofstream(file) << std::string(9000, 'x');
    std::filesystem::permissions(folder, std::filesystem::perms(0555));
    constexpr uid_t nobody = 65534;
    const uid_t user = geteuid();
    // Rights don't hold root back, so as root the test becomes nobody for a moment. For anyone
    // else the call fails, which is fine, as the rights bind him already.
    const bool isRoot = seteuid(nobody) == 0;  // Who may write anywhere.
    EXPECT_NE(Fault(folder).find("can't be written"), std::string::npos);
    if (isRoot) ASSERT_EQ(seteuid(user), 0);
    // TearDown couldn't empty the folder without the right to write. The user is restored first,
    // because nobody may not change a folder of someone else.
    std::filesystem::permissions(folder, std::filesystem::perms(0755));
}

// The thread sanitizer shares no build with the others, so that is a program of its own.
TEST(PreferencesRace, IsWonByNobody) {
    // The program is expected in the same folder as this test program.
    const auto program = std::filesystem::read_symlink("/proc/self/exe").replace_filename("preferences_race");
    // The process that EXPECT_EXIT starts turns into the other program, whose exit code then
    // decides. If that program can't be started, execl returns and the test fails.
    EXPECT_EXIT(execl(program.c_str(), program.c_str(), nullptr), testing::ExitedWithCode(0), "");
}

}  // namespace
