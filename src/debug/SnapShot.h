#pragma once

#include <filesystem>
#include <string>

#include "engine/time/Routine.h"

// Saves a picture of a window, alone and without the game behind it, as a JPEG file: for whoever writes about
// the game. A window that isn't open yet is opened, and has a moment to appear.
Routine TakeSnapShot(std::string window, std::filesystem::path file);
