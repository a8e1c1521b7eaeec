#pragma once

#include <string>

#include "engine/objects/Callback.h"

// A player in a level can't pay. He is led to diamonds, and `back` brings him to where he was: the piggy bank
// when it is full and hasn't been offered for a while, or else the shop.
namespace LackOfDiamonds {

enum class Way { PiggyBank, Shop };
// `place` is where the player comes from, for analytics.
Way LeadOut(const std::string& place, Callback<> back);

}  // namespace LackOfDiamonds
