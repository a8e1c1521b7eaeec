#pragma once

#include <vector>

#include "engine/system/Pending.h"
#include "framework/SubSystem.h"

// What can set off a step of the guide.
enum class GuideTriggerType {
    LevelID = 2,
    UnlockRoom = 3,
    UnlockBoost = 4,
    BuyRoomNode = 5,
    LevelSuc = 6,
    ComplexWriteInCode = 7,
    Activity = 8
};

// Leads a new player by the hand, one step at a time.
class GuideSubSystem : public GlobalSystem<GuideSubSystem>, public IUpdatable {
public:
    void Update(float deltaTime) override {}
    // Looks which steps wait for what.
    void Init() { Pending("GuideSubSystem::Init"); }
    // Whether a step begins now.
    virtual bool TriggerGuide(GuideTriggerType type, const std::vector<int>& arguments) {
        return Pending("GuideSubSystem::TriggerGuide", false);
    }
    bool IsRunning() const { return Pending("GuideSubSystem::IsRunning", false); }
};
