#pragma once

#include "engine/system/Pending.h"
#include "framework/SubSystem.h"

// Fits frame rate and picture to the device.
class QualitySubSystem : public GlobalSystem<QualitySubSystem>, public IStart {
public:
    void Start() override { Pending("QualitySubSystem::Start"); }
    void AdjustForHome(int frameRate) { Pending("QualitySubSystem::AdjustForHome"); }
    void AutoAdjust() { Pending("QualitySubSystem::AutoAdjust"); }
};
