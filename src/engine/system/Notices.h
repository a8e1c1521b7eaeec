#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/objects/Callback.h"

// Notices that call the player back while he is away. A desktop takes no plans: it shows what it gets at
// once, for programs that run. So the plan is kept here, and each notice is handed over when its moment has
// come. A click on one brings the window back. The desktop may be slow or silent; nobody ever waits for it.
namespace Notices {

constexpr int nobody = -1;

struct Notice {
    std::int64_t when = 0;  // By the wall clock.
    std::string title, text;
    int id = nobody;          // For whoever wants to take it back.
    std::string data;         // Comes back with a click.
    std::int64_t repeat = 0;  // Milliseconds, after which it is shown again and again; 0: once.
};

// Says that there may be a desktop, and what it should call the game. Before, as in runs without a window,
// nobody is asked and nothing shown.
void Open(const std::string& game);
// Takes all notices back, and says farewell to the desktop.
void Close();

// Replaces the last plan, and takes away what the desktop still shows of it. Single ones stay.
void Plan(std::vector<Notice> notices);
// Adds a single one, in the place of the one with its number.
void Add(Notice notice);
// Takes those with this number back, also when they can be seen already.
void TakeBack(int id);
// The same with all of them, planned and single.
void TakeAllBack();
// Who wants to know hears of each that is shown, and whose click has brought the player back.
void Listen(Callback<const Notice&> shown, Callback<const Notice&> clicked);
// Calls back when somebody shows notices on this desktop. Where nobody does, it never happens.
void FindDesktop(Callback<> found);

// Shows what is due, and hears what the desktop has to say. For the frame loop, which does so in a pause,
// too.
void Update();

}  // namespace Notices
