/*
 * Everything hangs on one pass in main: the planned rows form the table that the dealer works on,
 * the levels are dealt in parallel, and results keep the plan's order, so planned and dealt match
 * by index. Printing and comparing need nothing but memory. Keep comes after them and writes first
 * the table, then the taps. A level whose fault is not empty has its old row kept, if it had one,
 * and makes the program end with 1; wrong usage and exceptions end it with 2.
 */
#include <fmt/format.h>

#include <algorithm>
#include <fstream>
#include <iostream>
#include <iterator>
#include <stdexcept>
#include <string_view>

#include "Dealer.h"
#include "Threads.h"
#include "Trial.h"
#include "engine/data/FileWriter.h"
#include "engine/data/Json.h"

// Deals the levels as they are planned, writes them into the table, and shows how hard they have become. With
// "try" it changes nothing, and tells how players fare.

static std::vector<DealtLevel> DealAll(const Dealer& dealer, const std::vector<PlannedLevel>& planned) {
    // Has its full size before the threads start: each call fills just its own element, so no lock
    // is needed and the order is that of the plan.
    std::vector<DealtLevel> dealt(planned.size());
    OnAllCores(int(planned.size()), [&](int level) { dealt[level] = dealer.Deal(planned[level]); });
    return dealt;
}

static std::string Special(const HomeTileLevelConfig& level) {
    std::string special;
    if (level.type == 1) special += fmt::format("{} seconds  ", level.matchTime);
    if (level.firstStageLevelGroup) special += "two boards  ";
    if (!level.blockBanner.empty()) special += fmt::format("blockers {}  ", level.blockBanner);
    if (level.bannerTreasure) special += fmt::format("treasure {}  ", level.bannerTreasure);
    if (level.use2DCard) special += "cards";
    return special;
}

static void Print(const PlannedLevel& planned, const DealtLevel& dealt, const M3LevelLayout& layout) {
    // The wins are a share of 1, and each mark stands for four in a hundred: 0.5 prints as 50 with
    // 12 marks, since 12.5 is cut.
    const std::string wins =
        dealt.fault.empty()
            ? fmt::format("{:3.0f} {}", 100 * dealt.wins, std::string(std::size_t(25 * dealt.wins), '#'))
            : fmt::format("WANTED {:.0f}: {}", 100 * planned.wins, dealt.fault);
    fmt::print("{}  {:14}{:4} tiles {:3} kinds  {:28}{}\n", planned.row.id, planned.shape, layout.TileCount(),
               dealt.row.difficulty, Special(planned.row), wins);
}

// Only columns that say something.
static std::string RowText(const HomeTileLevelConfig& row) {
    // A row with nothing set, as the measure of what says something: a column that is written like
    // here is left out.
    static const HomeTileLevelConfig plain;
    std::string text;
    for (const Field& field : HomeTileLevelConfig::FieldsOf()) {
        const std::string value = Json::Write(field.In(&row), *field.type);
        if (value != Json::Write(field.In(&plain), *field.type))
            text += fmt::format("{}\"{}\": {}", text.empty() ? "" : ", ", field.name, value);
    }
    return "{" + text + "}";
}

// Replaces the levels in the table, and leaves everything else in it as it was written.
static void WriteLevels(const std::filesystem::path& file, const std::vector<HomeTileLevelConfig>& levels) {
    std::ifstream in(file);
    const std::string text(std::istreambuf_iterator<char>(in), {});
    static constexpr std::string_view Begin = "\"level_config\": [\n", End = "\n  ]";
    // A missing Begin gives npos, and searching from there gives npos again, so the one check
    // below covers both marks. The search starts at Begin itself, not behind it, so that an empty
    // list, "[" and "]" on two lines, is found although both marks share its line break.
    const std::size_t begin = text.find(Begin), end = text.find(End, begin);
    if (end == text.npos) throw std::runtime_error(file.string() + ": there is no place for the levels");
    std::string rows;
    for (const HomeTileLevelConfig& level : levels)
        rows += (rows.empty() ? "    " : ",\n    ") + RowText(level);
    FileWriter::Replace(file, text.substr(0, begin) + std::string(Begin) + rows + text.substr(end));
}

// Keeps the good ones. The others stay as they were, if they were there already; gives their numbers.
static std::vector<int> Keep(const std::filesystem::path& content, const LevelSources& sources,
                             const std::vector<DealtLevel>& dealt) {
    LevelSources::TapsOfLevels taps, before = sources.AllTaps();
    std::vector<HomeTileLevelConfig> rows;
    std::vector<int> missing;
    for (const DealtLevel& level : dealt) {
        const int id = level.row.id;
        if (level.fault.empty()) {
            rows.push_back(level.row);
            taps[id] = level.taps;
            continue;
        }
        // Counted even when no old row exists. Such a level is then left out of the table
        // altogether.
        missing.push_back(id);
        const auto old = std::ranges::find(sources.table.level_config, id, &HomeTileLevelConfig::id);
        if (old == sources.table.level_config.end()) continue;
        // Row and taps have to come from the same dealing, so the old row takes the old taps with
        // it. An old row whose number is not among the dealt levels is dropped.
        rows.push_back(*old);
        taps[id] = before[id];
    }
    // The table goes first: if it has no place for the levels, this throws before the taps are
    // touched.
    WriteLevels(content / "tables/Configs/Home/leveldata.json", rows);
    sources.KeepTaps(taps);
    return missing;
}

// A player who has lost one of these levels finds another board there: that must not happen unseen.
static void PrintChanges(const std::vector<HomeTileLevelConfig>& before,
                         const std::vector<DealtLevel>& dealt) {
    std::vector<int> changed;
    for (const DealtLevel& level : dealt) {
        const auto old = std::ranges::find(before, level.row.id, &HomeTileLevelConfig::id);
        // Levels with a fault don't count, as they keep their old row, and new ones don't either,
        // as nobody has met them. Rows are compared as they are written.
        if (level.fault.empty() && old != before.end() && Json::Write(*old) != Json::Write(level.row))
            changed.push_back(level.row.id);
    }
    if (!changed.empty()) fmt::print("Changed: {}\n", fmt::join(changed, " "));
}

int main(int count, char** arguments) {
    const bool onlyTries = count == 3 && std::string_view(arguments[2]) == "try";
    if (count != 2 && !onlyTries) {
        std::cerr << "Usage: levels CONTENT [try]\n";
        return 2;
    }
    try {
        const std::filesystem::path content = arguments[1];
        const LevelSources sources = LevelSources::Read(content);
        if (onlyTries) {
            TryLevels(sources);
            return 0;
        }
        const std::vector<PlannedLevel> planned =
            LevelPlan::Read(content / "levels/plan.json").Levels(sources);
        LevelTable table = sources.table;
        // The dealer gets the planned rows in place of the old ones, while the rest of the table
        // stays. sources keeps the old rows, which PrintChanges and Keep still need.
        table.level_config.clear();
        for (const PlannedLevel& level : planned) table.level_config.push_back(level.row);

        const std::vector<DealtLevel> dealt = DealAll(Dealer(sources, table), planned);
        for (std::size_t i = 0; i < planned.size(); ++i)
            Print(planned[i], dealt[i], *sources.layouts.at(planned[i].row.layout));
        PrintChanges(sources.table.level_config, dealt);
        const std::vector<int> missing = Keep(content, sources, dealt);
        if (!missing.empty()) {
            std::cerr << fmt::format("Not dealt as planned, and left as they were: {}\n",
                                     fmt::join(missing, " "));
            return 1;
        }
        return 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 2;
    }
}
