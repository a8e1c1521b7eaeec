/*
 * Keeps what is heard as tracks, music and sounds in a map each, and sets their volume frame by
 * frame. Stopping only starts a fade to 0: the track's own Update() stops its source when the fade
 * is done, and the sweep after it erases tracks that neither play nor are paused. The switches
 * differ: music is paused and can go on later, sounds are ended.
 */
#include "core/audio/KitAudioManager.h"

#include <algorithm>

#include "engine/draw/Camera.h"
#include "engine/objects/Scenes.h"
#include "engine/time/Clock.h"

namespace QuorraKit {

namespace {

REGISTER_COMPONENT(AudioManager);

// Shared by music and sounds, so an id belongs to one track in either map. Counting from 0 leaves
// -1 free for "nothing is heard".
int nextAudioID = 0;

}  // namespace

// ---- One track ----

Audio::Audio(AudioType audioType, const std::string& clip, bool loop, bool persist, float volume,
             float fadeInSeconds, float fadeOutSeconds, SceneObject* sourceTransform)
    : audioID(nextAudioID++),
      audioType(audioType),
      loop(loop),
      persist(persist),
      fadeInSeconds(fadeInSeconds),
      fadeOutSeconds(fadeOutSeconds),
      source_(Sound::Play(clip, fadeInSeconds > 0 ? 0 : volume, loop)),
      hasPlace_(sourceTransform),
      sourceTransform_(sourceTransform),
      initTargetVolume_(volume),
      targetVolume_(volume) {}

void Audio::BeginFade(float target) {
    targetVolume_ = target;
    onFadeStartVolume_ = volume_;
    fadeInterpolater_ = 0;
}

void Audio::Stop() {
    stopping_ = true;
    BeginFade(0);
}

void Audio::SetPitch(float pitch) {
    pitch_ = pitch;
    source_.SetPitch(pitch);
}

// How much of the volume arrives from its object. It comes from the side on which that is, and ends with it.
float Audio::FromItsPlace() {
    // Tells a track that never had an object from one whose object is gone; sourceTransform_ is
    // empty in both cases.
    if (!hasPlace_) return 1;
    if (!sourceTransform_) {
        Drop();
        return 0;
    }
    const Camera* camera = Camera::For(sourceTransform_->layer);
    if (!camera) return 1;
    const Vec2 way = sourceTransform_->Position().XY() - camera->Owner().Position().XY();
    // Half a view's width to the right of the camera gives 1, fully to that side; a quarter gives
    // 0.5.
    source_.SetSide(std::clamp(2 * way.x / camera->View().width, -1.0f, 1.0f));
    // The lower bound keeps the division below from dividing by 0 when both distances are equal.
    const float range = std::max(maxDistance_ - minDistance_, 0.01f);
    // With distances of 2 and 10, an object 6 away gives (10 - 6) / 8 = 0.5; up to 2 it is 1, from
    // 10 on 0.
    return std::clamp((maxDistance_ - way.Length()) / range, 0.0f, 1.0f);
}

float Audio::FadeSeconds() const {
    // -1 means that no special time is set. Update() puts it back once the target is reached, so
    // such a time serves one fade.
    if (tempFadeSeconds_ != -1) return tempFadeSeconds_;
    return volume_ > targetVolume_ ? fadeOutSeconds : fadeInSeconds;
}

void Audio::Update(float factor) {
    // OnSceneLoaded() goes by this: a track that has not been updated yet began with the new scene
    // and stays.
    activated_ = true;
    if (volume_ == targetVolume_) {
        tempFadeSeconds_ = -1;
    } else {
        fadeInterpolater_ += Clock::RealFrameTime();
        // Without a time to fade in it is done, also in a frame that took no time.
        const float seconds = FadeSeconds();
        const float share = seconds > 0 ? std::min(fadeInterpolater_ / seconds, 1.0f) : 1;
        volume_ = Mix(onFadeStartVolume_, targetVolume_, share);
        // Mixing floats may miss the target by a little, but the end of a fade is found by exact
        // comparison, here and for stopping.
        if (share == 1) volume_ = targetVolume_;
    }
    source_.SetVolume(volume_ * factor * FromItsPlace());
    // Looks at the fade's volume, not at the product: a track out of earshot or under a global
    // volume of 0 isn't over.
    if (stopping_ && volume_ == 0) source_.Stop();
}

// ---- All of them ----

void AudioManager::Created() {
    Owner().KeepAcrossScenes();
    Scenes::Loaded().Add(Bound(this, &AudioManager::OnSceneLoaded));
}

int AudioManager::Add(Tracks& tracks, Audio audio) {
    // Read before the move, after which audio is no longer to be relied on.
    const int id = audio.audioID;
    tracks.emplace(id, std::move(audio));
    return id;
}

Audio* AudioManager::FindClip(Tracks& tracks, const std::string& clip) {
    const auto found = std::ranges::find(tracks, clip, [](const auto& track) { return track.second.clip(); });
    return found == tracks.end() ? nullptr : &found->second;
}

int AudioManager::PlayMusic(const std::string& clip, float volume, bool loop, bool persist,
                            float fadeInSeconds, float fadeOutSeconds, float currentMusicfadeOutSeconds,
                            SceneObject* sourceTransform) {
    if (ignoreDuplicateMusic)
        if (const Audio* known = FindClip(musicAudio_, clip)) return known->audioID;

    // Before the new track is added, or it would be stopped along with the others.
    StopAllMusic(currentMusicfadeOutSeconds);
    const int id = Add(musicAudio_, Audio(Audio::AudioType::Music, clip, loop, persist, volume, fadeInSeconds,
                                          fadeOutSeconds, sourceTransform));
    // The track is kept even while music is switched off, so that ResumeAllMusic() has something
    // to start later.
    if (musicClose_) musicAudio_.at(id).Pause();
    return id;
}

int AudioManager::PlaySound(const std::string& clip, float volume, bool loop, SceneObject* sourceTransform,
                            float pitch) {
    // Unlike music, a sound asked for while switched off isn't made up for later.
    if (soundClose_) return -1;
    if (ignoreDuplicateSounds)
        if (const Audio* known = FindClip(soundsAudio_, clip)) return known->audioID;
    // The sound is heard in this very frame, so the settings count from the start.
    Audio audio(Audio::AudioType::Sound, clip, loop, false, volume, 0, 0, sourceTransform);
    audio.SetPitch(pitch);
    audio.Update(globalSoundsVolume * globalVolume);
    return Add(soundsAudio_, std::move(audio));
}

void AudioManager::StopAllMusic(float fadeOutSeconds) {
    for (auto& [id, audio] : musicAudio_) {
        // Without a time given here, each track fades out in its own.
        if (fadeOutSeconds > 0) audio.fadeOutSeconds = fadeOutSeconds;
        audio.Stop();
    }
}

void AudioManager::StopAllSounds() {
    // PlaySound() gives its tracks no fade times.
    for (auto& [id, audio] : soundsAudio_) audio.Stop();
}

void AudioManager::StopSoundById(int id) {
    // An id whose track is already erased, or -1, does nothing; music isn't looked for.
    if (Audio* audio = GetSoundAudio(id)) audio->Stop();
}

void AudioManager::PauseAllMusic() {
    for (auto& [id, audio] : musicAudio_) audio.Pause();
}

void AudioManager::ResumeAllMusic() {
    // The player's switch comes first: the return from the background also calls this, and music
    // switched off has to stay silent then.
    if (musicClose_) return;
    for (auto& [id, audio] : musicAudio_) audio.Resume();
}

void AudioManager::SetMusicClose(bool close) {
    // Set first, because ResumeAllMusic() looks at it.
    musicClose_ = close;
    if (close)
        PauseAllMusic();
    else
        ResumeAllMusic();
}

void AudioManager::SetSoundClose(bool close) {
    soundClose_ = close;
    Sounds::SetTapsHeard(!close);
    if (close) StopAllSounds();
}

Audio* AudioManager::GetSoundAudio(int id) {
    const auto found = soundsAudio_.find(id);
    return found == soundsAudio_.end() ? nullptr : &found->second;
}

void AudioManager::Update(Tracks& tracks, float factor) {
    for (auto& [id, audio] : tracks) audio.Update(factor);
    // Paused tracks are spared, or music that waits for its switch would be lost.
    std::erase_if(tracks,
                  [](const auto& track) { return !track.second.playing() && !track.second.paused(); });
}

void AudioManager::Frame() {
    Update(musicAudio_, globalMusicVolume * globalVolume);
    Update(soundsAudio_, globalSoundsVolume * globalVolume);
}

// A scene takes its own music and its endless sounds along. Music that has begun with the new scene stays,
// and a short sound, such as the click that led there, is heard to its end.
void AudioManager::OnSceneLoaded(const std::string&) {
    for (auto& [id, audio] : musicAudio_)
        if (!audio.persist && audio.activated()) audio.Drop();
    for (auto& [id, audio] : soundsAudio_)
        if (audio.loop) audio.Drop();
}

}  // namespace QuorraKit
