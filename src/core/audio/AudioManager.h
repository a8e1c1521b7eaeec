#pragma once

#include <string>

#include "framework/Manager.h"

namespace Velmora {

// Plays the game's music and sounds by name, and carries out the player's switches for both.
class AudioManager : public Manager<AudioManager> {
public:
    // Fades over from the music that is heard now. Without such a clip everything stays as it is.
    void PlayMusic(const std::string& name, bool loop = true);
    // These give a number for StopSoundById; -1 when nothing is heard.
    int PlaySound(const std::string& name, float volume = 1);
    int PlayLoopingSound(const std::string& name);
    void StopSoundById(int id);

    void StopAllMusic();
    void StopAllSound();
    void PauseAllMusic();
    void ResumeAllMusic();

    bool MusicClose() const;
    void SetMusicClose(bool close);
    bool SoundClose() const;
    void SetSoundClose(bool close);
    // Silences what is heard without a pause, and back.
    void SetMusicEnable(bool enable);
    void SetSoundEnable(bool enable);
};

}  // namespace Velmora
