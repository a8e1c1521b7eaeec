#include <fmt/format.h>
#include <unistd.h>

#include <atomic>
#include <cmath>
#include <fstream>
#include <iostream>
#include <iterator>
#include <optional>
#include <stdexcept>
#include <thread>

#include "Deals.h"
#include "Plan.h"
#include "Solver.h"
#include "engine/data/Json.h"

// Deals the levels as they are planned, and writes them into the table. A level that is as planned already
// stays as it is, and each draws from its own number: whoever changes one changes no other.

static constexpr int Plays = 500, FewPlays = 50;
static constexpr double Near = 0.025, RoughlyNear = 0.12;

// So much harder may a deal look than the one just lost; it is chance, not the deal.
static constexpr double Doubt = 0.03;

static constexpr int MostKinds = 20;
static constexpr int MostAttempts = 20000;

// From so many kinds on, a level gets easier for those who keep losing it.
static constexpr int FewestToLower = 6;

namespace {

struct DealtLevel {
    HomeTileLevelConfig row;
    std::vector<int> taps;  // They win it.
    double wins = 0;
    std::string fault;  // Why there is no such deal.
};

class Dealer {
public:
    Dealer(const LevelSources& sources, const LevelTable& table) : sources_(sources), table_(table) {}

    DealtLevel Deal(const PlannedLevel& planned) const {
        if (const auto old = AsBefore(planned))
            if (const auto dealt = Judge(*old, planned.wins)) return *dealt;

        HomeTileLevelConfig level = planned.row;
        SetKinds(level, planned.kinds ? planned.kinds : KindsFor(planned));
        for (int attempt = 0; attempt < MostAttempts; ++attempt) {
            level.randomState = StateOf(level.id, attempt);
            if (const auto dealt = Judge(level, planned.wins)) return *dealt;
        }
        return {.row = level, .fault = fmt::format("{} kinds never give that", level.difficulty)};
    }

private:
    static std::string StateOf(int level, int attempt) {
        return RandomSource(level * 100000ull + attempt).State();
    }
    static void SetKinds(HomeTileLevelConfig& level, int kinds) {
        level.difficulty = kinds;
        level.difficultyLow = kinds < FewestToLower ? "" : "1;1;3";
    }

    // The level as the table has it, if it is still planned like that.
    std::optional<HomeTileLevelConfig> AsBefore(const PlannedLevel& planned) const {
        for (const HomeTileLevelConfig& old : sources_.table.level_config) {
            if (old.id != planned.row.id || (planned.kinds && planned.kinds != old.difficulty)) continue;
            HomeTileLevelConfig level = planned.row;
            SetKinds(level, old.difficulty);
            level.randomState = old.randomState;
            return level;
        }
        return {};
    }

    // The most kinds with which boards of this shape are won so often, by and large.
    int KindsFor(const PlannedLevel& planned) const {
        HomeTileLevelConfig level = DealsOf(table_, planned.row)[0];
        const int most = std::min(MostKinds, sources_.layouts.at(level.layout)->TileCount() / 3);
        int kinds = table_.global.at(0).LevelDiff_Lowest;
        for (; kinds < most; ++kinds) {
            static constexpr int States = 12;
            double wins = 0;
            level.difficulty = kinds + 1;
            for (int i = 0; i < States; ++i) {
                level.randomState = StateOf(level.id, -1 - i);
                wins += Wins(level, FewPlays) / States;
            }
            if (wins < planned.wins - 0.001) break;
        }
        return kinds;
    }

    double Wins(const HomeTileLevelConfig& deal, int plays) const {
        M3QuickPlay play(deal, sources_.layouts.at(deal.layout), table_.levelitems);
        return ShareOfWins(play, plays);
    }

