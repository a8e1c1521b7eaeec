#pragma once

#include "engine/draw/Sprite.h"

namespace Atlases {

// Whether a loaded atlas has this sprite. Unlike Find it leaves no line in the log when not.
bool Has(const SpriteName& name);

}  // namespace Atlases
