#pragma once

#include "engine/objects/Callback.h"
#include "engine/system/Pending.h"
#include "framework/SubSystem.h"

enum class PackGroupPopupType { LackOfEnergy };

// Timed offers of several goods together.
class PackGroupSubSystem : public GlobalSystem<PackGroupSubSystem> {
public:
    // The player lacks something: shows an offer that has it. `close` runs when he has closed it, or at once
    // when there is none.
    void CheckPopupForLack(PackGroupPopupType type, Callback<> buy, Callback<> close) {
        Pending("PackGroupSubSystem::CheckPopupForLack");
        close();
    }
};