    // Tries the deal and all others of this level. Nothing, when they aren't as wanted.
    std::optional<DealtLevel> Judge(const HomeTileLevelConfig& level, double wanted) const {
        const std::vector<HomeTileLevelConfig> deals = DealsOf(table_, level);
        if (std::abs(Wins(deals[0], FewPlays) - wanted) > RoughlyNear) return {};
        DealtLevel dealt{.row = level, .wins = Wins(deals[0], Plays)};
        if (std::abs(dealt.wins - wanted) > Near) return {};

        double before = dealt.wins;
        for (std::size_t i = 1; i < deals.size(); ++i) {
            const double wins = Wins(deals[i], Plays);
            if (wins < before - Doubt) return {};
            before = wins;
        }
        M3QuickPlay play(deals[0], sources_.layouts.at(level.layout), table_.levelitems);
        dealt.taps = Solve(play);
        return dealt;
    }

    const LevelSources& sources_;
    const LevelTable& table_;
};

}  // namespace

// It takes minutes, so all cores help, and leave the way free for whatever else the machine has to do.
static std::vector<DealtLevel> DealAll(const Dealer& dealer, const std::vector<PlannedLevel>& planned) {
    if (nice(10) < 0) std::cerr << "This may slow down the machine\n";
    std::vector<DealtLevel> dealt(planned.size());
    std::atomic<std::size_t> next = 0;
    std::vector<std::jthread> threads;
    for (unsigned i = 0; i < std::thread::hardware_concurrency(); ++i)
        threads.emplace_back([&] {
            for (std::size_t level; (level = next++) < planned.size();)
                dealt[level] = dealer.Deal(planned[level]);
        });
    threads.clear();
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
    const std::string wins =
        dealt.fault.empty()
            ? fmt::format("{:3.0f} {}", 100 * dealt.wins, std::string(std::size_t(25 * dealt.wins), '#'))
            : fmt::format("WANTED {:.0f}: {}", 100 * planned.wins, dealt.fault);
    fmt::print("{}  {:14}{:4} tiles {:3} kinds  {:28}{}\n", planned.row.id, planned.shape, layout.TileCount(),
               dealt.row.difficulty, Special(planned.row), wins);
}

// Only columns that say something.
static std::string RowText(const HomeTileLevelConfig& row) {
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
static void WriteLevels(const std::filesystem::path& file, const std::vector<DealtLevel>& levels) {
    std::ifstream in(file);
    const std::string text(std::istreambuf_iterator<char>(in), {});
    static constexpr std::string_view Begin = "\"level_config\": [\n", End = "\n  ]";
    const std::size_t begin = text.find(Begin), end = text.find(End, begin);
    if (end == text.npos) throw std::runtime_error(file.string() + ": there is no place for the levels");
    std::string rows;
    for (const DealtLevel& level : levels) rows += (rows.empty() ? "    " : ",\n    ") + RowText(level.row);
    std::ofstream(file) << text.substr(0, begin) << Begin << rows << text.substr(end);
}

int main(int count, char** arguments) {
    if (count != 2) {
        std::cerr << "Usage: levels CONTENT\n";
        return 2;
    }
    try {
        const std::filesystem::path content = arguments[1];
        const LevelSources sources = LevelSources::Read(content);
        const std::vector<PlannedLevel> planned =
            LevelPlan::Read(content / "levels/plan.json").Levels(sources);
        LevelTable table = sources.table;
        table.level_config.clear();
        for (const PlannedLevel& level : planned) table.level_config.push_back(level.row);

        const std::vector<DealtLevel> dealt = DealAll(Dealer(sources, table), planned);
        LevelSources::TapsOfLevels taps;
        bool isGood = true;
        for (std::size_t i = 0; i < planned.size(); ++i) {
            Print(planned[i], dealt[i], *sources.layouts.at(planned[i].row.layout));
            taps[planned[i].row.id] = dealt[i].taps;
            isGood &= dealt[i].fault.empty();
        }
        if (!isGood) return 1;
        WriteLevels(content / "tables/Configs/Home/leveldata.json", dealt);
        sources.KeepTaps(taps);
        return 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 2;
    }
}
