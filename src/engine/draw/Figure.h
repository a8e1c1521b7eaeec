#pragma once

#include <map>
#include <string>

#include "engine/objects/Component.h"

// A character of many moving parts. It stands still, as its template shows it, and only remembers what it was
// told to do until such animations can be played.
class Figure : public Component {
public:
    struct Track {
        std::string animation;
        bool loops = false;
        float time = 0;  // Seconds since its start.
    };

    std::string startAnimation;  // Begins, looped, whenever the figure is shown.
    FIELDS(Figure, startAnimation)

    // Plays it on a numbered track, in place of what that one played; higher tracks cover lower ones.
    Track& Play(int track, const std::string& animation, bool loops);
    // What a track plays, or none.
    const Track* On(int track) const;
    void ClearTracks() { tracks_.clear(); }

    void Shown() override;

private:
    std::map<int, Track> tracks_;
};
