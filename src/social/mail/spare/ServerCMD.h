#pragma once

#include <string>

#include "engine/objects/Callback.h"

// What a server's answer means for the player, without a window of its own.
namespace ServerCMD {

// Lets a hint float up that says what has gone wrong, by its ErrorCode.
void ShowServerError(int code);
// Takes one of the letters that wait, by the server's name for it. Tells whether the player has got what is
// in it.
void ClaimEmailAward(const std::string& mailId, Callback<bool> callback);

}  // namespace ServerCMD
