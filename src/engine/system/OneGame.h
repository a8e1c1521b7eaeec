#pragma once

#include <filesystem>
#include <string>

// One game for one folder: two of them would write over each other's progress. Whoever starts the game again
// wants the window that he has forgotten, so that one comes to the front.
namespace OneGame {

// Takes the folder for this program, for as long as it lives. False when another game has it and has shown
// its window; it opens the link, too. Throws, with a line for the player, when that one doesn't answer within
// a few seconds, or when this game has no window and nobody waits for another one's.
bool Begin(const std::filesystem::path& folder, bool hasWindow, const std::string& link);
void End();

// Hears whoever has started the game again. For the frame loop, which does so in a pause, too.
void Update();

}  // namespace OneGame
