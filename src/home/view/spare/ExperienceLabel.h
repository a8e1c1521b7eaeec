#pragma once

#include "engine/objects/Callback.h"

// What a new piece of furniture teaches the player floats up from the room while he decorates. Calls back
// when it has gone; at once when nobody would see it.
void PlayFlyExpAnimation(Callback<> cb = {});
