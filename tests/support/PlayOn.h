#pragma once

#include <filesystem>
#include <string>

// Starts the game on a day, with what it has left in this folder, and plays a file of steps to its end without
// an error line.
void PlayOn(const char* day, const std::string& steps, const std::filesystem::path& folder);
