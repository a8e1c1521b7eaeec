#pragma once

#include <map>
#include <string>

#include "engine/system/Sound.h"
#include "framework/Manager.h"

namespace QuorraKit {

// One tune or sound effect that is being heard, with its own volume and its fades. It never ends suddenly
// when it is stopped: it fades out first, in its own time.
class Audio {
public:
    enum class AudioType { Music = 0, Sound = 1 };

    // With an object it is heard from there.
    Audio(AudioType audioType, const std::string& clip, bool loop, bool persist, float volume,
          float fadeInSeconds, float fadeOutSeconds, SceneObject* sourceTransform = nullptr);

    const int audioID;
    const AudioType audioType;
    const bool loop;
    const bool persist;  // Music that goes on when the scene changes.
    float fadeInSeconds, fadeOutSeconds;

    std::string clip() const { return std::string(source_.Path()); }
    bool playing() const { return source_.IsPlaying(); }
    bool paused() const { return source_.IsPaused(); }
    bool activated() const { return activated_; }

    void Stop();
    void Pause() { source_.Pause(); }
    void Resume() { source_.Resume(); }
    // Silences the sound at once, when its scene is left.
    void Drop() { source_.Stop(); }
    // As Sound::SetPitch.
    void SetPitch(float pitch);

    // One frame of fading; `factor` is what the player's settings leave of the volume.
    void Update(float factor);

    // ---- Spare: the game does without these ----

    // Begins anew when it has been stopped; without a volume it takes its first one.
    void Play(float volume);
    void Play() { Play(initTargetVolume_); }
    // Moves to a volume in these seconds; without them in its own time.
    void SetVolume(float volume, float fadeSeconds);
    void SetVolume(float volume, float fadeSeconds, float startVolume);
    void SetVolume(float volume);
    // In units of the stage from the camera that sees its object: nearer than the first one it is as loud as
    // it can be, and beyond the second one it can't be heard.
    void Set3DMinDistance(float distance) { minDistance_ = distance; }
    void Set3DMaxDistance(float distance) { maxDistance_ = distance; }
    void Set3DDistances(float min, float max);

private:
    void BeginFade(float target);
    float FadeSeconds() const;
    float FromItsPlace();

    Sound source_;
    float pitch_ = 1;
    const bool hasPlace_;
    Ref<SceneObject> sourceTransform_;
    float minDistance_ = 2, maxDistance_ = 20;
    const float initTargetVolume_;
    float volume_ = 0, targetVolume_;
    float tempFadeSeconds_ = -1;
    float fadeInterpolater_ = 0, onFadeStartVolume_ = 0;
    bool stopping_ = false, activated_ = false;
};

// Everything that is heard: fades one tune into the next, keeps the player's switches for music and sounds,
// and forgets what has ended.
class AudioManager : public Manager<AudioManager> {
public:
    float globalVolume = 1, globalMusicVolume = 1, globalSoundsVolume = 1;
    // A clip that is already heard is not begun a second time.
    bool ignoreDuplicateMusic = false, ignoreDuplicateSounds = false;

    // Fades the tune in and all others out; gives its number.
    int PlayMusic(const std::string& clip, float volume = 1, bool loop = false, bool persist = false,
                  float fadeInSeconds = 1, float fadeOutSeconds = 1, float currentMusicfadeOutSeconds = -1,
                  SceneObject* sourceTransform = nullptr);
    // Gives its number, or -1 when the player has switched sounds off.
    int PlaySound(const std::string& clip, float volume = 1, bool loop = false,
                  SceneObject* sourceTransform = nullptr, float pitch = 1);

    // Seconds above 0 replace each tune's own time for fading out.
    void StopAllMusic(float fadeOutSeconds = -1);
    void StopAllSounds();
    void StopSoundById(int id);

    void PauseAllMusic();
    void ResumeAllMusic();  // Does nothing while music is switched off.

    void SetMusicClose(bool close);
    void SetSoundClose(bool close);

    Audio* GetSoundAudio(int id);

    void Created() override;
    void Frame() override;

    // ---- Spare: the game does without these ----

    void StopAll(float fadeOutSeconds = -1);
    void PauseAllSounds();
    void PauseAll();
    void ResumeAllSounds();
    void ResumeAll();
    bool MusicClose() const { return musicClose_; }
    bool SoundClose() const { return soundClose_; }
    bool AnyMusicPlaying() const;

    Audio* GetMusicAudio(int id);
    Audio* GetAudio(int id);
    // The first one that plays this clip.
    Audio* GetMusicAudio(const std::string& clip);
    Audio* GetSoundAudio(const std::string& clip);
    Audio* GetAudio(const std::string& clip);
    // For sounds that something else plays: -100, -101 and so on, which no track here ever has.
    int GetNativeAudioId() { return nativeAudioInitID_--; }

private:
    using Tracks = std::map<int, Audio>;
    static int Add(Tracks& tracks, Audio audio);
    static Audio* FindClip(Tracks& tracks, const std::string& clip);
    static void Update(Tracks& tracks, float factor);
    void OnSceneLoaded(const std::string& scene);

    Tracks musicAudio_, soundsAudio_;
    bool musicClose_ = false, soundClose_ = false;

    // ---- Spare: the game does without these ----

    int nativeAudioInitID_ = -100;
};

}  // namespace QuorraKit
