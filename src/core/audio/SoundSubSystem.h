#pragma once

#include <map>
#include <string>

#include "framework/SubSystem.h"

// Plays sounds that come in bursts: each at most once in its cool-down, so that equal ones don't pile up.
class SoundSubSystem : public GlobalSystem<SoundSubSystem>, public IUpdatable {
public:
    // Without a cool-down it is always heard.
    void PlaySound(const std::string& sp, float cd = -1);
    void Update(float deltaTime) override;

private:
    std::map<std::string, float> m_SoundCD_;  // Seconds left, by name.
};
