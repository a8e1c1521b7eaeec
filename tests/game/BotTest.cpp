#include <fmt/format.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <array>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <optional>
#include <ostream>
#include <set>

#include "levels/Solver.h"
#include "support/Bot.h"
#include "support/Server.h"
#include "util/DateTime.h"

namespace {

double Wish(const char* name, double otherwise) {
    const char* wish = std::getenv(name);
    return wish ? std::atof(wish) : otherwise;
}

// By the player's clock, like everything that comes once a day.
DateTime FirstDay() {
    int year = 2026, month = 1, day = 1;
    if (const char* wish = std::getenv("BEGIN")) std::sscanf(wish, "%d-%d-%d", &year, &month, &day);
    return {year, month, day};
}

struct Kind {
    const char* name;
    double slips;
    // These play with a server, a store and advertising.
    bool neverPays = false, neverWatches = false;
};
void PrintTo(const Kind& kind, std::ostream* out) { *out << kind.name; }

// A player who sits down three times a day. The table of his sittings is what prices, energy and difficulty
// are set by.
class BotTest : public testing::TestWithParam<Kind> {
protected:
    BotTest() {
        std::filesystem::remove_all(folder_);
        std::filesystem::create_directories(folder_);
    }
    ~BotTest() override {
        server_.reset();
        std::filesystem::remove_all(folder_);
    }

    // A restart finds all that had been on the disk.
    static void Compare(const Sitting::Diary& before, const Sitting::Diary& now) {
        EXPECT_GE(now.found.pieces, before.safe.pieces);
        EXPECT_GE(now.found.levels, before.safe.levels);
        if (now.found.pieces <= before.last.pieces) EXPECT_GE(now.found.coins, before.fewestCoins);
    }

    // Leaves his folder as it is at the end of a day, for ./play --data to go on from there.
    static void Keep(const std::filesystem::path& player, int seed, int day) {
        const char* folder = std::getenv("KEEP");
        if (!folder || !std::set{1, 3, 10, 30, 60}.contains(day)) return;
        const std::filesystem::path kept =
            std::filesystem::path(folder) / fmt::format("{} {} day {}", GetParam().name, seed, day);
        std::filesystem::remove_all(kept);
        std::filesystem::create_directories(kept);
        std::filesystem::copy(player, kept, std::filesystem::copy_options::recursive);
    }

    static void PrintHeader() {
        fmt::print(
            "{:8}{:>5}{:>4}{:>5}{:>8}{:>5}{:>5}{:>6}{:>6}{:>6}{:>7}{:>6}{:>6}{:>9}{:>7}{:>4}{:>7}{:>8}{:>7}"
            "{:>7}{:>14}{:>10}\n",
            "player", "seed", "day", "hour", "minutes", "won", "lost", "level", "track", "event", "earned",
            "spent", "coins", "diamonds", "pieces", "new", "energy", "pop-ups", "offers", "videos",
            "interstitials", "empty at");
    }
    static void Print(int seed, int day, int hour, const Sitting::Diary& diary) {
        const std::string empty =
            diary.emptyAt ? fmt::format("{:.0f} ({})", diary.emptyAfter, diary.emptyAt) : "";
        fmt::print(
            "{:8}{:5}{:4}{:5}{:8.0f}{:5}{:5}{:6}{:6}{:6}{:7}{:6}{:6}{:9}{:7}{:4}{:7}{:8}{:7}{:7}{:14}{:>10}"
            "\n",
            GetParam().name, seed, day, hour, diary.minutes, diary.won, diary.lost, diary.last.levels,
            diary.last.track, diary.last.event, diary.earned, diary.spent, diary.last.coins,
            diary.wonDiamonds, diary.last.pieces, diary.last.pieces - diary.found.pieces, diary.energy,
            diary.popUps, diary.offers, diary.videos, diary.interstitials, empty);
    }

    const std::filesystem::path folder_ = testing::TempDir() + "bot" + std::to_string(getpid());

