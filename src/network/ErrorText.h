#pragma once

#include <string>
#include <string_view>

// What an error says, fit for the makers' eyes: no folder named after the player, nothing of what a web
// address carries, and no novel. Whatever bytes it had, it is UTF-8 then.
std::string ErrorText(std::string_view text);
