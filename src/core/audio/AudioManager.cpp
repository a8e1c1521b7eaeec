#include "core/audio/AudioManager.h"

#include "core/audio/KitAudioManager.h"
#include "engine/data/Resources.h"
#include "util/DebugUtil.h"

namespace Velmora {

namespace {

const ComponentRegistration registered{ComponentType::Of<AudioManager>(), "GameAudioManager"};

QuorraKit::AudioManager& Kit() { return QuorraKit::AudioManager::Instance(); }

// The clip's path; empty when the game has no such clip.
std::string Clip(const std::string& folder, const std::string& name) {
    const std::string path = "Audios/" + folder + "/" + name;
    return !name.empty() && Resources::Exists(path, ResourceKind::Sound) ? path : std::string();
}

}  // namespace

void AudioManager::PlayMusic(const std::string& name, bool loop) {
    DebugUtil::Log("Play music {0} {1}", name, loop ? "True" : "False");
    if (const std::string clip = Clip("BGM", name); !clip.empty()) Kit().PlayMusic(clip, 1, loop, true);
}

int AudioManager::PlaySound(const std::string& name, float volume) {
    const std::string clip = Clip("Sound", name);
    return clip.empty() ? -1 : Kit().PlaySound(clip, volume);
}

int AudioManager::PlayLoopingSound(const std::string& name) {
    const std::string clip = Clip("Sound", name);
    return clip.empty() ? -1 : Kit().PlaySound(clip, 1, true);
}

void AudioManager::StopSoundById(int id) { Kit().StopSoundById(id); }
void AudioManager::StopAllMusic() { Kit().StopAllMusic(); }
void AudioManager::StopAllSound() { Kit().StopAllSounds(); }
void AudioManager::PauseAllMusic() { Kit().PauseAllMusic(); }
void AudioManager::ResumeAllMusic() { Kit().ResumeAllMusic(); }
bool AudioManager::MusicClose() const { return Kit().MusicClose(); }
void AudioManager::SetMusicClose(bool close) { Kit().SetMusicClose(close); }
bool AudioManager::SoundClose() const { return Kit().SoundClose(); }
void AudioManager::SetSoundClose(bool close) { Kit().SetSoundClose(close); }
void AudioManager::SetMusicEnable(bool enable) { Kit().globalMusicVolume = enable ? 1 : 0; }
void AudioManager::SetSoundEnable(bool enable) { Kit().globalSoundsVolume = enable ? 1 : 0; }

}  // namespace Velmora
