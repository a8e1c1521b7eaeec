#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/objects/Callback.h"

// A mistake of the caller's: its text is the one line that the program ends with, and exit code 2.
class UsageError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// How the program was started.
struct Options {
    bool headless = false;             // No window, no sound; frames of 1/60 s, as fast as they go.
    std::optional<long> frames;        // Ends after so many.
    std::filesystem::path screenshot;  // Where the last frame's picture goes.
    std::filesystem::path data;        // What the game writes; else a folder among the user's data.
    std::filesystem::path content;     // The starter pack; else where it was installed or built.
    std::filesystem::path steps;       // Taps and waits, one a line.
    std::string link;                  // An address that the game is to open.
    // JSON that is laid over the packed settings, each file over the one before.
    std::vector<std::filesystem::path> settings;
    int width = 0, height = 0;  // Of window or picture; 0: the usual one.

    // Throws a UsageError that names what it doesn't understand.
    static Options Parse(const std::vector<std::string>& arguments);
    // Adds an option of the game's own, as --help shows it: "--level ID", with the text that follows it, and
    // what it does.
    static void Register(const std::string& usage, std::string help,
                         std::function<void(const std::string& value)> read);
    // Adds an option without a value: "--debug".
    static void Register(const std::string& usage, std::string help, std::function<void()> set);
    // All options, a line each.
    static std::string Help();
};

// The running program: opens the window, runs the frames, ends in order.
namespace Program {

// Runs the game of this name from its first scene to its end, and gives the exit code. `begin` loads that
// scene, and may ask for pictures: they are decoded while the window opens. What is wrong with the arguments,
// or keeps the game from starting, is one line on standard error and exit code 2. The latter stands in a
// small window, too: who starts the game by its icon sees nothing else.
int Run(const std::vector<std::string>& arguments, const std::string& game,
        const std::function<void()>& begin);
// Ends the program after this frame.
void Quit(int exitCode = 0);
// Whether the program ends, and only its servers still hear from it: nothing new begins.
bool IsEnding();
// The player closes the window. Whoever has something to lose then asks him first, and says that he does;
// else the program ends.
void Close();
void AskBeforeClose(std::function<bool()> asks);
// Lets a headless run that has neither frames nor steps go on for a while, up to ten seconds of game time,
// because the answer to one of its options is still on its way.
void Await(bool answer);
// What the game still has to tell its servers when it ends. The window has gone by then and game time stands
// still; frames go on until each `isTold` says so, for two seconds at most.
void AddFarewell(std::function<bool()> isTold);
const Options& Started();
// Where the game writes, and where its pack lies. Run takes both from its options; tests name their own.
void SetFolders(const std::filesystem::path& data, const std::filesystem::path& content);
// Whether frames follow the clock on the wall. In headless runs and tests they don't, and whatever is done on
// other threads is finished by the next frame: the same frame always shows the same picture.
bool IsLive();

// One frame, of this length: the whole order of it stands here. Tests call it as well.
void Frame(double seconds);

// The frames a second that the program aims at; always positive.
int TargetFrameRate();
void SetTargetFrameRate(int frames);

// Called when the player presses the back key or button.
Signal<>& BackPressed();

// Called with an address that the game is to open while it runs already.
Signal<std::string>& LinkOpened();

// For the window, steps files and tests: what happens to the program from outside. Paused means that nobody
// can see it: frames and sounds stand still. Focus only goes to another window.
void PressBack();   // Both are told at the next frame's start, like a touch.
void PressEnter();  // Taps the button that covers the screen.
void SetPaused(bool paused);
void SetFocused(bool focused);
void TellLowMemory();

// Whether and how the device reaches a network. One value for the whole game.
enum class Reachability { None, MobileData, LocalNetwork };
Reachability Network();
// The servers that the game talks to; empty addresses don't count. Those on this machine can always be
// reached, others while there is a way out of it. Without any, the game has no network.
void SetServers(const std::vector<std::string>& addresses);
// Whether a web address leads nowhere else.
bool IsOnThisMachine(const std::string& address);
// For tests: what the network is from now on, whatever the servers.
void SetNetwork(Reachability reachability);

}  // namespace Program
