#include "engine/draw/Figure.h"

#include <cmath>

#include "engine/draw/Graphic.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Log.h"
#include "engine/time/Animator.h"

namespace {

REGISTER_COMPONENT(Figure);

// A share from 0 to 1, far from those of all who came shortly before.
float NextRhythm() {
    static int figures = 0;
    return std::fmod(float(figures++ % 1000) * 0.618f, 1.0f);
}

}  // namespace

void Figure::Play(const std::string& wanted, float from) {
    auto* animator = Owner().Get<Animator>();
    if (animator && !animator->Has(wanted))
        return Log::Error(Owner().Path() + " doesn't know the pose \"" + wanted + "\"");
    pose = wanted;
    const float length = animator ? animator->Length(wanted) : 0;
    if (length > 0) animator->Play(wanted, from / length);
}

void Figure::SetColour(const Colour& colour) {
    for (Graphic* part : Owner().GetAll<Graphic>()) part->colour = colour.WithAlpha(part->colour.a);
}

void Figure::Shown() {
    Play(pose);
    Start(LiveInOwnTime());
}

// The parts' own animators begin when they are shown, after this one.
Routine Figure::LiveInOwnTime() {
    co_await NextFrame();
    const float rhythm = NextRhythm();
    for (Animator* part : Owner().GetAll<Animator>()) {
        if (&part->Owner() == &Owner()) continue;
        part->speed = 0.9f + 0.2f * rhythm;
        part->Play(part->Current(), rhythm);
    }
}
