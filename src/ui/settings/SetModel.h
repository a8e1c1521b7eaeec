#pragma once

#include "engine/objects/Callback.h"
#include "framework/Manager.h"

// Whether the player wants music and sounds. His choice is saved, and heard at once.
class SetModel : public Manager<SetModel> {
public:
    // Applies the saved choice to what is heard.
    void Init();

    bool MusicClose() const;
    void SetMusicClose(bool close);
    bool SoundClose() const;
    void SetSoundClose(bool close);

    // Told after each switch.
    Signal<> changed;
};
