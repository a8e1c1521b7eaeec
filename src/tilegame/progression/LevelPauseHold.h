#pragma once

#include "framework/CountedHold.h"

// Keeps the level still for as long as it is kept: no tap counts and no time runs. A window takes one when it
// opens and releases it when its close has ended, so windows may close over each other in any order.
class LevelPauseHold : public CountedHold<LevelPauseHold> {};
