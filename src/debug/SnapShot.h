#pragma once

#include <filesystem>
#include <functional>
#include <string>

#include "engine/time/Routine.h"

// Saves a picture of a window, alone and without the game behind it, as a JPEG file: for whoever writes about
// the game. A window that isn't open yet is opened, and has a moment to appear.
Routine TakeSnapShot(std::string window, std::filesystem::path file);

class SceneObject;

// The same for a template that isn't open anywhere, and that nobody gets to see: "Prefabs/UI/Home/UISet".
// `fill` is called before the picture is taken, and `taken` gets its bytes.
Routine TakeSnapShotOf(std::string path, std::filesystem::path file,
                       std::function<void(SceneObject&)> fill = {},
                       std::function<void(const std::string& jpeg)> taken = {});
