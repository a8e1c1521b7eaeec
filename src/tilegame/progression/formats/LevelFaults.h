#pragma once

#include <set>
#include <string>
#include <vector>

struct LevelTable;

// What would spoil the levels of a table although each of its rows can be read, given the numbers of the
// layouts that exist: names of things that aren't there, levels that are too easy or too hard to win. For
// those who make tables.
std::vector<std::string> LevelFaults(const LevelTable& table, const std::set<int>& layouts);
