#pragma once

#include "engine/draw/Sprite.h"

namespace Atlases {

// Whether a loaded atlas has this sprite. Unlike Find it leaves no line in the log when not.
bool Has(const SpriteName& name);
// Their pictures have gone with the window: a game that follows in the same process reads them anew.
void UnloadAll();

}  // namespace Atlases
