#pragma once

#include <string>

#include "support/World.h"
#include "ui/UIManager.h"

// A stage with windows on it. "A" and "B" take a fifth of a second to appear and to disappear, "Quick" takes
// none; all write down what they are told: "A.Opened". A tap on any of them closes it.
class WindowsTest : public WorldTest {
protected:
    WindowsTest();

    static UIManager& Windows() { return UIManager::Instance(); }
    // The windows that can be seen, from the lowest to the topmost, the touch mask included: "A B
    // UITouchMask".
    static std::string Seen();
    // Puts a finger on the middle of the screen and lifts it.
    static void Tap();
};
