/*
 * Keeps the two mute flags in StorageTovel and passes them on to the AudioManager. Each question
 * reads the storage again, as there is no copy here. The setters write first and signal last, so a
 * listener who asks back finds the new value.
 */
#include "ui/settings/SetModel.h"

#include "core/audio/AudioManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageTovel.h"

namespace {

REGISTER_COMPONENT(SetModel);

// May give nothing: then both getters answer "not closed", and a setter changes what is heard
// without saving it.
auto Choice() { return StorageManager::Instance().GetStorage<StorageTovel>(); }

}  // namespace

void SetModel::Init() {
    Velmora::AudioManager::Instance().SetMusicClose(MusicClose());
    Velmora::AudioManager::Instance().SetSoundClose(SoundClose());
}

bool SetModel::MusicClose() const {
    const auto choice = Choice();
    return choice && choice->MusicClose;
}

void SetModel::SetMusicClose(bool close) {
    if (const auto choice = Choice()) choice->MusicClose = close;
    Velmora::AudioManager::Instance().SetMusicClose(close);
    changed();
}

bool SetModel::SoundClose() const {
    const auto choice = Choice();
    return choice && choice->SoundEffectClose;
}

void SetModel::SetSoundClose(bool close) {
    if (const auto choice = Choice()) choice->SoundEffectClose = close;
    Velmora::AudioManager::Instance().SetSoundClose(close);
    changed();
}
