#include "Dealer.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <ranges>

#include "Deals.h"
#include "Solver.h"

static constexpr int Plays = 250, SomePlays = 100, FewPlays = 40;
static constexpr double Near = 0.04, RoughlyNear = 0.12;

// Others take the tiles in another order, and some boards have only one that leads out: for somebody who digs
// where the average player collects, the level is about as hard as for him.
static constexpr LevelPlayer OtherPlayer{.slips = AveragePlayer.slips, .digs = true};
static constexpr double NearForOthers = 0.15;

// The weak player slips twice as often, so he may lose twice as often, but not always: a board has to
// forgive.
static constexpr double Forgiven = 0.6;

// A player who loses gets a level that he wins more often by so much, until it is easy enough.
static constexpr double Help = 0.04, EasyEnough = 0.88;

// From so many kinds on, a level gets easier for those who keep losing it: by two kinds each time, but it
// keeps the fewest that a board may have.
static constexpr int FewestToLower = 6, FewestKinds = 3, KindsLess = 2, MostTimes = 3;

// Where so many states don't give what is planned, a kind less may.
static constexpr int AttemptsWithKinds = 400, MostAttempts = 2400;

static std::string StateOf(int level, int attempt) {
    return RandomSource(level * 100000ull + attempt).State();
}

static void SetKinds(HomeTileLevelConfig& level, int kinds) {
    level.difficulty = kinds;
    const int times = std::min(MostTimes, (kinds - FewestKinds) / KindsLess);
    level.difficultyLow = kinds < FewestToLower ? "" : fmt::format("1;{};{}", KindsLess, times);
}

DealtLevel Dealer::Deal(const PlannedLevel& planned) const {
    if (const auto old = AsBefore(planned))
        if (const auto dealt = Judge(*old, planned)) return *dealt;

    HomeTileLevelConfig level = planned.row;
    const int most = planned.kinds ? planned.kinds : KindsFor(planned);
    for (int attempt = 0; attempt < MostAttempts; ++attempt) {
        const int fewer = planned.kinds ? 0 : attempt / AttemptsWithKinds;
        SetKinds(level, std::max(most - fewer, FewestKinds));
        level.randomState = StateOf(level.id, attempt);
        if (const auto dealt = Judge(level, planned)) return *dealt;
    }
    return {.row = level, .fault = fmt::format("{} kinds never give that", most)};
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
    const auto isEasyEnough = [&](int kinds) {
        static constexpr int States = 12, PlaysOfEach = 12;
        double wins = 0;
        level.difficulty = kinds;
        for (int i = 0; i < States; ++i) {
            level.randomState = StateOf(level.id, -1 - i);
            wins += Wins(level, AveragePlayer, PlaysOfEach) / States;
        }
        return wins > planned.wins - 0.001;
    };
    const int most =
        std::min(M3GameCollectionBanner::Kinds, sources_.layouts.at(level.layout)->TileCount() / 3);
    const auto more = std::views::iota(FewestKinds + 1, most + 1);
    return int(std::ranges::partition_point(more, isEasyEnough) - more.begin()) + FewestKinds;
}

double Dealer::Wins(const HomeTileLevelConfig& deal, const LevelPlayer& player, int plays) const {
    M3QuickPlay play(deal, sources_.layouts.at(deal.layout), table_.levelitems);
    return ShareOfWins(play, player, plays);
}

bool Dealer::SuitsTheWeak(const HomeTileLevelConfig& deal, const PlannedLevel& planned) const {
    const double wins = Wins(deal, WeakPlayer, FewPlays);
    if (planned.weakWins == 0) return wins >= Forgiven * planned.wins * planned.wins;
    return std::abs(wins - planned.weakWins) <= RoughlyNear &&
           std::abs(Wins(deal, WeakPlayer, Plays) - planned.weakWins) <= Near;
}

// Tries the deal and all others of this level. Nothing, when they aren't as wanted.
std::optional<DealtLevel> Dealer::Judge(const HomeTileLevelConfig& level, const PlannedLevel& planned) const {
    const double wanted = planned.wins;
    const std::vector<HomeTileLevelConfig> deals = DealsOf(table_, level);
    if (std::abs(Wins(deals[0], AveragePlayer, FewPlays) - wanted) > RoughlyNear) return {};
    if (std::abs(Wins(deals[0], OtherPlayer, FewPlays) - wanted) > NearForOthers) return {};
    if (!SuitsTheWeak(deals[0], planned)) return {};
    DealtLevel dealt{.row = level, .wins = Wins(deals[0], AveragePlayer, Plays)};
    if (std::abs(dealt.wins - wanted) > Near) return {};

    double before = dealt.wins;
    for (std::size_t i = 1; i < deals.size(); ++i) {
        const double wins = Wins(deals[i], AveragePlayer, SomePlays);
        if (wins < std::min(before + Help, EasyEnough)) return {};
        before = wins;
    }
    M3QuickPlay play(deals[0], sources_.layouts.at(level.layout), table_.levelitems);
    dealt.taps = Solve(play);
    return dealt;
}
