#pragma once

#include <functional>
#include <string>

// A page of the panel, in a file of its own, and nothing else has to know of it:
//
//     const DebugPage page{"Network", [] { ImGui::Text("%s", "..."); }};
struct DebugPage {
    DebugPage(std::string name, std::function<void()> draw);

    const std::string name;
    const std::function<void()> draw;  // Called once a frame while it can be seen.
};

// What `--debug` brings for those who work on the game: a handle at the left edge, and behind it, or behind
// F1, all that leads anywhere in the game at once.
namespace DebugPanel {

void Hide();
// Does something as soon as the panel is drawn: pages do so with whatever touches the game. What it throws is
// a line of the log.
void Do(std::function<void()> action);

}  // namespace DebugPanel
