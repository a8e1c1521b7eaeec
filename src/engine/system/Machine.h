#pragma once

#include <string>

// The computer that the program runs on, as far as it tells: what is unknown is empty or 0.
namespace Machine {

std::string SystemName();  // "Linux 6.1.0-18-amd64"
std::string Model();
std::string Processor();
int ProcessorMegahertz();  // At its fastest.
int MemoryMegabytes();
// The player's language as his system names it: "de_DE.UTF-8".
std::string Language();

// Opens a page, a new mail or the store in the program that the player uses for it. False for any other kind
// of address. Runs without a window only tell the log.
bool OpenAddress(const std::string& address);
// Puts a text on the clipboard, and tells what lies there: only with a window.
void Copy(const std::string& text);
std::string Paste();
// Says something in a small window of the desktop, and waits until the player has read it: for moments in
// which the game itself has none.
void Tell(const std::string& title, const std::string& text);
// Where the player keeps his pictures, or else everything of his; empty in runs without a window.
std::string PicturesFolder();

}  // namespace Machine
