#include <benchmark/benchmark.h>

#include <algorithm>
#include <utility>

#include "levels/LevelSources.h"
#include "levels/M3QuickPlay.h"

// Deals the largest board, of such the one with the most in its seats, and plays it to the win. The solver
// and the tests live on thousands of these.
static void PlayLargestBoard(benchmark::State& state) {
    const LevelSources sources = LevelSources::Read("content");
    const auto size = [&](const HomeTileLevelConfig& level) {
        return std::pair(sources.layouts.at(level.layout)->TileCount(), level.BannerBlocks().size());
    };
    const auto& levels = sources.table.level_config;
    const HomeTileLevelConfig& largest = *std::max_element(
        levels.begin(), levels.end(), [&](const auto& a, const auto& b) { return size(a) < size(b); });
    const std::vector<int> taps = sources.Taps(largest.id);

    M3QuickPlay play(largest, sources.layouts.at(largest.layout), sources.table.levelitems);
    for (auto _ : state) {
        play.Restart();
        for (int id : taps) play.Tap(id);
        if (!play.IsWon()) state.SkipWithError("the level was not won");
    }
    state.counters["levels"] = benchmark::Counter(double(state.iterations()), benchmark::Counter::kIsRate);
}
BENCHMARK(PlayLargestBoard);
