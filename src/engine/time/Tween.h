#pragma once

#include <functional>
#include <memory>

#include "engine/data/Fields.h"
#include "engine/objects/Geometry.h"
#include "engine/objects/Ref.h"

class SceneObject;
struct TweenState;

// How a value gets from its start to its end.
enum class Ease {
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InBack,
    OutBack,
    InOutBack,
    OutElastic,
    OutBounce
};
NAMES(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic,
      InQuart, OutQuart, InOutQuart, InBack, OutBack, InOutBack, OutElastic, OutBounce)
// The share of the way that is done after a share of the time. Back overshoots by `overshoot`.
float Eased(Ease ease, float time, float overshoot = 1.70158f);

// Follows a goal that may move, softly and without going beyond it; it takes about this time. The caller
// keeps `speed` from frame to frame.
float Approach(float value, float goal, float& speed, float time, float seconds);

enum class Repeat { Restart, BackAndForth };

// A value on its way: a place, a size, a colour, any number. It begins in the frame after it was made, runs
// in game time with out-quad unless told otherwise, and takes its full time even when nothing has to change.
// It goes on while its target is hidden, and ends without a word when the target is destroyed.
//
//     Tween::Scale(*button, {1, 1, 1}, 0.25f).SetEase(Ease::OutBack).OnComplete([] { ... });
class Tween {
public:
    Tween() = default;

    static Tween MoveLocal(SceneObject& target, Vec3 to, float seconds);
    static Tween MoveWorld(SceneObject& target, Vec3 to, float seconds);
    static Tween Scale(SceneObject& target, Vec3 to, float seconds);
    static Tween Turn(SceneObject& target, float degrees, float seconds);
    // The anchored place of a rectangle, in canvas units.
    static Tween AnchoredX(SceneObject& target, float to, float seconds);
    static Tween AnchoredY(SceneObject& target, float to, float seconds);
    // The colour of the object's own picture or text; and how much one sees of it with everything below it.
    static Tween Colour(SceneObject& target, ::Colour to, float seconds);
    static Tween Fade(SceneObject& target, float alpha, float seconds);
    // Any number, through a setter. With a target it ends when that is gone.
    static Tween Number(float from, float to, float seconds, std::function<void(float)> set,
                        const Object* target = nullptr);
    // Calls back after a time; killing it with completion calls back at once.
    static Tween DelayedCall(float seconds, std::function<void()> call, const Object* target = nullptr);

    Tween& SetDelay(float seconds);
    Tween& SetEase(Ease ease, float overshoot = 1.70158f);
    Tween& SetRepeat(int times, Repeat repeat = Repeat::Restart);  // -1: without end.
    Tween& SetRealTime(bool realTime = true);
    Tween& SetTarget(const Object* target);
    Tween& OnStart(std::function<void()> call);
    Tween& OnUpdate(std::function<void()> call);
    Tween& OnComplete(std::function<void()> call);
    Tween& OnKill(std::function<void()> call);  // However it ends, last of all.

    bool IsActive() const;
    // Ends it where it stands, or at its end with OnComplete called.
    void Kill(bool complete = false);

    static void KillTarget(const Object& target, bool complete = false);
    static void KillAll(bool complete = false);
    // Moves every tween on by this frame's time. The frame loop calls it.
    static void UpdateAll();

private:
    friend class TweenSequence;
    explicit Tween(std::shared_ptr<TweenState> state) : state_(std::move(state)) {}
    std::shared_ptr<TweenState> state_;
};

// Tweens one after another and side by side, which start, repeat and end as one.
class TweenSequence : public Tween {
public:
    TweenSequence();
    TweenSequence& Append(Tween tween);  // Begins when all before it have ended.
    TweenSequence& Join(Tween tween);    // Begins together with the one before it.
    TweenSequence& Insert(float at, Tween tween);
    TweenSequence& Wait(float seconds);
    TweenSequence& Then(std::function<void()> call);
};
