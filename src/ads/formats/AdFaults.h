#pragma once

#include <string>
#include <vector>

struct AdTable;
struct HomeTable;
struct IapTable;
struct LevelTable;

// Trains without a level for each day, wheels at which one could get rich, markets with an empty place, and
// kinds of players that were forgotten. For those who make tables.
std::vector<std::string> AdFaults(const AdTable& table, const LevelTable& levels);
// Sets of tiles that the video shop names in vain.
std::vector<std::string> TileFaults(const AdTable& table, const HomeTable& home);
// Membership cards and piggy banks that no product sells, and offers that the shop doesn't have.
std::vector<std::string> SaleFaults(const AdTable& table, const IapTable& shop);
