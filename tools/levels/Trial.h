#pragma once

#include "LevelSources.h"

// Plays the levels as they are in the table, and prints how many of a hundred first tries good, average and
// weak players win without any help: for each fifty levels of the main way, and for the rows of three at the
// beach.
void TryLevels(const LevelSources& sources);
