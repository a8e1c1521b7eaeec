/*
 * Moves values over time. `MakeState` enters a new tween in the running list, and once a frame
 * `UpdateAll` hands it more time through `TweenState::Reach`, which begins it, shows its value and
 * calls back. `Show` turns the time into a round and an eased share, then gives that share to the
 * setter or, in a sequence, plays the parts. Parts are driven by their sequence instead of the
 * list, onwards with `Reach` and back with `GoBack`. Callbacks may start, kill or extend tweens,
 * so the walks work on copies and `IsActive` is asked again along the way.
 */
#include "engine/time/Tween.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

#include "engine/draw/Graphic.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Clock.h"
#include "engine/time/Property.h"

// What a tween does and how far it has come. Its own time begins with the delay and covers all its rounds.
struct TweenState {
    using Setter = std::function<void(float share)>;
    struct Part {
        double at;
        std::shared_ptr<TweenState> tween;
    };

    std::function<Setter()> begin;  // Reads where the value stands, and gives back what moves it on.
    Setter set;
    std::vector<Part> parts;  // Of a sequence, in the order of their beginning.
    Ref<const Object> target;
    std::function<void()> onStart, onUpdate, onComplete, onKill;

    double length = 0, delay = 0;
    int rounds = 1;  // -1: without end.
    Repeat repeat = Repeat::Restart;
    Ease ease = Ease::OutQuad;
    float overshoot = 1.70158f;
    bool realTime = false;

    std::int64_t sinceFrame = Clock::FrameCount();
    double time = 0;
    int round = 0;
    double place = 0;      // Where the parts stand within the round.
    double lastBegin = 0;  // Of the part that was added last.
    bool hasBegun = false;
    bool isComplete = false;
    bool hasEnded = false;
    bool isPart = false;

    // The delay counts once, not per round: a delay of 1 and three rounds of 2 make 7. Infinity
    // keeps an endless tween from completing in `Reach`.
    double Total() const {
        return rounds < 0 ? std::numeric_limits<double>::infinity() : delay + length * rounds;
    }
    // A tween that never had a target stays active. One whose target is gone counts as ended
    // although `hasEnded` is still false, so `End` returns early and `onKill` isn't called.
    bool IsActive() const { return !hasEnded && !(target.WasSet() && !target); }

    // Plays on to this moment of its own time.
    void Reach(double to) {
        if (isComplete || !IsActive()) return;
        // Added frame times may stop a hair before the end; snapping to it completes the tween in
        // this frame.
        time = to > Total() - Clock::Hair ? Total() : to;
        if (time < delay - Clock::Hair) return;
        if (!hasBegun) Begin();
        if (IsActive()) Show(time - delay);
        if (IsActive()) Tell(onUpdate);
        if (!IsActive() || time < Total()) return;
        // Set before the callback, so that calling `Kill(true)` there doesn't bring a second
        // `onComplete`. A part completes but stays active, since its sequence may take it back and
        // play it again.
        isComplete = true;
        Tell(onComplete);
        if (!isPart) End();
    }

    // Returns to an earlier moment without a word, so that it can be played again from there.
    void GoBack(double to) {
        // What hasn't begun has nothing to take back. The rest keep `hasBegun` and their setter,
        // so the next round starts from the value read the first time, without another `onStart`.
        if (!hasBegun || !IsActive()) return;
        time = std::max(to, 0.0);
        isComplete = false;
        Show(std::max(to - delay, 0.0));
    }

    void Begin() {
        // Comes first, so that an `onStart` which calls `Kill(true)` doesn't begin the tween
        // again.
        hasBegun = true;
        try {
            // `Tween::Number` brings its setter along and has no `begin`. If reading throws,
            // nothing is set, but the tween still runs out its time and calls back.
            if (begin) set = begin();
        } catch (...) {
            LogCaught("the start of a tween");
        }
        Tell(onStart);
    }

