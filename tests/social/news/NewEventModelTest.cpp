/*
 * Checks which announcements a player gets to see and where their links may lead. GetUpdateInfo
 * asks the server for the list, the pictures come from a small web server inside the test, and
 * both are kept in the player's Announcement folder. GetCurAnnouncements gives what can be shown
 * now, while HasNews also heeds what NoteSeen has remembered. The rules for the day, the player
 * and the links are static and are asked directly.
 */
#include "social/news/NewEventModel.h"

#include <gtest/gtest.h>

#include <atomic>
#include <fstream>

#include "config/tables/MainDataConfigManager.h"
#include "engine/draw/Texture.h"
#include "engine/system/Program.h"
#include "protocol/others.pb.h"
#include "storage/records/StorageCommon.h"
#include "storage/records/StorageM3Game.h"
#include "support/Day.h"
#include "support/Global.h"
#include "support/Server.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "util/CommonUtils.h"
#include "util/DateTime.h"

namespace {

using QuorraKit::Network::API::Protocol::Announcement;

// A player with five wins, and a server that has news with pictures.
class NewEventModelTest : public ServerTest {
protected:
    // Five wins are just enough for the unlock level of 5; one test goes down to 4 to hide
    // everything. The two store addresses say which app is the game's own when links are judged.
    NewEventModelTest() {
        files["Configs/Home/globaldata"] =
            R"({"global": [{"AnouncementUnlockLevel": 5, "gpstore_url": "https://store.com.au/app?id=com.us.game&from=us",
                       "appstore_url": "https://apps.apple.com/app/id77"}], "resource": [], "boosts": []})";
        MainDataConfigManager::Instance().InitConfigs();
        Restart();
        // Pictures are kept below this folder, so the test can find, damage and count them there.
        Program::SetFolders(folder / "player", {});
        server.filesAddress = pictures_.Address("/");
        pictures_.Open();
        Manager().GetStorage<StorageM3Game>()->PlayedLevelCount = 5;
    }

    static NewEventModel& News() { return NewEventModel::Instance(); }
    void Announce(const char* all) const {
        std::ofstream(folder / "server/config/announcements.json") << all;
    }
    // The ids of what can be shown now.
    static std::string Shown() {
        // Each id is followed by a space, as in "a e ", and one without a texture is marked, so a
        // missing picture makes the comparison fail.
        std::string ids;
        for (const AnnouncementData& data : News().GetCurAnnouncements())
            ids += data.id + (data.img_tex ? " " : " without a picture ");
        return ids;
    }
    // Asks the server, as each way through the loading screen does.
    static bool Becomes(const std::string& shown) {
        News().GetUpdateInfo();
        return Comes([&] { return Shown() == shown; }, 3);
    }

    // Counts requests for pictures, failed ones too. It is atomic as the handler need not run on
    // the test's thread, and stands before pictures_ so that it is destroyed after it.
    std::atomic<int> fetched = 0;

private:
    Global<InGameLevelSubSystem> levels_;
    LocalServer pictures_{0, [this](const WebRequest& request) {
                              ++fetched;
                              // 4 by 2 pixels of 4 bytes each make the 32 bytes.
                              const Pixels picture{4, 2, std::vector<std::uint8_t>(32, 200)};
                              return request.Answer(request.path == "/none.png" ? 404 : 200, picture.ToPng());
                          }};
};

TEST_F(NewEventModelTest, ArriveWithTheirPicturesAndOnlyOnce) {
    // "c" names a picture that the web server answers with 404 and "d" names none, so neither is
    // shown. The id "../b" is allowed, but mustn't lead out of the folder when its picture is
    // kept.
    Announce(
        R"({"a": {"title": "A", "picture": "a.png"}, "../b": {"picture": "b.png"}, "c": {"picture": "none.png"},
                 "d": {"title": "no picture"}})");
    EXPECT_TRUE(Becomes("../b a ")) << "a name is no path";
    EXPECT_TRUE(News().HasNews());
    NewEventModel::NoteSeen(News().GetCurAnnouncements());
    EXPECT_FALSE(News().HasNews()) << "he knows it";

    Announce(R"({"a": {"picture": "a.png"}})");
    // Waits until all is quiet, because a picture that is not fetched gives no sign to wait for.
    const auto askAgain = [] { News().GetUpdateInfo(), Settles(); };
    askAgain();
    fetched = 0;
    askAgain();
    EXPECT_EQ(fetched, 0) << "it is here already";
    // "a" has changed its picture and "e" is new, which makes two requests. The name of the
    // picture counts, not just the id.
    Announce(R"({"a": {"picture": "another.png"}, "e": {"picture": "e.png"}})");
    EXPECT_TRUE(Becomes("a e "));
    EXPECT_EQ(fetched, 2);
    EXPECT_TRUE(News().HasNews());
    const std::filesystem::path kept = folder / "player/Announcement";
    // Cuts the pictures to 9 bytes, hardly more than the signature of a PNG. The text files stay
    // whole, so only the pictures are broken here.
    for (const auto& file : std::filesystem::directory_iterator(kept))
        if (file.path().extension() != ".txt") std::filesystem::resize_file(file, 9);
    EXPECT_FALSE(News().HasNews() || News().HasCurAnnouncements()) << "an empty window would open";
    EXPECT_TRUE(Becomes("a e ")) << "damaged pictures come again";
    // The paths are gathered first, since the loop below removes and creates files in the very
    // folder that an iterator would be walking through.
    std::vector<std::filesystem::path> files;
    for (const auto& file : std::filesystem::directory_iterator(kept)) files.push_back(file.path());
    for (const auto& file : files) {
        std::filesystem::remove(file);
        std::filesystem::create_symlink("/proc/self/mem", file);  // Each try to read it fails.
        EXPECT_TRUE(Becomes("a e ")) << "so do those that can't be read";
    }
    Manager().GetStorage<StorageM3Game>()->PlayedLevelCount = 4;
    EXPECT_FALSE(News().HasNews() || News().HasCurAnnouncements()) << "he has just begun";

    // An empty list also clears the folder, so nothing is left of news that the server has
    // withdrawn.
    Announce("{}");
    EXPECT_TRUE(Becomes(""));
    EXPECT_TRUE(std::filesystem::is_empty(kept));
}

