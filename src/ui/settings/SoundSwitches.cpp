/*
 * Ties two buttons to the flags in SetModel. A tap only flips the flag there; the changed signal
 * then brings each of these objects to Show, so they agree without knowing each other.
 */
#include "ui/settings/SoundSwitches.h"

#include "core/audio/AudioManager.h"
#include "ui/settings/SetModel.h"
#include "util/CommonUtils.h"

SoundSwitches::SoundSwitches(SceneObject* group, SoundSwitchNames names)
    : UISceneObjectWrapper(group), names_(std::move(names)) {
    // From here on only names_ may be read, as names has been moved from.
    BindButton(names_.music, Bound(this, &SoundSwitches::SwitchMusic));
    BindButton(names_.sound, Bound(this, &SoundSwitches::SwitchSound));
    SetModel::Instance().changed.Add(Bound(this, &SoundSwitches::Show));
    // The signal tells of later switches only, so the saved state has to be shown once here.
    Show();
}

void SoundSwitches::SwitchMusic() {
    PlayClick();
    SetModel::Instance().SetMusicClose(!SetModel::Instance().MusicClose());
}

// The click comes last: it is heard when sounds come back, and not when they go.
void SoundSwitches::SwitchSound() {
    SetModel::Instance().SetSoundClose(!SetModel::Instance().SoundClose());
    PlayClick();
}

void SoundSwitches::Show() const {
    const auto turn = [this](const std::string& button, bool isOn) {
        CommonUtils::SetVisible(GetItem(button + "/" + names_.on), isOn);
        CommonUtils::SetVisible(GetItem(button + "/" + names_.off), !isOn);
    };
    // The model says what is closed, the icons what is on, hence the negation: with MusicClose
    // true the "off" icon shows.
    turn(names_.music, !SetModel::Instance().MusicClose());
    turn(names_.sound, !SetModel::Instance().SoundClose());
}