    void Show(double played) {
        const int last = rounds < 0 ? std::numeric_limits<int>::max() : std::max(rounds - 1, 0);
        // The hair leaves the exact end of a round in that round: with three rounds of length 1, a
        // time of 2 gives round 1 with share 1, not round 2 with share 0. The clamp also keeps the
        // cast within an int.
        const int now = length > 0 ? int(std::clamp((played - Clock::Hair) / length, 0.0, double(last))) : 0;
        while (!parts.empty() && round < now) FinishRound();
        // Has to come before `RunsBack`, which goes by it. A time of 2.5 with length 2 is round 1,
        // share 0.25; back and forth, that eases 0.75.
        round = now;
        const double share = length > 0 ? std::min((played - now * length) / length, 1.0) : 1;
        const float eased = Eased(ease, float(RunsBack() ? 1 - share : share), overshoot);
        // In a sequence the eased share becomes a place in time, so its ease bends the pace of the
        // parts.
        if (!parts.empty()) return PlayParts(eased * length);
        try {
            if (set) set(eased);
        } catch (...) {
            LogCaught("a tween");
        }
    }

    bool RunsBack() const { return repeat == Repeat::BackAndForth && round % 2 == 1; }

    // Plays the parts to the end of this round, so that a long frame leaves nothing out.
    void FinishRound() {
        // With length 1, a frame from 0.9 to 1.1 first plays the parts to 1, then takes them back
        // to 0, and `Show` goes on to 0.1.
        PlayParts(RunsBack() ? 0 : length);
        ++round;
        if (repeat == Repeat::Restart) PlayParts(0);
    }

    // On the way back the order is reversed, so that where several parts move the same value, the
    // earliest has the last word.
    void PlayParts(double to) {
        // Standing still counts as forwards, or parts at 0 wouldn't begin when the sequence shows
        // its place 0 for the first time.
        const bool forwards = to >= place;
        place = to;
        // A part's callback may add parts, or end the whole sequence.
        for (std::size_t i = 0; i < parts.size() && IsActive(); ++i) {
            // A copy, because a callback that inserts a part may move the vector's contents while
            // this one plays.
            const Part part = parts[forwards ? i : parts.size() - 1 - i];
            if (!forwards)
                part.tween->GoBack(to - part.at);
            else if (to >= part.at - Clock::Hair)
                part.tween->Reach(to - part.at);
        }
    }

    // With completion, a tween still in its delay begins, shows its end and completes within this
    // call.
    void Kill(bool complete) {
        if (complete && rounds >= 0) Reach(Total());  // A tween without an end stays where it is.
        End();
    }

    void End() {
        if (!IsActive()) return;
        // Set before anyone is told, so that a callback which kills the tween again finds it
        // inactive.
        hasEnded = true;
        for (const Part& part : std::vector(parts)) part.tween->End();
        Tell(onKill);
    }

    // Callbacks often hold the tween that holds them.
    void Forget() {
        for (const Part& part : std::exchange(parts, {})) part.tween->Forget();
        // Dropping the functions breaks the circle of shared pointers that would keep the state
        // alive. Only for ended tweens, which need them no more.
        begin = nullptr;
        set = nullptr;
        onStart = onUpdate = onComplete = onKill = nullptr;
    }

    void KillThoseOf(const Object& object, bool complete) {
        // A sequence with this target goes as a whole; otherwise only its matching parts end and
        // the sequence plays on.
        if (target.Get() == &object) return Kill(complete);
        for (const Part& part : std::vector(parts)) part.tween->KillThoseOf(object, complete);
    }

    // Takes the function by value: a callback may replace itself, say through `OnComplete`, which
    // would otherwise destroy it while it runs.
    static void Tell(std::function<void()> call) {
        try {
            if (call) call();
        } catch (...) {
            LogCaught("a tween's callback");
        }
    }
};

