#pragma once

#include "engine/system/Pending.h"
#include "framework/SubSystem.h"

// Asks players who like the game to say so, and thanks them.
class SocialSubSystem : public GlobalSystem<SocialSubSystem> {
public:
    // Whether the home shows the button that asks him for a like.
    bool AsksForLike() { return Pending("SocialSubSystem::AsksForLike", false); }
    // Whether it is time to ask him for it.
    bool ShouldPopUpFBLikeUs() { return Pending("SocialSubSystem::ShouldPopUpFBLikeUs", false); }
    // Asks whether the support has answered; the red dot "menu.set.contact_us" tells of it.
    void CheckContactUs() { Pending("SocialSubSystem::CheckContactUs"); }
};
