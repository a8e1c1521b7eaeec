#pragma once

#include <string>

#include "framework/Manager.h"

namespace Velmora {

// Plays the game's music and sounds by name, and carries out the player's switches for both.
class AudioManager : public Manager<AudioManager> {
public:
    // Fades over from the music that is heard now. Without such a clip everything stays as it is.
    void PlayMusic(const std::string& name, bool loop = true);
    // Gives a number for StopSoundById; -1 when nothing is heard.
    int PlaySound(const std::string& name, float volume = 1);
    void StopSoundById(int id);

    void StopAllMusic();
    void StopAllSound();
    void PauseAllMusic();
    void ResumeAllMusic();

    void SetMusicClose(bool close);
    void SetSoundClose(bool close);

    // ---- Spare: the game does without these ----

    int PlayLoopingSound(const std::string& name);
    bool MusicClose() const;
    bool SoundClose() const;
    // Silences what is heard without a pause, and back.
    void SetMusicEnable(bool enable);
    void SetSoundEnable(bool enable);

private:
    // The clip's path; empty when the game has no such clip.
    static std::string Clip(const std::string& folder, const std::string& name);
};

}  // namespace Velmora

// Plays a sound of the game by its name; and the one that a tap on a button makes.
void PlaySound(const std::string& name);
void PlayClick();
