#pragma once

#include <string>

#include "ui/HomeWindow.h"

// What the windows of the season's track have in common: each leads to the next, and they dress for the
// season that they show.
class PassWindow : public HomeWindow {
protected:
    // Shows the looks of a season wherever this window has some.
    void Dress(int pass);
    // Closes it, and opens the other one when it has gone.
    void LeaveFor(const std::string& window, const Args& objs = {});
};
