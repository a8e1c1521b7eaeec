/*
 * Checks that a download replaces the player's file only with a whole one, and that each request
 * is answered once. Ask starts a download of "a.ab" and sets its address afterwards; the answer
 * adds its result to a list and records what the player's file held at that moment. Await plays
 * until enough answers are there and fails if one too many comes. The server can be given a fault
 * for a path, and its list of requests shows how often the manager tried.
 */
#include <gmock/gmock.h>

#include <algorithm>

#include "assets/DownloadInfo.h"
#include "assets/DownloadManager.h"
#include "assets/formats/AssetUtils.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "gameserver/ResourceServer.h"
#include "support/PackedWorld.h"

namespace {

// A server that offers "a.ab", and a player who has an old one.
class DownloadTest : public PackedWorldTest {
protected:
    DownloadTest() {
        Build("first", {});
        for (const char* name : {"a.ab", "moved.ab"}) WriteWhole(content / "server" / name, whole);
        WriteWhole(Mine("a.ab"), "old");
    }

    // The address is set only after the request is made. That works because nothing starts or
    // answers before the next frame, which the tests check with an empty list of results.
    std::shared_ptr<DownloadInfo> Ask(const std::string& md5) {
        const auto info = Manager().DownloadInSeconds("a.ab", md5, [this](const DownloadInfo& ended) {
            results.push_back(int(ended.result));
            seen = ReadWhole(Mine("a.ab"));
        });
        info->url = server.Address("/a.ab");
        return info;
    }

    // Until so many answers are there, and a little longer: no other may come.
    void Await(std::size_t count) {
        Comes([&] { return results.size() >= count; });
        Play(0.1);
        ASSERT_EQ(results.size(), count);
    }
    static DownloadManager& Manager() { return DownloadManager::Instance(); }

    // 100000 + 2 bytes. The checksum below is computed from this member, so the order of the two
    // matters.
    const std::string whole = std::string(100000, 'n') + "ew";
    const std::string md5 = AssetUtils::CreateMD5(whole);
    ResourceServer server{content / "server"};
    std::vector<int> results;
    std::string seen;  // The player's file when the answer came.
};

TEST_F(DownloadTest, OnlyAWholeFileTakesTheOldOnesPlace) {
    // What lies in the unfinished file beforehand, what the server does wrong, and the expected
    // result and number of requests. Result 0 is success.
    struct Case {
        const char* name;
        std::size_t onDisk;
        ResourceServer::Fault fault;
        int result;
        std::size_t requests;
    };
    // A plain download takes two requests, one for the size and one for the bytes. Wrong bytes are
    // fetched four times, 4 x 2 = 8, while a failure at the first request costs 4. Cut after 40000
    // bytes, the file comes in three pieces, 40000, 80000 and 100002, so 3 x 2 = 6. A move doubles
    // both requests to 4. A complete unfinished file needs only its size checked, hence 1.
    const Case cases[] = {
        {"dropped", 0, {.drops = true}, 3, 4},
        {"from the start", 0, {}, 0, 2},
        {"resumed", 300, {}, 0, 2},
        {"range ignored", 300, {.ignoresRange = true}, 0, 2},
        {"nothing left to ask for", whole.size(), {}, 0, 1},
        {"too much on disk", whole.size() + 9, {}, 0, 3},
        {"error page", 0, {.status = 404}, 1, 4},
        {"cut again and again", 0, {.cutAfter = 40000}, 0, 6},
        {"wrong bytes", 0, {.spoils = true}, 4, 8},
        {"more than was named", 0, {.adds = 100000}, 0, 2},
        {"moved", 0, {.movedTo = "/moved.ab"}, 0, 4},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.name);
        results.clear();
        server.SetFault("/a.ab", test.fault);
        server.Requests();
        WriteWhole(Mine("a.ab"), "old");
        // The first 300 bytes are a true beginning of the file. With 9 bytes too many the whole
        // tail "too much!" is included.
        WriteWhole(Mine("a.ab.temp"), (whole + "too much!").substr(0, test.onDisk));
        // The line break at the end of a checksum must not count as a difference.
        Ask(md5 + "\n");
        EXPECT_TRUE(results.empty());
        ASSERT_NO_FATAL_FAILURE(Await(1));
        EXPECT_EQ(results[0], test.result);
        // Together these two allow either the whole new file or the untouched old one, and nothing
        // between them.
        EXPECT_EQ(seen == whole, test.result == 0);
        EXPECT_EQ(seen == "old", test.result != 0);
        EXPECT_EQ(Manager().FiterUpdateFiles({{"a.ab", md5}}).empty(), test.result == 0);
        const auto requests = server.Requests();
        EXPECT_EQ(requests.size(), test.requests);
        // The range starts behind the 300 bytes on disk and ends with the size. It is asked for
        // even where the server ignores it and sends everything.
        if (test.onDisk == 300) EXPECT_EQ(requests.back(), "GET /a.ab bytes=300-100002");
    }
    EXPECT_EQ(Manager().FiterUpdateFiles({{"missing.ab", ""}}).size(), 1u) << "no checksum fits no file";
}

TEST_F(DownloadTest, EverybodyWhoAsksGetsAnAnswer) {
    // Two ask while the download is waiting and a third when it is under way. All get their answer
    // from one download, hence two requests.
    Ask(md5);
    Ask(md5);
    Frame();
    Ask(md5);
    ASSERT_NO_FATAL_FAILURE(Await(3));
    EXPECT_EQ(results, std::vector({0, 0, 0}));
    EXPECT_EQ(server.Requests().size(), 2u);
}

