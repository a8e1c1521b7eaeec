#include "Plan.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <iterator>
#include <map>
#include <sstream>
#include <stdexcept>
#include <utility>

#include "ads/formats/AdTable.h"
#include "engine/data/Json.h"
#include "util/formats/ColumnText.h"

// Where the numbers of the levels begin: those that everybody plays, those for a rest in between, the first
// boards of two, those of the trains, and of Christmas.
static constexpr int FirstMain = 10001, FirstEasy = 20001, FirstOfTwo = 21001, FirstOfTrains = 22001,
                     FirstOfChristmas = 24001;
static constexpr int ATrainsNumbers = 100;  // Room to spare: a longer train leaves the others as they are.

static constexpr int FewestBetween = 15;        // Levels between two of the same shape,
static constexpr int FewestBetweenPairs = 300;  // and between the same two in a row.

// Two minutes of steady tapping: whoever has no more time than that must get on, too.
static constexpr int MostTiles = 150;

static constexpr int ClockStep = 10;  // Seconds; nobody wants to read "1:53".

// The value at this level, between those that are given.
static double Between(const std::vector<std::vector<int>>& points, int number) {
    for (std::size_t i = 1; i < points.size(); ++i)
        if (number <= points[i][0] || i + 1 == points.size()) {
            const std::vector<int>&a = points[i - 1], &b = points[i];
            return std::lerp(double(a[1]), double(b[1]), double(number - a[0]) / (b[0] - a[0]));
        }
    return points.at(0).at(1);
}

int GroupFrom(int level, const LevelTable& table) {
    for (const LevelGroupJson& row : table.level_group)
        if (LevelGroupData(row).levels.at(0) == level) return row.id;
    throw std::runtime_error(fmt::format("no group begins with level {}", level));
}

LevelPlan LevelPlan::Read(const std::filesystem::path& file) {
    std::ifstream stream(file);
    const std::string text(std::istreambuf_iterator<char>(stream), {});
    try {
        return Json::Read<LevelPlan>(text, {.unknownIsFault = true, .mayComment = true});
    } catch (const std::exception& error) {
        throw std::runtime_error(file.string() + ": " + error.what());
    }
}

const std::vector<int>& LevelPlan::BeachWins(int level) const {
    return beachWins.at(std::size_t(level - FirstOfBeach) % beachWins.size());
}

int LevelPlan::WinsOf(int level) const {
    if (level >= FirstOfChristmas) return christmasWins;
    if (level >= FirstOfBeach) return BeachWins(level).at(0);
    if (level >= FirstOfTrains) {
        const double way = double((level - FirstOfTrains) % ATrainsNumbers) / (LevelTrainDataJson::Days - 1);
        return int(std::lround(std::lerp(double(trainWins.at(0)), double(trainWins.at(1)), way)));
    }
    if (level >= FirstEasy) return easyWins;
    const int number = level - FirstMain + 1;
    const double climbed = climb.at((number - 1) % climb.size()) / 100.0;
    return int(std::lround(std::lerp(Between(rests, number), Between(peaks, number), climbed)));
}

// "cat+clock+95%": the shape, and what is special.
PlannedLevel LevelPlan::ReadLevel(const std::string& text, const LevelSources& sources) const {
    const std::vector<std::string> parts = ReadParts(text, '+');
    PlannedLevel level{.shape = parts[0]};
    const auto shape = sources.shapes.find(parts[0]);
    if (shape == sources.shapes.end()) throw std::invalid_argument("there is no shape " + parts[0]);
    level.row.layout = {shape->second};
    for (std::size_t i = 1; i < parts.size(); ++i) {
        const std::string& part = parts[i];
        const auto numberAfter = [&](std::string_view word) {
            return part.starts_with(word) ? ReadNumber(part.substr(word.size())) : 0;
        };
        if (part == "clock") {
            level.row.type = 1;
        } else if (part == "two") {
            level.row.firstStageLevelGroup = GroupFrom(FirstOfTwo, sources.table);
        } else if (const int blocker = numberAfter("blocker")) {
            level.row.blockBanner += (level.row.blockBanner.empty() ? "" : ",") + std::to_string(blocker);
        } else if (const int treasure = numberAfter("treasure")) {
            level.row.bannerTreasure = treasure;
        } else if (part.ends_with('%')) {
            level.wins = ReadNumber(part.substr(0, part.size() - 1)) / 100.0;
        } else if (part.ends_with("kinds")) {
            level.kinds = ReadNumber(part.substr(0, part.size() - 5));
        } else {
            throw std::invalid_argument("what is \"" + part + "\"?");
        }
    }
    return level;
}

