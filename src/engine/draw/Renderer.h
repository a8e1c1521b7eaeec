#pragma once

#include <filesystem>
#include <string>

#include "engine/draw/Texture.h"

// The game's picture, as the frame loop handles it: where it appears, when it is drawn, and how it gets into
// a file. The same code draws into a window and, where there is no display, into a plain picture.
namespace Renderer {

enum class Target {
    Nothing,  // Draws and opens nothing; the sizes of pictures and texts are known all the same.
    Window,
    Picture,  // Looks like the window, but needs no display.
    Memory,   // Slow, with ragged edges, but without OpenGL: for tests.
};

// Says where the game will appear and how large, before anything is loaded and before SDL's video starts:
// from here on pictures are decoded, while the window still opens. Without a word of it nothing is drawn.
// Without a size the window is as large as the player left it.
void Choose(Target target, int width = 0, int height = 0);
// Opens the window, or what stands for it. Throws std::runtime_error with a line for the player when it
// can't, as without a display.
void Open(const std::string& title = {});
bool IsOpen();
void Close();

// Draws what all cameras see now, unless that is what it drew last. Does nothing unless it is open.
void Draw();
// The window has been covered: the next picture is drawn whatever it shows.
void DrawAnew();
// Shows what was drawn, if anything was; a window waits here for its display.
void Show();
// Takes the window from the player's eyes. Nothing else notices.
void HideWindow();
// Brings the window back to the player, wherever he has put it.
void RaiseWindow();
// What was drawn last.
Pixels Picture();
// Saves that as a plain 8-bit RGB PNG. False, with an error line, when the file can't be written.
bool SavePicture(const std::filesystem::path& file);

}  // namespace Renderer
