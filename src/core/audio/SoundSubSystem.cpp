/*
 * Hands sounds on for playing, but holds back one with a cool-down while a countdown under its
 * name still runs.
 */
#include "core/audio/SoundSubSystem.h"

#include "core/audio/AudioManager.h"
#include "util/DebugUtil.h"

void SoundSubSystem::PlaySound(const std::string& sp, float cd) {
    // A refused request leaves the running countdown as it is.
    if (cd > 0 && !m_SoundCD_.emplace(sp, cd).second)
        return DebugUtil::Log("sound {0} can't play for in cd", sp);
    Velmora::AudioManager::Instance().PlaySound(sp);
}

void SoundSubSystem::Update(float deltaTime) {
    for (auto& [name, secondsLeft] : m_SoundCD_) secondsLeft -= deltaTime;
    std::erase_if(m_SoundCD_, [](const auto& sound) { return sound.second <= 0; });
}
