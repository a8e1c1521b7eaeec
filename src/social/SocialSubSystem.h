#pragma once

#include "framework/SubSystem.h"

// Asks players who like the game to say so, and thanks them.
class SocialSubSystem : public GlobalSystem<SocialSubSystem> {
};
