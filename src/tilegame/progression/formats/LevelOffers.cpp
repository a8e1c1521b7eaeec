/*
 * Reads the reward groups of a balloon and turns the wins of a rush into phases.
 */
#include "tilegame/progression/formats/LevelOffers.h"

#include <algorithm>

#include "util/formats/ColumnText.h"

std::vector<std::vector<int>> BalloonDataJson::Rewards() const {
    std::vector<std::vector<int>> groups;
    for (const std::string& group : ReadParts(rewards, '#'))
        groups.push_back(ReadColumn("rewards", group, ReadNumbers, ','));
    return groups;
}

int LevelRushDataJson::EndOfPhase(int phase) const {
    const int counts[] = {count1, count2, count3, count4};
    int end = 0;
    // A phase above 3 is held to 3, so that the index stays within the four counts.
    for (int i = 0; i <= std::min(phase, 3); ++i) end += counts[i];
    return end;
}

// Counts of 3, 5, 7 and 10 end at 3, 8, 15 and 25: 7 wins are in phase 1, 8 already in phase 2.
int LevelRushDataJson::PhaseOf(int wins) const {
    int phase = 0;
    while (phase < 4 && wins >= EndOfPhase(phase)) ++phase;
    return phase;
}
