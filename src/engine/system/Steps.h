#pragma once

#include <filesystem>
#include <functional>
#include <string>

#include "engine/time/Routine.h"

// Plays a file of steps, as a player would: "wait 30", "tap 682 400", "press", "move", "release", "back",
// "quit", and "tap Root/ButtonOk", which waits until that object can be hit.
namespace Steps {

// A word that steps files may begin a line with. What stands behind it is checked when the file is read:
// `read` throws a UsageError for what it can't use, and gives back what runs when the line's turn comes.
// A step that can't be done calls Fail. `example` begins with the word, and stands in --help with what it
// does.
using Step = std::function<Routine()>;
void Register(const std::string& example, std::function<Step(const std::string& rest)> read,
              std::string help = {});
// How a step waits for what it needs. After ten seconds it can't be done, for this reason.
Routine Await(std::function<bool()> isThere, std::string fault);
// All words, a line each.
std::string Help();

// Reads the whole file first; throws a UsageError with file and line.
void Start(const std::filesystem::path& file);
bool IsRunning();
// Whether a line of the file wants to see something, so that a run without a window has to draw.
bool TakePictures();
// Ends the program with one line and exit code 1.
void Fail(const std::string& line);

}  // namespace Steps
