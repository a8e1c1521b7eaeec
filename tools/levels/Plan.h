#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "LevelSources.h"
#include "engine/data/Fields.h"

// A level before it is dealt.
struct PlannedLevel {
    HomeTileLevelConfig row;  // With everything but the number of kinds and the random state.
    std::string shape;
    double wins = 1;      // The share of plays that the average player should win,
    double weakWins = 0;  // and the weak one; 0: only a board that forgives nothing is refused.
    int kinds = 0;        // 0: as many as that allows.
};

// The group of the game's table that begins with this level.
int GroupFrom(int level, const LevelTable& table);

// "content/levels/plan.json", where it is explained how to read it.
struct LevelPlan {
    static constexpr int FirstOfBeach = 23001;  // The number of its first level.

    std::vector<std::vector<int>> peaks, rests;
    std::vector<int> climb;
    int easyWins = 0;
    std::vector<int> trainWins;
    std::vector<std::vector<int>> beachWins;
    int christmasWins = 0;
    int tapsPerMinute = 0;
    std::vector<std::vector<int>> cards;
    std::vector<std::string> levels, easy, first, trains, beach, christmas;
    FIELDS(LevelPlan, peaks, rests, climb, easyWins, trainWins, beachWins, christmasWins, tapsPerMinute,
           cards, levels, easy, first, trains, beach, christmas)

    // Throws, with the name of the file, when it is wrong.
    static LevelPlan Read(const std::filesystem::path& file);

    // All levels in the order of their numbers. Throws, with the level, for a word that makes no sense.
    std::vector<PlannedLevel> Levels(const LevelSources& sources) const;

private:
    int WinsOf(int level) const;
    const std::vector<int>& BeachWins(int level) const;  // The average player's and the weak one's.
    void SetClocks(std::vector<PlannedLevel>& levels, const LevelSources& sources) const;
    PlannedLevel ReadLevel(const std::string& text, const LevelSources& sources) const;
};