// A shape that comes back too soon bores, and so does the same one behind it.
static void KeepApart(const std::vector<PlannedLevel>& levels) {
    std::map<std::string, int> last;
    std::map<std::pair<std::string, std::string>, int> lastPairs;
    for (std::size_t i = 1; i < levels.size(); ++i) {
        const std::pair shapes(levels[i - 1].shape, levels[i].shape);
        const int id = levels[i].row.id, before = std::exchange(lastPairs[shapes], id);
        if (before && id - before < FewestBetweenPairs)
            throw std::runtime_error(fmt::format("levels {} and {} both show a {} behind a {}", before, id,
                                                 shapes.second, shapes.first));
    }
    for (const PlannedLevel& level : levels) {
        const int before = std::exchange(last[level.shape], level.row.id);
        if (before && level.row.id - before <= FewestBetween)
            throw std::runtime_error(
                fmt::format("levels {} and {} both show a {}", before, level.row.id, level.shape));
    }
}

// Gives a calm player the time to clear the board, and the largest of the boards that may come before it.
// Throws when anybody would sit before them for too long.
void LevelPlan::SetClocks(std::vector<PlannedLevel>& levels, const LevelSources& sources) const {
    const auto tiles = [&](const PlannedLevel& level) {
        return sources.layouts.at(level.row.layout)->TileCount();
    };
    int first = 0;
    for (const PlannedLevel& level : levels)
        if (level.row.id >= FirstOfTwo && level.row.id < FirstOfTrains) first = std::max(first, tiles(level));
    for (PlannedLevel& level : levels) {
        const int taps = tiles(level) + (level.row.firstStageLevelGroup ? first : 0);
        if (taps > MostTiles)
            throw std::runtime_error(fmt::format("level {} has up to {} tiles", level.row.id, taps));
        if (level.row.type == 1)
            level.row.matchTime = (taps * 60 / tapsPerMinute / ClockStep + 1) * ClockStep;
    }
}

std::vector<PlannedLevel> LevelPlan::Levels(const LevelSources& sources) const {
    std::vector<PlannedLevel> planned;
    const auto add = [&](const std::vector<std::string>& lines, int first) {
        int id = first;
        for (const std::string& line : lines) {
            std::istringstream words(line);
            for (std::string word; words >> word; ++id) try {
                    PlannedLevel& level = planned.emplace_back(ReadLevel(word, sources));
                    level.row.id = id;
                    if (word.find('%') == word.npos) level.wins = WinsOf(id) / 100.0;
                } catch (const std::invalid_argument& error) {
                    throw std::runtime_error(fmt::format("level {}: {}", id, error.what()));
                }
        }
    };
    add(levels, FirstMain);
    KeepApart(planned);
    add(easy, FirstEasy);
    add(first, FirstOfTwo);
    for (std::size_t i = 0; i < trains.size(); ++i) add({trains[i]}, FirstOfTrains + int(i) * ATrainsNumbers);
    add(beach, FirstOfBeach);
    for (PlannedLevel& level : planned)
        if (level.row.id >= FirstOfBeach) level.weakWins = BeachWins(level.row.id).at(1) / 100.0;
    add(christmas, FirstOfChristmas);
    SetClocks(planned, sources);
    for (PlannedLevel& level : planned)
        for (const std::vector<int>& span : cards)
            if (level.row.id >= span.at(0) && level.row.id <= span.at(1)) level.row.use2DCard = 1;
    return planned;
}
