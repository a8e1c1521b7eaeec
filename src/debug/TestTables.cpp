#include "util/DebugSwitches.h"

namespace {

// Whoever works on the game can lay "TestConfig/NAME.json" into the player's folder, in place of a table.
const bool areRead = DebugSwitches::ReadsTestTables = true;

}  // namespace
