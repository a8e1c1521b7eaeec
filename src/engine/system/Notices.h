#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/objects/Callback.h"

// Notices that call the player back while he is away. A desktop takes no plans: it shows what it gets at
// once, for programs that run. So the plan is kept here, and each notice is handed over when its moment has
// come. A click on one brings the window back. The desktop may be slow or silent; nobody ever waits for it.
namespace Notices {

struct Notice {
    std::int64_t when = 0;  // By the wall clock.
    std::string title, text;
};

// Says that there may be a desktop, and what it should call the game. Before, as in runs without a window,
// nobody is asked and nothing shown.
void Open(const std::string& game);
// Forgets the plan and takes away what can still be seen.
void Close();

// Replaces the last plan, and takes away what the desktop still shows of it.
void Plan(std::vector<Notice> notices);
// Calls back when somebody shows notices on this desktop. Where nobody does, it never happens.
void FindDesktop(Callback<> found);

// Shows what is due, and hears what the desktop has to say. For the frame loop, which does so in a pause,
// too.
void Update();

}  // namespace Notices
