#pragma once

// Passes on what the window system reports: fingers, the mouse, the back key, and whether anybody can see the
// window.
namespace WindowEvents {

// Handles everything that has come. Waits up to this time for something to come.
void Handle(int milliseconds = 0);

}  // namespace WindowEvents
