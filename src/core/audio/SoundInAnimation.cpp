#include "core/audio/AudioManager.h"

namespace {

// Lets an animation be heard: its event calls PlaySound with the sound's name.
class SoundInAnimation : public Component {
public:
    FIELDS(SoundInAnimation)
    METHODS(SoundInAnimation, PlaySound)

    void PlaySound(const std::string& name) {
        if (!name.empty()) Velmora::AudioManager::Instance().PlaySound(name);
    }
};
REGISTER_COMPONENT(SoundInAnimation);

}  // namespace
