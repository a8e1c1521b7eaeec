#pragma once

#include <string_view>

// What the game has told the services that count, one call a line: "services.txt" in the player's folder. It
// begins anew at each start. Any thread may write.
void NoteServiceCall(std::string_view line);
