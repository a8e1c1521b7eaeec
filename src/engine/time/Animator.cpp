/*
 * Plays states on scene objects by setting their properties from keys over time. Showing an object
 * enters its animator in a common list and begins a state; UpdateAll then moves those in the list
 * on, and Advance poses the nodes, calls the events and goes over into the next round or state.
 * changed_ remembers what each property was before the first state touched it, until PutBack
 * restores it. Hooks and events may play another state or hide the object in the midst of this,
 * which begun_ reveals to the loops under way.
 */
#include "engine/time/Animator.h"

#include <algorithm>

#include "engine/objects/SceneObject.h"
#include "engine/system/Log.h"
#include "engine/time/Calm.h"
#include "engine/time/Clock.h"

namespace {

REGISTER_COMPONENT(Animator);

// Those on stage, in the order in which they were shown.
std::vector<Ref<Animator>>& Running() {
    static std::vector<Ref<Animator>> running;
    return running;
}

}  // namespace

float ValueAt(const std::vector<AnimatorKey>& keys, Ease ease, float time) {
    // Finds the first key after the moment, so of two keys at the same time the later one counts
    // and the division below never meets a zero. With keys at 1 and 3, a time of 1.5 gives a share
    // of 0.25. There must be at least one key.
    const auto next = std::ranges::upper_bound(keys, time, {}, &AnimatorKey::at);
    if (next == keys.begin()) return next->value;
    const auto last = next - 1;
    if (next == keys.end()) return last->value;
    const float share = (time - last->at) / (next->at - last->at);
    return Mix(last->value, next->value, Eased(ease, share));
}

int Animator::Find(std::string_view state) const {
    for (std::size_t i = 0; i < states.size(); ++i)
        if (states[i].first == state) return int(i);
    return -1;
}

bool Animator::Play(std::string_view state, float from) {
    const int found = Find(state);
    if (found < 0 || !IsRunning()) return false;
    // A share of 0.5 in a state of 2 seconds begins at 1 second. Events before that are skipped,
    // those exactly there still come.
    Begin(found, from * states[found].second.length);
    return true;
}

bool Animator::Has(std::string_view state) const { return Find(state) >= 0; }

const std::string& Animator::Current() const {
    static const std::string none;
    return current_ < 0 ? none : states[current_].first;
}

float Animator::Length() const { return current_ < 0 ? 0 : states[current_].second.length; }

float Animator::Length(std::string_view state) const {
    const int found = Find(state);
    return found < 0 ? 0 : states[found].second.length;
}

float Animator::Done() const {
    const float length = Length();
    // In the third round of a loop of 2 seconds, at 0.5 seconds, this is 2 + 0.25. Without a
    // length, or without a state, it counts as done.
    return float(rounds_) + (length > 0 ? float(time_ / length) : 1);
}

void Animator::Shown() {
    Running().push_back(this);
    if (states.empty()) return;
    // Without a state marked as start, the first one begins.
    const auto start = std::ranges::find_if(states, [](const auto& state) { return state.second.start; });
    Begin(start == states.end() ? 0 : int(start - states.begin()), 0);
}

void Animator::Hidden() {
    std::erase_if(Running(), [this](const auto& other) { return !other || other == this; });
    // Tells a Pose or TellEvents that is still under way to stop.
    ++begun_;
    PutBack({});
}

void Animator::Begin(int state, double time) {
    current_ = state;
    time_ = time;
    rounds_ = 0;
    isNew_ = true;
    isAtRest_ = false;
    // UpdateAll passes over it for the rest of this frame, so that the state's first pose isn't
    // moved on at once.
    sinceFrame_ = Clock::FrameCount();
    ++begun_;
    // Before Pose, which notes the values it finds as those to go back to.
    PutBack(states[state].second.moves);
    Pose();
}

void Animator::UpdateAll() {
    // Goes through a copy, since events and hooks may show or hide animators and so change the
    // list. An animator without states stays at rest and never gets to Advance.
    for (const auto& animator : std::vector(Running())) {
        if (!animator || animator->isAtRest_ || animator->sinceFrame_ == Clock::FrameCount()) continue;
        animator->Advance(Clock::AnimationTime(animator->realTime) * animator->speed);
    }
}

