#include "Trial.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <string>
#include <vector>

#include "Deals.h"
#include "Solver.h"
#include "Threads.h"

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

static Trial Try(const LevelSources& sources, const HomeTileLevelConfig& level, int tilesBefore) {
    const auto& layout = sources.layouts.at(level.layout);
    const std::vector<HomeTileLevelConfig> deals = DealsOf(sources.table, level);
    const auto winsOf = [&](const LevelPlayer& player, const HomeTileLevelConfig& deal) {
        M3QuickPlay play(deal, layout, sources.table.levelitems);
        return ShareOfWins(play, player, Plays);
    };
    Trial trial{
        .wins = {winsOf(GoodPlayer, deals[0]), winsOf(AveragePlayer, deals[0]), winsOf(WeakPlayer, deals[0])},
        .losesThrice = 1 - trial.wins[1],
        .seconds = SecondsOfTap * (layout->TileCount() + tilesBefore)};
    for (std::size_t loss = 1; loss < 3; ++loss)
        trial.losesThrice *= 1 - winsOf(AveragePlayer, deals[std::min(loss, deals.size() - 1)]);
    return trial;
}

// The largest board of those that come before another one.
static int TilesOfFirstBoards(const LevelSources& sources, int group) {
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

void TryLevels(const LevelSources& sources) {
    std::vector<HomeTileLevelConfig> levels;
    const std::vector<int> way = LevelGroupData(sources.table.level_group.at(0)).levels;
    for (const HomeTileLevelConfig& level : sources.table.level_config)
        if (std::ranges::binary_search(way, level.id)) levels.push_back(level);

    std::vector<Trial> trials(levels.size());
    OnAllCores(int(levels.size()), [&](int i) {
        const int group = levels[i].firstStageLevelGroup;
        trials[i] = Try(sources, levels[i], group ? TilesOfFirstBoards(sources, group) : 0);
    });

    fmt::print("{:>11}{:>6}{:>9}{:>6}{:>9}{:>7}{:>9}\n", "levels", "good", "average", "weak", "hardest",
               "walls", "seconds");
    for (std::size_t first = 0; first < trials.size(); first += Stretch) {
        const std::size_t end = std::min(first + Stretch, trials.size());
        Trial sum{.wins = {}, .losesThrice = 0};
        double hardest = 1;
        int walls = 0;
        for (std::size_t i = first; i < end; ++i) {
            for (std::size_t player = 0; player < sum.wins.size(); ++player)
                sum.wins[player] += 100 * trials[i].wins[player] / double(end - first);
            hardest = std::min(hardest, trials[i].wins[1]);
            walls += trials[i].losesThrice > Wall;
            sum.seconds = std::max(sum.seconds, trials[i].seconds);
        }
        fmt::print("{:>11}{:6.0f}{:9.0f}{:6.0f}{:9.0f}{:7}{:9.0f}\n", fmt::format("{}-{}", first + 1, end),
                   sum.wins[0], sum.wins[1], sum.wins[2], 100 * hardest, walls, sum.seconds);
    }
}
