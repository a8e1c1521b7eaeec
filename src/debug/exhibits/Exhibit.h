#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "engine/objects/SceneObject.h"

// Something with a picture that no player meets: a text that fades, a bow of flying coins, a list that reuses
// its rows. The window "Debug/UIExhibits" shows each of them in a place of its own, alive. It takes a few
// lines in a file of this folder, and nothing else has to know of it:
//
//     const Exhibit arrow{"Arrow", [](SceneObject& place) -> Exhibit::Tapped {
//         const Ref<SceneObject> shown = Templates::Create("Debug/Arrow", &place);
//         return [shown] { ... };
//     }};
//
// A place is a rectangle of 300 x 170 units. The templates for them lie in `templates` beside this file, are
// found as "Debug/NAME", and come to no player.
struct Exhibit {
    // What a tap on the place does. An empty one leaves all taps to the piece itself.
    using Tapped = std::function<void()>;

    Exhibit(std::string_view name, std::function<Tapped(SceneObject& place)> show);

    const std::string_view name;
    const std::function<Tapped(SceneObject& place)> show;  // Each time its page is opened.

    // In the order of their names.
    static const std::vector<const Exhibit*>& All();
};
