/*
 * Lets a bot play the game in sittings spread over several days and checks after each one that
 * nothing saved was lost. All sittings of one seed share a folder, so each goes on from what the
 * one before left there. The diary a sitting returns is printed as a row of a table and then held
 * against the previous diary. The whole run is repeated for three players who differ in how often
 * they slip.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdlib>

#include "support/Bot.h"

namespace {

// Text that isn't a number counts as 0, as std::atof has it.
double Wish(const char* name, double otherwise) {
    const char* wish = std::getenv(name);
    return wish ? std::atof(wish) : otherwise;
}

struct Kind {
    const char* name;
    double slips;
};

class BotTest : public testing::TestWithParam<Kind> {
protected:
    // The process number keeps test runs side by side out of each other's saves.
    const std::filesystem::path folder_ = testing::TempDir() + "bot" + std::to_string(getpid());
    BotTest() { std::filesystem::remove_all(folder_); }
    ~BotTest() override { std::filesystem::remove_all(folder_); }
};

// DAYS, SEEDS and MINUTES make it longer.
TEST_P(BotTest, PlaysForDaysWithoutADeadEnd) {
    const int days = int(Wish("DAYS", 3)), seeds = int(Wish("SEEDS", 1));
    const double minutes = Wish("MINUTES", 4);
    // Needs 64 bits: 20454 days are 1,767,225,600,000 milliseconds.
    constexpr std::int64_t hour = 3600 * 1000, firstDay = std::int64_t(20454) * 24 * hour;
    fmt::print("player   seed day hour minutes won lost  earned  spent  coins pieces new energy empty\n");
    for (int seed = 1; seed <= seeds; ++seed) {
        Sitting::Diary before;
        int number = 0;
        for (int day = 0; day < days; ++day) {
            for (const int time : {8, 13, 20}) {
                // The first sitting lasts three times as long, 12 minutes instead of 4. With three
                // sittings a day, number % 3 == 1 is the one at 13 o'clock, so the sitting at 20
                // starts from what a killed game left behind. Seeds stay apart up to 1000
                // sittings: the fifth of seed 1 gets 1004.
                Sitting sitting{.folder = folder_ / std::to_string(seed),
                                .begin = firstDay + (24 * day + time) * hour,
                                .minutes = number == 0 ? minutes * 3 : minutes,
                                .slips = GetParam().slips,
                                .seed = unsigned(1000 * seed + number),
                                .isKilled = number % 3 == 1};
                ++number;
                const Sitting::Diary diary = sitting.Play();
                fmt::print("{:8} {:4} {:3} {:4} {:7.1f} {:3} {:4} {:7} {:6} {:6} {:6} {:3} {:6} {:5.1f}\n",
                           GetParam().name, seed, day + 1, time, diary.minutes, diary.won, diary.lost,
                           diary.earned, diary.spent, diary.last.coins, diary.last.pieces,
                           diary.last.pieces - diary.found.pieces, diary.energy, diary.emptyAfter);
                // The row is printed first, so the table still shows the sitting that failed. FAIL
                // leaves the test, and later sittings are not played.
                if (*diary.fault) FAIL() << diary.fault;
                EXPECT_GE(diary.found.pieces, before.safe.pieces);
                EXPECT_GE(diary.found.levels, before.safe.levels);
                // If more pieces turn up than the last diary knew of, coins may have gone into
                // them, so the fewest coins seen are no lower bound then.
                if (diary.found.pieces <= before.last.pieces)
                    EXPECT_GE(diary.found.coins, before.fewestCoins);
                before = diary;
            }
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Players, BotTest,
                         testing::Values(Kind{"weak", 0.2}, Kind{"average", 0.1}, Kind{"good", 0}),
                         [](const auto& info) { return std::string(info.param.name); });

}  // namespace
