#pragma once

#include "framework/CountedHold.h"

// Keeps the level still for as long as it is kept: no tap counts and no time runs. Under a window it stands
// still anyway.
class LevelPauseHold : public CountedHold<LevelPauseHold> {};
