#pragma once

#include <optional>
#include <vector>

#include "Plan.h"
#include "Solver.h"

// A level as it goes into the table.
struct DealtLevel {
    HomeTileLevelConfig row;
    std::vector<int> taps;  // These win the level.
    double wins = 0;        // The share of plays that the average player wins.
    std::string fault;      // Why there is no such deal.
};

// Finds for each level the number of kinds and the random state that make it as hard as planned. A level that
// is as planned already stays as it is, and each draws from its own number: whoever changes one changes no
// other.
class Dealer {
public:
    // The table has the planned levels, the sources those that were dealt before.
    Dealer(const LevelSources& sources, const LevelTable& table) : sources_(sources), table_(table) {}

    DealtLevel Deal(const PlannedLevel& planned) const;

private:
    std::optional<HomeTileLevelConfig> AsBefore(const PlannedLevel& planned) const;
    int KindsFor(const PlannedLevel& planned) const;
    double Wins(const HomeTileLevelConfig& deal, const LevelPlayer& player, int plays) const;
    std::optional<DealtLevel> Judge(const HomeTileLevelConfig& level, const PlannedLevel& planned) const;
    bool SuitsTheWeak(const HomeTileLevelConfig& deal, const PlannedLevel& planned) const;

    const LevelSources& sources_;
    const LevelTable& table_;
};
