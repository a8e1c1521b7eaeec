// What is heard from somewhere.

#include "core/audio/KitAudioManager.h"
#include "core/timers/TimeScheduler.h"
#include "debug/exhibits/Exhibit.h"
#include "engine/objects/Template.h"
#include "engine/time/Tween.h"
#include "engine/ui/Image.h"

namespace {

constexpr float seconds = 3;

void Pass(SceneObject& object, Vec3 middle, float side) {
    object.SetLocalPosition(middle - Vec3{side, 0, 0});
    Tween::MoveLocal(object, (middle + Vec3{side, 0, 0}).XY(), seconds);
}

// It goes from the left to the right, each time a little higher.
const Exhibit passing{
    "A sound that passes", [](SceneObject& place) -> Exhibit::Tapped {
        SceneObject& picture = *Templates::Create("Debug/Thing", &place);
        picture.Get<Image>()->sprite = "UICommonAtlas/icon_sound";
        SceneObject& source = SceneObject::Make("Source", &place);
        return [source = Ref(&source), picture = Ref(&picture), middle = picture.LocalPosition(),
                pitch = 0.8f]() mutable {
            auto& audio = QuorraKit::AudioManager::Instance();
            pitch = pitch < 2 ? pitch * 1.12f : 0.8f;
            // It has to pass the whole screen to be heard on both sides. Its picture stays in its place.
            Pass(*source, middle, 600);
            Pass(*picture, middle, 110);
            const int id = audio.PlaySound("Audios/Sound/sfx_countdown1", 1, true, source.Get(), pitch);
            if (QuorraKit::Audio* track = audio.GetSoundAudio(id)) track->Set3DDistances(1, 9);
            TimeScheduler::Schedule(seconds, [id] { QuorraKit::AudioManager::Instance().StopSoundById(id); });
        };
    }};

}  // namespace