    std::optional<ServerProcess> server_;
};

// DAYS, SEEDS, MINUTES of a sitting, and FIRST_MINUTES of the first one make it longer: 20 and 20 are an
// hour a day. SEED begins elsewhere, and BEGIN=2026-12-3 on another day. ONLINE=1 gives the players a server,
// a store and advertising; with PAYS=0 they never buy, and VIDEOS=1 or 0 lets them watch each video or none.
// KEEP=FOLDER keeps what they have after 1, 3, 10, 30 and 60 days.
TEST_P(BotTest, PlaysForDaysWithoutADeadEnd) {
    const int days = int(Wish("DAYS", 3)), seeds = int(Wish("SEEDS", 1)), first = int(Wish("SEED", 1));
    const double minutes = Wish("MINUTES", 4), firstMinutes = Wish("FIRST_MINUTES", 12);
    constexpr std::int64_t hour = 3600 * 1000;
    const DateTime firstDay = FirstDay();
    const char* pictures = std::getenv("PICTURES");
    if (pictures) std::filesystem::create_directories(pictures);
    const bool isOnline = Wish("ONLINE", GetParam().neverPays) != 0;
    const bool knowsVideos = GetParam().neverWatches || std::getenv("VIDEOS");
    if (isOnline) server_.emplace(folder_ / "server");
    const std::filesystem::path settings = isOnline ? server_->Settings() : "";
    std::array<int, 31> failed{};
    PrintHeader();
    for (int seed = first; seed < first + seeds; ++seed) {
        std::bitset<31> failedHim;
        Sitting::Diary before;
        int offersToday = 0, daysInVain = 0;
        int levelOn = 0, pieceOn = 0;  // The last days that brought him a new one.
        for (int number = 0; number < 3 * days; ++number) {
            const int day = number / 3, time = std::array{8, 13, 20}[number % 3];
            const Sitting sitting{
                .folder = folder_ / std::to_string(seed),
                .begin = firstDay.AddMilliseconds((24 * day + time) * hour).ToUtc().Milliseconds(),
                .minutes = number == 0 ? firstMinutes : minutes,
                .slips = GetParam().slips,
                .seed = unsigned(1000 * seed + number),
                .isKilled = number % 3 == 1,
                .neverPays = GetParam().neverPays || Wish("PAYS", 1) == 0,
                .watchesVideos = knowsVideos ? std::optional(Wish("VIDEOS", 0) != 0) : std::nullopt,
                .settings = settings,
                .pictures = pictures ? pictures : ""};
            const Sitting::Diary diary = sitting.Play();
            Print(seed, day + 1, time, diary);
            if (*diary.fault) FAIL() << diary.fault;
            offersToday = number % 3 == 0 ? diary.offers : offersToday + diary.offers;
            if (!isOnline) EXPECT_LE(offersToday, 2) << "the home asks too much of him";
            // A hard level may take all of his time, but windows may not. Whoever pays may spend it on fifty
            // pumpkins.
            const bool pays = isOnline && !sitting.neverPays;
            EXPECT_TRUE(diary.won > 0 || diary.onBoards > diary.minutes / 2 || pays)
                << "he is led in a circle";
            EXPECT_GE(diary.closestSale, 3) << "the home wants his money too often";
            if (diary.thirdRoomAt) fmt::print("third room complete with level {}\n", diary.thirdRoomAt);
            if (diary.won) levelOn = day;
            const auto furnished = [](const Sitting::Belongings& has) { return has.pieces + has.event; };
            if (furnished(diary.last) > furnished(diary.found) || !diary.last.openPlaces) pieceOn = day;
            Compare(before, diary);
            before = diary;
            failedHim |= diary.failed;
            if (number % 3 < 2) continue;
            Keep(sitting.folder, seed, day + 1);
            ASSERT_LT(day - levelOn, 3) << "he has won no new level for three days, and stays away for good";
            daysInVain += day - pieceOn > 1;
        }
        // Bad luck may make him wait until the third day, once a month.
        EXPECT_LE(daysInVain, days / 30) << "he can't furnish something new every other day";
        for (std::size_t level = 1; level < failed.size(); ++level) failed[level] += failedHim[level];
    }
    fmt::print("levels that have failed somebody, of {}:", seeds);
    for (std::size_t level = 1; level < failed.size(); ++level)
        if (failed[level]) fmt::print(" {}: {}", level, failed[level]);
    fmt::print("\n");
}

INSTANTIATE_TEST_SUITE_P(Players, BotTest,
                         testing::Values(Kind{"weak", Wish("WEAK", WeakPlayer.slips)},
                                         Kind{"average", Wish("AVERAGE", AveragePlayer.slips)},
                                         Kind{"good", 0},
                                         Kind{"thrifty", Wish("AVERAGE", AveragePlayer.slips), true},
                                         Kind{"hasty", Wish("AVERAGE", AveragePlayer.slips), true, true}),
                         [](const auto& info) { return std::string(info.param.name); });

}  // namespace