void Animator::Advance(double seconds) {
    while (true) {
        const AnimatorState& state = states[current_].second;
        const double from = time_;
        time_ += seconds;
        const bool isOver = time_ >= state.length - Clock::Hair;
        // What goes beyond the end is carried on. At 0.9 of a loop of 1 second, a step of 0.3
        // poses and tells the end at 1, then starts the next round and moves it to 0.2.
        seconds = isOver ? std::max(time_ - state.length, 0.0) : 0;
        if (isOver) time_ = state.length;
        // The end is posed even when no move is due, so that a state never stops just short of its
        // last values.
        if (isOver || IsDue(state.movesPerSecond, realTime)) Pose();
        if (!TellEvents(from, time_) || !isOver) return;

        if (state.loop && state.length > 0) {
            time_ = 0;
            ++rounds_;
            isNew_ = true;
        } else if (const int next = Find(state.next); next >= 0) {
            Begin(next, 0);
        } else {
            isAtRest_ = true;
            return;
        }
        // Without this, states of no length that follow each other in a circle would never let go
        // of the frame.
        if (seconds < Clock::Hair || Length() <= 0) return;  // A state without a length takes a frame.
    }
}

// False when one of them has begun another state, or has hidden or destroyed the object.
bool Animator::TellEvents(double from, double to) {
    const unsigned begun = begun_;
    const AnimatorState& state = states[current_].second;
    const bool isNew = std::exchange(isNew_, false);
    for (std::size_t i = 0; i < state.events.size(); ++i) {
        // A copy, because the call may destroy the animator together with its states.
        const AnimatorEvent event = state.events[i];
        // An event set later than the end comes at the end.
        const double at = std::min(event.at, state.length);
        // The moment from was told in the last step already, unless the state or round is new. So
        // each event comes once per round.
        if (at > to || at < from || (at == from && !isNew)) continue;
        if (!Owner().Call(event.call, event.text))
            Log::Warning("nobody answers the event \"" + event.call + "\" of " + Owner().Path());
        if (begun != begun_ || IsGone()) return false;
    }
    return true;
}

void Animator::Pose() {
    const unsigned begun = begun_;
    const auto& moves = states[current_].second.moves;
    for (std::size_t i = 0; i < moves.size() && begun == begun_; ++i) {
        const AnimatorMove& move = moves[i];
        SceneObject* node = Owner().Find(move.node);
        // A missing node is passed over, and so is a move without keys, which ValueAt couldn't
        // read.
        if (node && !move.keys.empty()) Change(*node, move.what, ValueAt(move.keys, move.ease, float(time_)));
    }
}

void Animator::PutBack(const std::vector<AnimatorMove>& unlessIn) {
    // Showing or hiding a node runs hooks, which may play something else, so the list is set right first.
    const std::vector<Changed> all = std::exchange(changed_, {});
    std::vector<Changed> over;
    for (const Changed& change : all) {
        // What the next state moves too keeps its entry with the oldest value, and isn't set back
        // in between.
        const bool goesOn = std::ranges::any_of(unlessIn, [&](const AnimatorMove& move) {
            return move.what == change.what && change.node == Owner().Find(move.node);
        });
        (goesOn ? changed_ : over).push_back(change);
    }
    for (const Changed& change : over)
        if (change.node) Write(*change.node, change.what, change.before);
}

void Animator::Change(SceneObject& node, Property what, float value) {
    const float now = Read(node, what);
    const auto isThis = [&](const Changed& change) { return change.node == &node && change.what == what; };
    // A state that hides its own object means it.
    const bool hidesItself = &node == &Owner() && what == Property::active;
    // Only the first change is noted: if one state fades from 1 to 0 and the next goes on from
    // there, 1 is still what comes back. Noting its own hiding would make PutBack show the object
    // again.
    if (!hidesItself && std::ranges::none_of(changed_, isThis)) changed_.push_back({&node, what, now});
    if (now != value) Write(node, what, value);
}
