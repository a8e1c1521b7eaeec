#pragma once

#include <string>
#include <vector>

struct AdTable;
struct GlobalTable;
struct HomeTable;
struct IapTable;
struct LevelTable;

// What the rewards and trains of a table name although other tables don't have it: resources, and groups with
// a level for each day. And wheels at which one could get rich, and kinds of players that were forgotten. For
// those who make tables.
std::vector<std::string> AdFaults(const AdTable& table, const LevelTable& levels, const GlobalTable& global);
// Sets of tiles that the video shop names in vain.
std::vector<std::string> TileFaults(const AdTable& table, const HomeTable& home);
// Membership cards and piggy banks that no product sells, and offers that the shop doesn't have.
std::vector<std::string> SaleFaults(const AdTable& table, const IapTable& shop);
