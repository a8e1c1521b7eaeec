#pragma once

#include <string>

#include "util/UISceneObjectWrapper.h"

// Where a window has these buttons, and what each of them shows when it is on and off.
struct SoundSwitchNames {
    std::string music = "MusicButton", sound = "SoundButton", on = "OpenIcon", off = "CloseIcon";
};

// The two buttons that silence music and sounds, and bring them back: in the settings, in a break and beside
// the board. All of them show the same, whichever was tapped.
class SoundSwitches : public UISceneObjectWrapper {
public:
    explicit SoundSwitches(SceneObject* group, SoundSwitchNames names = {});

private:
    void SwitchMusic();
    void SwitchSound();
    void Show() const;

    const SoundSwitchNames names_;
};
