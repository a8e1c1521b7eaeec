#pragma once

#include <string>

#include "engine/draw/Sprite.h"
#include "engine/draw/Texture.h"

// Shares a picture that its caller has, such as a window's, with a sign in its corner.
namespace ShareUtils {

// Without a sign of its own the picture carries the game's name.
void ShareImg(Pixels picture, const std::string& words, const SpriteName& sign = {});

// The pixels of a sprite; empty when there is none.
Pixels GetWatermark(const SpriteName& sign);
// Lays the sign over the lower right corner, so far from its edges. What doesn't fit is cut off.
void AddWatermark(Pixels& picture, const Pixels& sign, int offsetX = 0, int offsetY = 0);

}  // namespace ShareUtils
