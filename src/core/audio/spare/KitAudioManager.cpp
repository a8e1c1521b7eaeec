/*
 * Restarts and refades single tracks, and pauses, resumes, stops or looks up the manager's tracks.
 * Music and sounds lie in two separate maps, and the calls for everything handle music first, then
 * sounds. Play and SetVolume both hand their target volume to BeginFade.
 */
#include "core/audio/KitAudioManager.h"

#include <algorithm>

namespace QuorraKit {

// ---- One track ----

void Audio::Play(float volume) {
    if (!playing()) {
        // The clip's path is read from the old source before the new one replaces it. Starting at
        // volume_ lets the fade go on from the present loudness.
        source_ = Sound::Play(clip(), volume_, loop);
        source_.SetPitch(pitch_);
    }
    source_.Resume();
    stopping_ = false;
    BeginFade(volume);
}

void Audio::SetVolume(float volume, float fadeSeconds) {
    BeginFade(std::clamp(volume, 0.0f, 1.0f));
    tempFadeSeconds_ = fadeSeconds;
}

void Audio::SetVolume(float volume, float fadeSeconds, float startVolume) {
    volume_ = startVolume;
    SetVolume(volume, fadeSeconds);
}

void Audio::SetVolume(float volume) {
    // With a target of 0.5, a call with 0.8 takes fadeInSeconds, and one with 0.3 or 0.5 takes
    // fadeOutSeconds.
    SetVolume(volume, volume > targetVolume_ ? fadeInSeconds : fadeOutSeconds);
}

void Audio::Set3DDistances(float min, float max) {
    minDistance_ = min;
    maxDistance_ = max;
}

// ---- All of them ----

void AudioManager::StopAll(float fadeOutSeconds) {
    StopAllMusic(fadeOutSeconds);
    StopAllSounds();
}

void AudioManager::PauseAllSounds() {
    for (auto& [id, audio] : soundsAudio_) audio.Pause();
}

void AudioManager::PauseAll() {
    PauseAllMusic();
    PauseAllSounds();
}

void AudioManager::ResumeAllSounds() {
    for (auto& [id, audio] : soundsAudio_) audio.Resume();
}

void AudioManager::ResumeAll() {
    // While music is switched off this does nothing, but the sounds below still resume.
    ResumeAllMusic();
    ResumeAllSounds();
}

Audio* AudioManager::GetMusicAudio(int id) {
    const auto found = musicAudio_.find(id);
    // The pointer leads into the map, so it holds only until that track is erased.
    return found == musicAudio_.end() ? nullptr : &found->second;
}

Audio* AudioManager::GetAudio(int id) {
    Audio* music = GetMusicAudio(id);
    return music ? music : GetSoundAudio(id);
}

Audio* AudioManager::GetMusicAudio(const std::string& clip) { return FindClip(musicAudio_, clip); }
Audio* AudioManager::GetSoundAudio(const std::string& clip) { return FindClip(soundsAudio_, clip); }
Audio* AudioManager::GetAudio(const std::string& clip) {
    Audio* music = GetMusicAudio(clip);
    // A clip found in both maps gives the music track.
    return music ? music : GetSoundAudio(clip);
}

bool AudioManager::AnyMusicPlaying() const {
    return std::ranges::any_of(
        musicAudio_, [](const auto& track) { return track.second.playing() && !track.second.paused(); });
}

}  // namespace QuorraKit
