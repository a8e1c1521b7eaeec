#pragma once

#include <string>

namespace packer {

// Both tables need a row for each win that a player can have, thousands of them. They are written as a few
// lines.

// "level_count": each row holds until the next one.
std::string WithEachWin(const std::string& levelTable);

// "levelcount2chest": a line with "every": 10 comes back every ten wins; of two for the same win, the later
// one holds. A level whose seats hold a treasure has its present already: its chest waits in the next one.
// Beyond the last win a player's number stands still, so no chest waits there for good.
std::string WithEachChest(const std::string& homeTable, const std::string& levelTable);

}  // namespace packer