TEST_F(NewEventModelTest, HeWantsNoMoreUntilMidnight) {
    const auto mayShow = [](const DateTime& time) {
        SetDate(time);
        return NewEventModel::IsCanShow();
    };
    EXPECT_TRUE(mayShow({2030, 3, 1, 23, 50}));
    // His wish holds for the calendar day, not for 24 hours: 23:59 is still closed, and ten
    // minutes after the wish it is over. A day before the noted one is open too, or a clock set
    // back would silence the news for long.
    NewEventModel::SetNotShowToday(true);
    EXPECT_FALSE(mayShow({2030, 3, 1, 23, 59}));
    EXPECT_TRUE(mayShow({2030, 3, 2, 0, 0}));
    EXPECT_TRUE(mayShow({2029, 1, 1, 0, 0})) << "the clock had been ahead";
    // Called just to put the clock back on the day of the wish, where taking it back makes a
    // difference.
    mayShow({2030, 3, 1, 23, 50});
    NewEventModel::SetNotShowToday(false);
    EXPECT_TRUE(NewEventModel::IsCanShow());
}

TEST_F(NewEventModelTest, AreForSomePlayersOnly) {
    // The ranges below include both ends: [1000, 1000] fits this player and [1001, 2000] doesn't.
    // A single cent of revenue makes him a paying one.
    Common().InstalledAt = 1000;
    Common().RevenueUSDCents = 1;
    const auto now = std::uint64_t(CommonUtils::GetUTCTime());
    // An empty condition or "{}" fits everybody, but one that can't be understood fits nobody: bad
    // JSON, a range with one end, "yes" for a bool or "new" for a version. In maxNativeVersion
    // just the entry of the player's own platform counts, here "3", so a limit of "0" for platform
    // "0" doesn't matter.
    const struct {
        const char* condition;
        bool fits;
        // Without times of its own a case is open from 0 to the largest value.
        std::uint64_t start = 0, end = ~0ull;
    } cases[] = {
        {"", true},
        {"", false, now + 60'000},
        {"", false, 0, now - 60'000},
        {"{}", true},
        {"no JSON", false},
        {R"({"createdTimeRange": [1000, 1000]})", true},
        {R"({"createdTimeRange": [1001, 2000]})", false},
        {R"({"createdTimeRange": [0, 18446744073709551615]})", true},  // The end of time.
        {R"({"createdTimeRange": [5]})", false},
        {R"({"isPaid": true})", true},
        {R"({"isPaid": false})", false},
        {R"({"isPaid": "yes"})", false},
        {R"({"isFacebook": true})", false},
        {R"({"platform": 3})", true},
        {R"({"platform": 0})", false},
        {R"({"maxNativeVersion": {"3": "0"}})", false},
        {R"({"maxNativeVersion": {"3": "1000000"}})", true},
        {R"({"maxNativeVersion": {"0": "0"}})", true},
        {R"({"maxNativeVersion": {"3": "new"}})", false},
    };
    for (const auto& test : cases) {
        Announcement announcement;
        announcement.set_player_condition(test.condition);
        announcement.set_start_time(test.start);
        announcement.set_end_time(test.end);
        EXPECT_EQ(NewEventModel::GetOpenState(announcement), test.fits) << test.condition << test.start;
    }
}

TEST_F(NewEventModelTest, TheirLinksLeadToNoOtherProgram) {
    // A link with an app's id opens only if it is the id from the config. It is compared as a
    // whole: what follows "&" is ignored, but com.us.game2 is another app. Pages without such an
    // id are free, and an empty link opens nothing.
    const std::pair<const char*, bool> links[] = {
        {"", false},
        {"https://example.org/news", true},
        {"https://store.com.au/app?id=com.us.game", true},
        {"https://store.com.au/app?id=com.others.game&from=us", false},
        {"https://store.org/id=com.us.game2", false},
        {"https://store.org/id=com.others.game", false},
        {"https://apps.apple.com/app/id77", true},
        {"https://apps.apple.com/app/id78", false},
    };
    for (const auto& [link, opens] : links) EXPECT_EQ(NewEventModel::MayOpen(link), opens) << link;
}

}  // namespace
