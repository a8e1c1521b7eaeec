#pragma once

#include "engine/objects/Callback.h"
#include "protocol/BiEventNames.h"

struct BoostDataJson;

// What the buttons around the board do: props, and another try for a row that is full.
namespace M3GameHelper {

// Uses a prop and takes it from the player, unless it is free this time. Nothing happens, and he keeps it,
// while tiles fly, right after another prop, and where it would have nothing to do. If he has none, he is
// shown where to get some.
void UseGameProp(int propId, Callback<> successCallback, bool isFree);

// Takes the price of whatever the level sells; what costs nothing is free. False, and nothing changes, when
// the player has fewer diamonds, or nothing more to play for.
bool PayDiamonds(int price, BiEventRovanti::ItemChangeReason reason);

// Gives the player a handful of props for diamonds. False, and nothing changes, where PayDiamonds says so.
bool BuyGameProps(const BoostDataJson& boost);

// The player has paid for a second chance: his last tiles go back to the board, and a clock gets some more
// time.
void Resurrect();

}  // namespace M3GameHelper
