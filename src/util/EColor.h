#pragma once

#include "engine/objects/Geometry.h"

// Colours that windows give their texts.
namespace EColor {

inline const Colour NOT_HAS_COINS = Colour::Hex(0xff0000);  // An amount that the player can't afford.
inline const Colour TABVIEW_CLOSE_TEXT = Colour::Hex(0xffffff);
inline const Colour TABVIEW_CLOSE_SHADOW = Colour::Hex(0x7b4827);
inline const Colour TABVIEW_OPEN_TEXT = Colour::Hex(0xa6501a);
inline const Colour TABVIEW_OPEN_SHADOW = Colour::Hex(0xffbf28);
inline const Colour BUTTON_GREEN_TEXT = Colour::Hex(0x284416);
inline const Colour BUTTON_GREEN_SHADOW = Colour::Hex(0x97d44a);
inline const Colour BUTTON_GRAY_TEXT = Colour::Hex(0x263b53);
inline const Colour BUTTON_GRAY_SHADOW = Colour::Hex(0xa2b7cf);

}  // namespace EColor