namespace {

// Shares ownership of the running tweens, so they go on even if nobody keeps the `Tween` that was
// returned.
std::vector<std::shared_ptr<TweenState>>& Running() {
    static std::vector<std::shared_ptr<TweenState>> running;
    return running;
}

std::shared_ptr<TweenState> MakeState(float seconds, const Object* target) {
    auto state = std::make_shared<TweenState>();
    state->length = std::max(seconds, 0.0f);
    state->target = target;
    Running().push_back(state);
    return state;
}

// A tween of anything that can be read and set. It starts from what stands there when its delay is over.
template <class T, class Get, class Set>
std::shared_ptr<TweenState> Animate(SceneObject& target, T to, float seconds, Get get, Set set) {
    const auto state = MakeState(seconds, &target);
    state->begin = [object = Ref(&target), to, get, set]() -> TweenState::Setter {
        return [object, to, set, from = T(get(*object))](float share) {
            // At share 1 the goal itself is written, so rounding in `Mix` can't leave the value
            // beside it.
            if (object) set(*object, share == 1 ? to : Mix(from, to, share));
        };
    };
    return state;
}

std::shared_ptr<TweenState> Animate(SceneObject& target, Property property, float to, float seconds) {
    return Animate(
        target, to, seconds, [property](SceneObject& o) { return Read(o, property); },
        [property](SceneObject& o, float value) { Write(o, property, value); });
}

// Falls to its place and jumps up three times, each time lower.
float BounceOut(float t) {
    // This is 2.75 squared, so a jump is the square of (2.75t - middle), plus its floor. At t =
    // 0.5 the second one applies: 1.375 - 1.5 = -0.125, squared 0.015625, plus 0.75 gives
    // 0.765625.
    constexpr float steep = 7.5625f;
    constexpr struct {
        float until, middle, floor;
    } jumps[] = {{1, 0, 0}, {2, 1.5f, 0.75f}, {2.5f, 2.25f, 0.9375f}, {2.75f, 2.625f, 0.984375f}};
    for (const auto& jump : jumps) {
        const float away = t - jump.middle / 2.75f;
        if (t * 2.75f <= jump.until) return steep * away * away + jump.floor;
    }
    return 1;
}

// A fading sine around 1, shifted by a quarter period so that it starts at -1 + 1 = 0. Near t = 1
// it is still about 0.0005 off; `Eased` returns the exact 1 there.
float ElasticOut(float t) {
    constexpr float period = 0.3f;
    return std::pow(2.0f, -10 * t) * std::sin((t - period / 4) * 2 * std::numbers::pi_v<float> / period) + 1;
}

// The other half of a curve: what starts slowly ends slowly.
template <class In>
float Out(In in, float t) {
    return 1 - in(1 - t);
}
template <class In>
float InOut(In in, float t) {
    // Two half-sized copies meet at 0.5: quad gives 0.125 at time 0.25 and 1 - 0.125 = 0.875 at
    // 0.75.
    return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
}

}  // namespace

float Eased(Ease ease, float time, float overshoot) {
    // The ends are exact for all curves, which the setters' test for a share of 1 relies on.
    if (time <= 0) return 0;
    if (time >= 1) return 1;
    const auto sine = [](float t) { return 1 - std::cos(t * std::numbers::pi_v<float> / 2); };
    const auto quad = [](float t) { return t * t; };
    const auto cubic = [](float t) { return t * t * t; };
    const auto quart = [](float t) { return t * t * t * t; };
    // Dips below 0 first: with the default overshoot it is about -0.088 at 0.5, so `Out` gives
    // about 1.088 there.
    const auto back = [overshoot](float t) { return t * t * ((overshoot + 1) * t - overshoot); };
    switch (ease) {
        case Ease::Linear:
            return time;
        case Ease::InSine:
            return sine(time);
        case Ease::OutSine:
            return Out(sine, time);
        case Ease::InOutSine:
            return InOut(sine, time);
        case Ease::InQuad:
            return quad(time);
        case Ease::OutQuad:
            return Out(quad, time);
        case Ease::InOutQuad:
            return InOut(quad, time);
        case Ease::InCubic:
            return cubic(time);
        case Ease::OutCubic:
            return Out(cubic, time);
        case Ease::InOutCubic:
            return InOut(cubic, time);
        case Ease::InQuart:
            return quart(time);
        case Ease::OutQuart:
            return Out(quart, time);
        case Ease::InOutQuart:
            return InOut(quart, time);
        case Ease::InBack:
            return back(time);
        case Ease::OutBack:
            return Out(back, time);
        case Ease::InOutBack:
            return InOut(back, time);
        case Ease::OutElastic:
            return ElasticOut(time);
        case Ease::OutBounce:
            return BounceOut(time);
    }
    return time;
}