TEST_F(DownloadTest, WithoutAnAddressTheAnswerComesAtOnce) {
    Ask(md5)->url = "";
    EXPECT_TRUE(results.empty());
    ASSERT_NO_FATAL_FAILURE(Await(1));
    EXPECT_EQ(results[0], 1);
}

// The last room on the disk belongs to the player's progress.
TEST_F(DownloadTest, AFullDiskIsToldAndNothingIsTriedAgain) {
    std::string stages;
    // The stages are strung together, so a second event would show as a doubled text.
    EventManager::Instance().Subscribe<DownloadFileEvent>(
        [&](const DownloadFileEvent& event) { stages += event.stage; });
    Ask(md5);
    Frame();
    // The link can't be created where a file already stands. Each write to /dev/full fails as on a
    // disk without room.
    std::filesystem::remove(Mine("a.ab.temp"));
    std::filesystem::create_symlink("/dev/full", Mine("a.ab.temp"));
    ASSERT_NO_FATAL_FAILURE(Await(1));
    EXPECT_EQ(results[0], 1);
    EXPECT_EQ(seen, "old");
    EXPECT_EQ(stages, "DiskFullException");
    // Other failures are tried four times; this one ends after the first size and file.
    EXPECT_EQ(server.Requests().size(), 2u);
    EXPECT_FALSE(std::filesystem::is_symlink(Mine("a.ab.temp"))) << "what has come takes up room";
}

TEST_F(DownloadTest, ANameCanSayWhereAFileBelongsAndWhatItHolds) {
    // The last part of a name is the checksum, the one before it is dropped, and in a bundle's
    // name the remaining underscores become folders: "a_b_c_d.ab" is "a/b.ab" with checksum "d".
    // Backslashes turn into slashes, and a space is escaped in the address only. A name without
    // underscores serves as both file and checksum.
    const struct {
        const char* name;
        ActivityResType kind;
        const char *file, *md5, *url;
    } cases[] = {
        {"a_b_c_d.ab", ActivityResType::Bundle, "a/b.ab", "d", "android/bundles/spring/a_b_c_d.ab"},
        {"ui\\egg hunt_1_d.ab", ActivityResType::Activity, "ui/egg hunt.ab", "d",
         "android/activities/spring/ui/egg%20hunt_1_d.ab"},
        {"a_b_c.ab", ActivityResType::Non, "a.ab", "c", ""},
        {"plain.ab", ActivityResType::Bundle, "plain.ab", "plain", ""},
        {"../thief_1_d.ab", ActivityResType::Bundle, "../thief.ab", "d",
         "android/bundles/spring/../thief_1_d.ab"},
    };
    for (const auto& [name, kind, file, md5, url] : cases) {
        const auto info = Manager().DownloadInSeconds(
            "spring", name, kind,
            [this](const DownloadInfo& ended) { results.push_back(int(ended.result)); });
        EXPECT_EQ(info->fileName, file);
        EXPECT_EQ(info->fileMd5, md5);
        EXPECT_EQ(info->url, url);
    }
    // These are the two names that got no address.
    for (const std::string name : {"a_b_c.ab", "plain.ab"})
        Forgive(testing::HasSubstr("DownloadInfo Error:" + name));
    Forgive(testing::HasSubstr("leaves its folder"));
    ASSERT_NO_FATAL_FAILURE(Await(std::size(cases)));
    EXPECT_EQ(results, std::vector(std::size(cases), 1)) << "these settings name no server";
}

TEST_F(DownloadTest, OneFileIsGivenUpAndTheOthersCome) {
    server.SetFault("/a.ab", {.cutAfter = 5000, .stalls = true});
    Ask(md5);
    Frame();
    const auto answered = [this](const DownloadInfo& ended) { results.push_back(int(ended.result)); };
    // "moved.ab" has the same bytes as "a.ab", so the same checksum fits.
    Manager().DownloadInSeconds("moved.ab", md5, answered)->url = server.Address("/moved.ab");
    Manager().AbortDownloadTask("a.ab");
    ASSERT_NO_FATAL_FAILURE(Await(2));
    EXPECT_EQ(results, std::vector({5, 0}));
    EXPECT_EQ(ReadWhole(Mine("moved.ab")), whole);
}

// Wherever the abort hits: in the queue, while the size is asked for, in the middle of the file.
TEST_F(DownloadTest, AnAbortedDownloadLeavesTheNextOneAlone) {
    // 0 aborts before any frame, 1 after a single one, and 2 once 5000 bytes have come and the
    // server has stalled.
    for (const int moment : {0, 1, 2}) {
        SCOPED_TRACE(moment);
        results.clear();
        WriteWhole(Mine("a.ab"), "old");
        server.SetFault("/a.ab", {.cutAfter = 5000, .stalls = true});
        const auto info = Ask(md5);
        if (moment == 1) Frame();
        if (moment == 2) EXPECT_TRUE(Comes([&] { return info->downloadedSize >= 5000; }));
        Manager().AbortAllDownloadTask();
        // An abort is answered later too, not from within the call.
        EXPECT_TRUE(results.empty());
        server.SetFault("/a.ab", {});
        Ask(md5);
        ASSERT_NO_FATAL_FAILURE(Await(2));
        // The aborted request gets its 5 first, and the new one for the same file still succeeds.
        EXPECT_EQ(results, std::vector({5, 0}));
        EXPECT_EQ(seen, whole);
    }
}

}  // namespace
