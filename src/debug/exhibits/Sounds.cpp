// What is heard from somewhere.

#include "core/audio/KitAudioManager.h"
#include "debug/exhibits/Exhibit.h"
#include "engine/objects/Template.h"
#include "engine/time/Tween.h"
#include "engine/ui/Image.h"

namespace {

// It goes from the left to the right, each time a little higher.
const Exhibit passing{
    "A sound that passes", [](SceneObject& place) -> Exhibit::Tapped {
        const Ref<SceneObject> source = Templates::Create("Debug/Picture", &place);
        const Vec3 middle = source->LocalPosition();
        return [source, middle, pitch = 0.8f]() mutable {
            auto& audio = QuorraKit::AudioManager::Instance();
            pitch = pitch < 2 ? pitch * 1.12f : 0.8f;
            source->SetLocalPosition(middle + Vec3{-600, 0, 0});
            const int id = audio.PlaySound("Audios/Sound/sfx_countdown1", 1, true, source.Get(), pitch);
            if (QuorraKit::Audio* track = audio.GetSoundAudio(id)) track->Set3DDistances(1, 9);
            Tween::MoveLocal(*source, (middle + Vec3{600, 0, 0}).XY(), 3);
            Tween::DelayedCall(3, [id] { QuorraKit::AudioManager::Instance().StopSoundById(id); });
        };
    }};

}  // namespace