// A spring that is damped just so much that it doesn't swing; its exponential function is approximated, which
// keeps it calm in long frames.
float Approach(float value, float goal, float& speed, float time, float seconds) {
    // `time` must be above 0. With time 0.2 and a frame of 0.02, x is 0.2 and `left` about 0.819,
    // close to the true exponential. From 0 towards 1 at rest, the value comes to about 0.017 and
    // the speed to 1.64.
    const float pull = 2 / time, x = pull * seconds;
    const float left = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    const float away = value - goal;
    const float push = (speed + pull * away) * seconds;
    speed = (speed - pull * push) * left;
    const float next = goal + (away + push) * left;
    // Speed left over from before the goal moved may carry the value past it; then it stops on the
    // goal.
    if ((away > 0) == (next > goal)) return next;
    speed = 0;
    return goal;
}

Tween Tween::MoveLocal(SceneObject& target, Vec3 to, float seconds) {
    return Tween(Animate(
        target, to, seconds, [](SceneObject& o) { return o.LocalPosition(); },
        [](SceneObject& o, Vec3 place) { o.SetLocalPosition(place); }));
}

Tween Tween::MoveWorld(SceneObject& target, Vec3 to, float seconds) {
    return Tween(Animate(
        target, to, seconds, [](SceneObject& o) { return o.Position(); },
        [](SceneObject& o, Vec3 place) { o.SetPosition(place); }));
}

Tween Tween::Scale(SceneObject& target, Vec3 to, float seconds) {
    return Tween(Animate(
        target, to, seconds, [](SceneObject& o) { return o.Scale(); },
        [](SceneObject& o, Vec3 scale) { o.SetScale(scale); }));
}

Tween Tween::Turn(SceneObject& target, float degrees, float seconds) {
    return Tween(Animate(target, Property::turn, degrees, seconds));
}

Tween Tween::AnchoredX(SceneObject& target, float to, float seconds) {
    return Tween(Animate(target, Property::x, to, seconds));
}

Tween Tween::AnchoredY(SceneObject& target, float to, float seconds) {
    return Tween(Animate(target, Property::y, to, seconds));
}

Tween Tween::Colour(SceneObject& target, ::Colour to, float seconds) {
    return Tween(Animate(
        target, to, seconds,
        [](SceneObject& o) {
            const auto* graphic = o.Get<Graphic>();
            return graphic ? graphic->colour : ::Colour();
        },
        [](SceneObject& o, const ::Colour& colour) {
            if (auto* graphic = o.Get<Graphic>()) graphic->colour = colour;
        }));
}

Tween Tween::Fade(SceneObject& target, float alpha, float seconds) {
    return Tween(Animate(target, Property::alpha, alpha, seconds));
}

Tween Tween::Number(float from, float to, float seconds, std::function<void(float)> set,
                    const Object* target) {
    const auto state = MakeState(seconds, target);
    state->set = [from, to, set = std::move(set)](float share) {
        set(share == 1 ? to : Mix(from, to, share));
    };
    return Tween(state);
}

Tween Tween::DelayedCall(float seconds, std::function<void()> call, const Object* target) {
    const auto state = MakeState(seconds, target);
    state->onComplete = std::move(call);
    return Tween(state);
}

Tween& Tween::SetDelay(float seconds) {
    if (state_) state_->delay = std::max(seconds, 0.0f);
    return *this;
}

