#pragma once

#include <functional>
#include <string>

// Whatever comes by itself, such as a late answer, a gift or a notice, finds its moment here: never in the
// middle of a film, a scene, a lesson, a level or a window. What the player has just asked for himself needs
// no leave. It is shown at once, over whatever he has open.
class Attention {
public:
    // Whether the player may be interrupted now: he is at home or on the title, and nothing else has him.
    // Whoever needs him for himself keeps an AttentionHold.
    static bool IsFree();
    // Whether he sees a window, a scene or a curtain over his home, the title or a level, and be it on its
    // way out. What is fixed, as the touch mask is, shows nothing.
    static bool IsCovered();

    // Shows something once, as soon as the player is free: on the title at once, at home when its turn comes.
    // `show` opens it then, and says whether there was still something to see. The last one of a name counts.
    static void Note(const std::string& name, std::function<bool()> show);
    static void ForgetNote(const std::string& name);
    static bool HasNotes();
    // Shows the oldest note. Whether there was one.
    static bool ShowNote();
};
