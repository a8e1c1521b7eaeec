#pragma once

#include "engine/objects/Callback.h"
#include "engine/objects/Geometry.h"

// Passes on what the window system reports: fingers, the mouse, keys, and whether anybody can see the window.
namespace WindowEvents {

// Handles everything that has come. Waits up to this time for something to come.
void Handle(int milliseconds = 0);

// In between, the keyboard writes into the open InputField. Phones show theirs meanwhile; letters that are
// still being chosen appear beside this point of the screen.
void BeginTyping(Vec2 where);
void EndTyping();

// Called when F1 is pressed: the game has no use for it, but those who work on it have.
Signal<>& HelpPressed();

}  // namespace WindowEvents
