/*
 * Passes looping sounds and the music and sound settings on to the QuorraKit manager.
 */
#include "core/audio/AudioManager.h"

#include "core/audio/KitAudioManager.h"

namespace Velmora {

static QuorraKit::AudioManager& Kit() { return QuorraKit::AudioManager::Instance(); }

int AudioManager::PlayLoopingSound(const std::string& name) {
    const std::string clip = Clip("Sound", name);
    // Without a clip the answer is -1, as when sounds are switched off.
    return clip.empty() ? -1 : Kit().PlaySound(clip, 1, true);
}

bool AudioManager::MusicClose() const { return Kit().MusicClose(); }
bool AudioManager::SoundClose() const { return Kit().SoundClose(); }
// Changes the volume factor alone; what MusicClose() reports stays the same.
void AudioManager::SetMusicEnable(bool enable) { Kit().globalMusicVolume = enable ? 1 : 0; }
void AudioManager::SetSoundEnable(bool enable) { Kit().globalSoundsVolume = enable ? 1 : 0; }

}  // namespace Velmora