Tween& Tween::SetEase(Ease ease, float overshoot) {
    if (state_) state_->ease = ease, state_->overshoot = overshoot;
    return *this;
}

Tween& Tween::SetRepeat(int times, Repeat repeat) {
    // Counts the rounds altogether: 3 plays it three times, not once and three more.
    if (state_) state_->rounds = times, state_->repeat = repeat;
    return *this;
}

Tween& Tween::SetRealTime(bool realTime) {
    if (state_) state_->realTime = realTime;
    return *this;
}

Tween& Tween::SetTarget(const Object* target) {
    // Decides when the tween ends and what `KillTarget` finds; the setter keeps moving the object
    // it was made for.
    if (state_) state_->target = target;
    return *this;
}

Tween& Tween::OnStart(std::function<void()> call) {
    if (state_) state_->onStart = std::move(call);
    return *this;
}

Tween& Tween::OnUpdate(std::function<void()> call) {
    if (state_) state_->onUpdate = std::move(call);
    return *this;
}

Tween& Tween::OnComplete(std::function<void()> call) {
    if (state_) state_->onComplete = std::move(call);
    return *this;
}

Tween& Tween::OnKill(std::function<void()> call) {
    if (state_) state_->onKill = std::move(call);
    return *this;
}

bool Tween::IsActive() const { return state_ && state_->IsActive(); }

void Tween::Kill(bool complete) {
    // The copy keeps the state alive if a callback overwrites or destroys this `Tween`.
    if (const auto state = state_) state->Kill(complete);
}

void Tween::KillTarget(const Object& target, bool complete) {
    for (const auto& state : std::vector(Running())) state->KillThoseOf(target, complete);
}

void Tween::KillAll(bool complete) {
    for (const auto& state : std::vector(Running())) state->Kill(complete);
}

void Tween::UpdateAll() {
    // Callbacks may begin new ones, which get their first time in the next frame.
    for (const auto& state : std::vector(Running()))
        if (!state->isPart && state->sinceFrame != Clock::FrameCount())
            state->Reach(state->time + Clock::AnimationTime(state->realTime));
    // Parts leave the list too, but aren't forgotten, since their sequence still plays them.
    std::erase_if(Running(), [](const auto& state) {
        if (!state->isPart && !state->IsActive()) state->Forget();
        return state->isPart || !state->IsActive();
    });
}

// Linear, so that the parts run at their own pace.
TweenSequence::TweenSequence() : Tween(MakeState(0, nullptr)) { state_->ease = Ease::Linear; }

TweenSequence& TweenSequence::Append(Tween tween) { return Insert(float(state_->length), std::move(tween)); }

TweenSequence& TweenSequence::Join(Tween tween) { return Insert(state_->lastBegin, std::move(tween)); }

TweenSequence& TweenSequence::Insert(float at, Tween tween) {
    if (!tween.IsActive()) return *this;
    TweenState& part = *tween.state_;
    part.isPart = true;
    if (part.rounds < 0) part.rounds = 1;  // Nothing could follow an endless one.
    auto& parts = state_->parts;
    // Goes behind parts with the same beginning, so these play in the order they were added.
    const auto next = std::ranges::upper_bound(parts, double(at), {}, &TweenState::Part::at);
    parts.insert(next, {at, tween.state_});
    state_->lastBegin = at;
    // Reads the part's total now; a delay or repeat set on it later doesn't lengthen the sequence.
    // Appending 0.5 and joining 0.8 gives 0.8, where the next `Append` begins.
    state_->length = std::max(state_->length, at + part.Total());
    return *this;
}

TweenSequence& TweenSequence::Wait(float seconds) {
    // Leaves `lastBegin` alone, so a `Join` after a wait still starts with the last part.
    state_->length += seconds;
    return *this;
}

TweenSequence& TweenSequence::Then(std::function<void()> call) {
    return Append(DelayedCall(0, std::move(call)));
}
