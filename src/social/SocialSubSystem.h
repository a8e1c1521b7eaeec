#pragma once

#include "framework/SubSystem.h"

// Asks players who like the game to look at its makers' page, and thanks them. Where there is no page nobody
// is asked.
class SocialSubSystem : public GlobalSystem<SocialSubSystem> {
public:
    // Whether the home shows the button that leads there.
    bool AsksForLike() const;
    // Whether it is time to ask the player for it: once, and then on any later day.
    bool ShouldPopUpFBLikeUs() const;
    // The player has opened our page. Pays its diamonds, once.
    void LikedUs();
};
