/*
 * Estimates by simulated play how hard the levels are, and prints a table for the first group and
 * one for the beach. TryGroup spreads a group's levels over the threads, and Try plays the deals
 * of each with players of different skill. The printing functions then condense the trials, which
 * stay in the order of the group, into one line for several levels.
 */
#include "Trial.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <string>
#include <vector>

#include "Deals.h"
#include "Plan.h"
#include "Solver.h"
#include "Threads.h"

// With 200 plays a single win moves a share by half a percent. Stretch is the number of levels in
// a printed line.
static constexpr int Plays = 200, Stretch = 50;

// Levels that so many average players lose three times in a row, though they get easier each time.
static constexpr double Wall = 1.0 / 3;

// Steady taps, with the looks that they need.
static constexpr double SecondsOfTap = 0.8;

namespace {

struct Trial {
    std::array<double, 3> wins{};  // Of the good, the average and the weak player.
    double losesThrice = 1;        // The average one.
    double seconds = 0;
};

}  // namespace

// Each call of winsOf makes its own board, so threads share only the sources, which are read and
// not changed.
static Trial Try(const LevelSources& sources, const HomeTileLevelConfig& level, int tilesBefore) {
    const auto& layout = sources.layouts.at(level.layout);
    const std::vector<HomeTileLevelConfig> deals = DealsOf(sources.table, level);
    const auto winsOf = [&](const LevelPlayer& player, const HomeTileLevelConfig& deal) {
        M3QuickPlay play(deal, layout, sources.table.levelitems);
        return ShareOfWins(play, player, Plays);
    };
    // The fields are filled in their order, so losesThrice can already read wins; it has to stay
    // behind it.
    Trial trial{
        .wins = {winsOf(GoodPlayer, deals[0]), winsOf(AveragePlayer, deals[0]), winsOf(WeakPlayer, deals[0])},
        .losesThrice = 1 - trial.wins[1],
        .seconds = SecondsOfTap * (layout->TileCount() + tilesBefore)};
    // Multiplies the chances of losing the first, second and third deal: wins of 0.4, 0.5 and 0.6
    // give 0.6 * 0.5 * 0.4 = 0.12. When there are fewer deals, the last one is played again: a
    // single deal won at 0.3 gives 0.343, just over Wall.
    for (std::size_t loss = 1; loss < 3; ++loss)
        trial.losesThrice *= 1 - winsOf(AveragePlayer, deals[std::min(loss, deals.size() - 1)]);
    return trial;
}

// The largest board of those that come before another one.
static int TilesOfFirstBoards(const LevelSources& sources, int group) {
    // Stays 0 when no row has this group.
    int most = 0;
    for (const LevelGroupJson& row : sources.table.level_group)
        if (row.id == group)
            for (const int level : LevelGroupData(row).levels) {
                const auto first =
                    std::ranges::find(sources.table.level_config, level, &HomeTileLevelConfig::id);
                most = std::max(most, sources.layouts.at(first->layout)->TileCount());
            }
    return most;
}

// The levels of a group, in their order.
static std::vector<Trial> TryGroup(const LevelSources& sources, int group) {
    const auto row = std::ranges::find(sources.table.level_group, group, &LevelGroupJson::id);
    const std::vector<int> ids = LevelGroupData(*row).levels;
    // Sized beforehand, so that each thread writes to its own slot: no lock is needed, and the
    // order doesn't depend on who finishes first.
    std::vector<Trial> trials(ids.size());
    OnAllCores(int(ids.size()), [&](int i) {
        const auto level = std::ranges::find(sources.table.level_config, ids[i], &HomeTileLevelConfig::id);
        const int first = level->firstStageLevelGroup;
        trials[i] = Try(sources, *level, first ? TilesOfFirstBoards(sources, first) : 0);
    });
    return trials;
}

static void TryMainWay(const LevelSources& sources) {
    const std::vector<Trial> trials = TryGroup(sources, sources.table.level_group.at(0).id);
    fmt::print("{:>11}{:>6}{:>9}{:>6}{:>9}{:>7}{:>9}\n", "levels", "good", "average", "weak", "hardest",
               "walls", "seconds");
    for (std::size_t first = 0; first < trials.size(); first += Stretch) {
        // The last stretch may be shorter: of 120 levels it has 101 to 120, and its averages
        // divide by 20 instead of 50.
        const std::size_t end = std::min(first + Stretch, trials.size());
        Trial sum{.wins = {}, .losesThrice = 0};
        double hardest = 1;
        int walls = 0;
        for (std::size_t i = first; i < end; ++i) {
            for (std::size_t player = 0; player < sum.wins.size(); ++player)
                sum.wins[player] += 100 * trials[i].wins[player] / double(end - first);
            // The lowest share of wins of the average player, so a smaller number in this column
            // means a harder level.
            hardest = std::min(hardest, trials[i].wins[1]);
            walls += trials[i].losesThrice > Wall;
            // Unlike the wins, this is no average but the longest time in the stretch.
            sum.seconds = std::max(sum.seconds, trials[i].seconds);
        }
        fmt::print("{:>11}{:6.0f}{:9.0f}{:6.0f}{:9.0f}{:7}{:9.0f}\n", fmt::format("{}-{}", first + 1, end),
                   sum.wins[0], sum.wins[1], sum.wins[2], 100 * hardest, walls, sum.seconds);
    }
}

// A row is lost with the first of its levels.
static void TryBeach(const LevelSources& sources) {
    // A line takes 15 trials at once, so the group has to hold a multiple of 15 levels.
    constexpr std::size_t rowsOfLine = 5, levelsOfRow = 3;
    const std::vector<Trial> trials = TryGroup(sources, GroupFrom(LevelPlan::FirstOfBeach, sources.table));
    fmt::print("\n{:>11}{:>6}{:>9}{:>6}\n", "beach rows", "good", "average", "weak");
    for (std::size_t first = 0; first < trials.size(); first += rowsOfLine * levelsOfRow) {
        std::array<double, 3> sum{};
        for (std::size_t row = 0; row < rowsOfLine; ++row)
            for (std::size_t player = 0; player < sum.size(); ++player) {
                // Each of the five rows can add up to 20, which makes the sum an average in
                // percent. A row with wins of 0.9, 0.8 and 0.5 is won at 0.36 and adds 7.2.
                double wins = 100.0 / rowsOfLine;
                for (std::size_t i = 0; i < levelsOfRow; ++i)
                    wins *= trials[first + row * levelsOfRow + i].wins[player];
                sum[player] += wins;
            }
        // Turns the level's index into that of its row: 15 gives 5, printed as "6-10".
        const std::size_t row = first / levelsOfRow;
        fmt::print("{:>11}{:6.0f}{:9.0f}{:6.0f}\n", fmt::format("{}-{}", row + 1, row + rowsOfLine), sum[0],
                   sum[1], sum[2]);
    }
}

void TryLevels(const LevelSources& sources) {
    TryMainWay(sources);
    TryBeach(sources);
}
