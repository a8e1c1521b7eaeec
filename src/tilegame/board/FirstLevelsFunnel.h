#pragma once

// Tells the makers how far new players get in their first fifteen levels; each step is reported once for each
// player.
namespace FirstLevelsFunnel {

// A level has been opened, counted from the player's first.
void Entered(int levelCount);
// Three alike have left the row: so many times in this level by now.
void Cleared(int levelCount, int triples);
void Won(int levelCount);

}  // namespace FirstLevelsFunnel
