/*
 * Turns the names of music and sounds into clip paths and hands the work to the kit's manager,
 * which keeps the tracks and the switches. A name without a clip ends here, so a wrong one doesn't
 * stop the music that is playing.
 */
#include "core/audio/AudioManager.h"

#include "core/audio/KitAudioManager.h"
#include "engine/data/Resources.h"
#include "util/DebugUtil.h"

namespace Velmora {

namespace {

// The kit registers an AudioManager of its own, so this one goes by another name.
const ComponentRegistration registered{ComponentType::Of<AudioManager>(), "GameAudioManager"};

QuorraKit::AudioManager& Kit() { return QuorraKit::AudioManager::Instance(); }

}  // namespace

std::string AudioManager::Clip(const std::string& folder, const std::string& name) {
    if (name.empty()) return "";
    const std::string path = "Audios/" + folder + "/" + name;
    if (Resources::Exists(path, ResourceKind::Sound)) return path;
    DebugUtil::LogWarning("There is no clip {0}", path);
    return "";
}

void AudioManager::PlayMusic(const std::string& name, bool loop) {
    DebugUtil::Log("Play music {0} {1}", name, loop ? "True" : "False");
    // Volume 1, and the last argument makes the track persist: the kit's OnSceneLoaded() then
    // leaves it playing when the scene changes.
    if (const std::string clip = Clip("BGM", name); !clip.empty()) Kit().PlayMusic(clip, 1, loop, true);
}

int AudioManager::PlaySound(const std::string& name, float volume) {
    const std::string clip = Clip("Sound", name);
    return clip.empty() ? -1 : Kit().PlaySound(clip, volume);
}

void AudioManager::StopSoundById(int id) { Kit().StopSoundById(id); }
void AudioManager::StopAllMusic() { Kit().StopAllMusic(); }
void AudioManager::StopAllSound() { Kit().StopAllSounds(); }
void AudioManager::PauseAllMusic() { Kit().PauseAllMusic(); }
void AudioManager::ResumeAllMusic() { Kit().ResumeAllMusic(); }
void AudioManager::SetMusicClose(bool close) { Kit().SetMusicClose(close); }
void AudioManager::SetSoundClose(bool close) { Kit().SetSoundClose(close); }

}  // namespace Velmora

void PlaySound(const std::string& name) { Velmora::AudioManager::Instance().PlaySound(name); }
void PlayClick() { PlaySound("btn_click1"); }
