#pragma once

#include "engine/objects/Callback.h"

struct BoostDataJson;

// What the buttons around the board do: props, and another try for a row that is full.
namespace M3GameHelper {

// Uses a prop and takes it from the player, unless it is free this time. Nothing happens, and he keeps it,
// while tiles fly, right after another prop, and where it would have nothing to do. If he has none, he is
// shown where to get some.
void UseGameProp(int propId, Callback<> successCallback, bool unlimited);

// Takes the diamonds for a handful of props. `onSuccess` gives them to the player, in this very call.
void BuyGameProps(const BoostDataJson& boost, Callback<> onSuccess, Callback<> onFailed);

// The level goes on although its row was full: the player has paid for that.
void Resurrect();

}  // namespace M3GameHelper
