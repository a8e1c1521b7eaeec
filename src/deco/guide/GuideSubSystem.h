#pragma once

#include <vector>

#include "deco/guide/formats/GuideTable.h"
#include "engine/system/Pending.h"
#include "framework/SubSystem.h"

// Leads a new player by the hand: everything but one thing is dark, a hand points at that, and his tap there
// is the move itself. Each lesson has a few steps and comes once.
class GuideSubSystem : public GlobalSystem<GuideSubSystem>, public IUpdatable {
public:
    void Update(float deltaTime) override {}
    // Looks which lessons wait for what, after the player or the tables have changed.
    void Init() { Pending("GuideSubSystem::Init"); }
    // Whether a lesson begins now.
    virtual bool TriggerGuide(GuideTriggerType type, const std::vector<int>& arguments) {
        return Pending("GuideSubSystem::TriggerGuide", false);
    }
    // Whether a lesson is going on, its waits included.
    bool IsRunning() const { return Pending("GuideSubSystem::IsRunning", false); }
    // The number of the lesson that is going on, or 0.
    int CurGuideTrigger() const { return Pending("GuideSubSystem::CurGuideTrigger", 0); }
};
