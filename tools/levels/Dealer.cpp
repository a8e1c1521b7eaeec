#include "Dealer.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "Deals.h"
#include "Solver.h"

static constexpr int Plays = 500, FewPlays = 50;
static constexpr double Near = 0.025, RoughlyNear = 0.12;

// So much harder may a deal look than the one just lost; it is chance, not the deal.
static constexpr double Doubt = 0.03;

static constexpr int MostAttempts = 20000;

// From so many kinds on, a level gets easier for those who keep losing it: by a kind each time, but it keeps the
// fewest that a board may have. Later levels go further down, or a weak player has days without a single win.
static constexpr int FewestToLower = 6, FewestKinds = 3;
static constexpr int FirstLater = 10101;

static std::string StateOf(int level, int attempt) {
    return RandomSource(level * 100000ull + attempt).State();
}

static void SetKinds(HomeTileLevelConfig& level, int kinds) {
    level.difficulty = kinds;
    const int lower = std::min(level.id < FirstLater ? 3 : 6, kinds - FewestKinds);
    level.difficultyLow = kinds < FewestToLower ? "" : fmt::format("1;1;{}", lower);
}

DealtLevel Dealer::Deal(const PlannedLevel& planned) const {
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

// The level as the table has it, if it is still planned like that.
std::optional<HomeTileLevelConfig> Dealer::AsBefore(const PlannedLevel& planned) const {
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
int Dealer::KindsFor(const PlannedLevel& planned) const {
    HomeTileLevelConfig level = DealsOf(table_, planned.row)[0];
    const int most =
        std::min(M3GameCollectionBanner::Kinds, sources_.layouts.at(level.layout)->TileCount() / 3);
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

double Dealer::Wins(const HomeTileLevelConfig& deal, int plays) const {
    M3QuickPlay play(deal, sources_.layouts.at(deal.layout), table_.levelitems);
    return ShareOfWins(play, plays);
}

// Tries the deal and all others of this level. Nothing, when they aren't as wanted.
std::optional<DealtLevel> Dealer::Judge(const HomeTileLevelConfig& level, double wanted) const {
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
