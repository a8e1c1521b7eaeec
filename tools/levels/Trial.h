#pragma once

#include "tilegame/progression/formats/LevelSources.h"

// Plays the levels of the main way as they are in the table, and prints, for each fifty of them, how many of
// a hundred first tries good, average and weak players win without any help.
void TryLevels(const LevelSources& sources);
