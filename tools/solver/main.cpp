#include <fmt/format.h>

#include <cmath>
#include <fstream>
#include <iostream>
#include <iterator>
#include <stdexcept>
#include <string>

#include "Solver.h"
#include "tilegame/progression/formats/LevelSources.h"

// Proves that every level can be won, and tells how hard they are. With a level and a share of wins it deals
// that level anew.

static constexpr int Plays = 500;

static const HomeTileLevelConfig& FindLevel(const LevelSources& sources, int id) {
    for (const HomeTileLevelConfig& level : sources.table.level_config)
        if (level.id == id) return level;
    throw std::runtime_error(fmt::format("there is no level {}", id));
}

static std::shared_ptr<const M3LevelLayout> LayoutOf(const LevelSources& sources,
                                                     const HomeTileLevelConfig& level) {
    const auto found = sources.layouts.find(level.layout);
    if (found == sources.layouts.end())
        throw std::runtime_error(fmt::format("level {}: there is no layout {}", level.id, level.layout));
    return found->second;
}

// Shows how the level stands, and keeps an order of taps that wins it. False when none was found.
static bool Prove(const LevelSources& sources, const HomeTileLevelConfig& level) {
    const auto layout = LayoutOf(sources, level);
    M3QuickPlay play(level, layout, sources.table.levelitems);
    const std::vector<int> taps = Solve(play);
    if (!taps.empty()) sources.KeepTaps(level.id, taps);
    const std::string verdict =
        taps.empty() ? "CAN'T BE WON" : fmt::format("{:3.0f} in 100 won", 100 * ShareOfWins(play, Plays));
    fmt::print("{}  {:3} tiles  {} layers  {:2} kinds  {}\n", level.id, layout->TileCount(), layout->l.size(),
               level.difficulty, verdict);
    return !taps.empty();
}

// Replaces the random state in the level's row and leaves everything else in the table as it was written.
static void WriteState(const std::filesystem::path& file, int level, const std::string& state) {
    std::ifstream in(file);
    std::string text(std::istreambuf_iterator<char>(in), {});
    const std::string key = "\"randomState\": \"";
    std::size_t begin = text.find(fmt::format("\"id\": {},", level));
    if (begin != std::string::npos) begin = text.find(key, begin);
    if (begin == std::string::npos)
        throw std::runtime_error(
            fmt::format("{}: level {} has no place for a random state", file.string(), level));
    begin += key.size();
    text.replace(begin, text.find('"', begin) - begin, state);
    std::ofstream(file) << text;
}

// Looks for a deal of the level that a careful player wins in this share of all plays.
static std::string ChooseDeal(const LevelSources& sources, HomeTileLevelConfig level, double share) {
    for (int attempt = 0; attempt < 20000; ++attempt) {
        level.randomState = RandomSource(level.id * 100000ull + attempt).State();
        M3QuickPlay play(level, LayoutOf(sources, level), sources.table.levelitems);
        if (std::abs(ShareOfWins(play, 50) - share) < 0.1 &&
            std::abs(ShareOfWins(play, Plays) - share) < 0.01 && !Solve(play).empty())
            return level.randomState;
    }
    throw std::runtime_error(
        fmt::format("level {} has no such deal; another number of kinds may help", level.id));
}

int main(int count, char** arguments) {
    if (count != 2 && count != 4) {
        std::cerr << "Usage: solver CONTENT [LEVEL WINS-IN-100]\n";
        return 2;
    }
    try {
        const std::filesystem::path content = arguments[1];
        if (count == 4) {
            const LevelSources sources = LevelSources::Read(content);
            const int id = std::stoi(arguments[2]);
            const std::string state =
                ChooseDeal(sources, FindLevel(sources, id), std::stod(arguments[3]) / 100);
            WriteState(content / "tables/Configs/Home/leveldata.json", id, state);
        }
        const LevelSources sources = LevelSources::Read(content);
        bool isGood = true;
        for (const HomeTileLevelConfig& level : sources.table.level_config) isGood &= Prove(sources, level);
        return isGood ? 0 : 1;
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 2;
    }
}
