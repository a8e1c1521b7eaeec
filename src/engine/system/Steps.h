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
// A step that can't be done calls Fail.
using Step = std::function<Routine()>;
void Register(std::string word, std::function<Step(const std::string& rest)> read);

// Reads the whole file first; throws a UsageError with file and line.
void Start(const std::filesystem::path& file);
bool IsRunning();
// Ends the program with one line and exit code 1.
void Fail(const std::string& line);

}  // namespace Steps
