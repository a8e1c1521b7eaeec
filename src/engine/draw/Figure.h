#pragma once

#include <string>

#include "engine/objects/Component.h"
#include "engine/objects/Geometry.h"

// A person put together from parts. The Animator on the same object moves them: each of its states is a pose,
// which shows other arms, eyes and mouths. Further down he breathes and blinks, in a time of his own, so that
// no two do it together.
class Figure : public Component {
public:
    std::string pose = "idle";  // How the person stands, or will stand once he can be seen.
    FIELDS(Figure, pose)

    // Takes another pose, or the same one anew; from so many seconds after its beginning.
    void Play(const std::string& pose, float from = 0);
    // Tints the whole person: white as he was drawn, grey for whoever stands in the shade.
    void SetColour(const Colour& colour);

    void Shown() override;

private:
    Routine LiveInOwnTime();
};
