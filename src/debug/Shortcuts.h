#pragma once

#include <cstdint>
#include <string>

class PackGroup;

// What both the short words of steps files and the options do. A UsageError says why something can't be done.
namespace Shortcuts {

// The moment of a date like "2027-7-1", as the wall clock counts it.
std::int64_t ReadMoment(const std::string& date);
// What of the player's progress can be seen no longer exists: everybody looks it up anew, and the title
// comes.
void BeginAnew();

// Makes the player one who has won so many levels, and needs no lessons any more.
void SetWins(int wins);
// Furnishes all of the room that the player is in, and he knows its scenes.
void FurnishRoom();
// Opens an offer for the player, and its window.
void OpenOffer(int id);
// The pack group of this number.
const PackGroup& FindOffer(int id);

}  // namespace Shortcuts
