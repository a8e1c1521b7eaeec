#pragma once

#include <string>

#include "engine/objects/Geometry.h"

struct SDL_Window;

// Where the player has the game's window. It opens there again, as large as he left it.
namespace WindowPlace {

// Opens the window, or gives none when there can't be one. With a size that was asked for, it is just that
// large, and the player's own place stays as it was.
SDL_Window* Open(const std::string& title, Vec2 size, bool isAskedFor);
// Keeps the window from becoming too small to play in. A renderer forgets that, so it comes first.
void LimitSize();
// Full screen, and back.
void ToggleFullScreen();
// Full screen in the display's own mode that comes next to this size, for devices that draw slowly.
void SetFullScreen(Vec2 size);
// Notes where the window has come to rest. Called once a frame.
void Follow();

}  // namespace WindowPlace
