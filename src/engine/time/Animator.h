#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Fields.h"
#include "engine/objects/Component.h"
#include "engine/time/Property.h"
#include "engine/time/Tween.h"

// A moment of a move, [time, value] in files.
struct AnimatorKey {
    float at = 0, value = 0;
};
template <>
struct Describe<AnimatorKey> {
    static ValueType Make() { return {.kind = ValueType::Kind::Numbers, .count = 2}; }
};

// What the keys say at a moment: the first one's value before it, the last one's after it.
float ValueAt(const std::vector<AnimatorKey>& keys, Ease ease, float time);

// One move inside a state: a property of a node follows its keys, which rise in time. alpha fades everything
// at and below the node.
struct AnimatorMove {
    std::string node;  // Path from the animator's object; empty for itself.
    Property what = Property::x;
    std::vector<AnimatorKey> keys;
    Ease ease = Ease::OutQuad;  // Between any two keys.
    FIELDS(AnimatorMove, node, what, keys, ease)
};

// A call at a moment of a state, to a method of this name on the animator's object.
struct AnimatorEvent {
    float at = 0;
    std::string call;
    std::string text;
    FIELDS(AnimatorEvent, at, call, text)
};

struct AnimatorState {
    float length = 0;
    bool loop = false;
    bool start = false;
    float movesPerSecond = 0;  // For what breathes slowly: see IsDue.
    std::string next;          // What follows at the end; empty: it stays as it ended.
    std::vector<AnimatorMove> moves;
    std::vector<AnimatorEvent> events;  // In the order of their moments.
    FIELDS(AnimatorState, length, loop, start, movesPerSecond, next, moves, events)
};

// Plays the named states that a template gives a node: how a window appears, a button breathes, a curtain
// closes. Its start state begins anew each time the object is shown. What a state has changed and the next
// one doesn't move is put back when that one begins, and all of it when the object is hidden. Events come
// from the animators' turn in the frame, never from inside Play: all of them, in order, also when a long
// frame jumps over several.
class Animator : public Component {
public:
    NamedList<AnimatorState> states;
    float speed = 1;
    bool realTime = false;
    FIELDS(Animator, states, speed, realTime)

    // Begins a state from its start, or from a share of its length; what its moves say there holds at once.
    // False when there is none of this name, or when the object is hidden.
    bool Play(std::string_view state, float from = 0);
    bool Has(std::string_view state) const;
    // The current state's name, its length in seconds, and how much of it is done: 1 at its end, and beyond
    // that for each round of a loop.
    const std::string& Current() const;
    float Length() const;
    float Length(std::string_view state) const;  // 0 for an unknown one.
    float Done() const;

    void Shown() override;
    void Hidden() override;

    // Moves every running animator on by this frame's time. The frame loop calls it.
    static void UpdateAll();

private:
    // What a state has changed, and how it was before.
    struct Changed {
        Ref<SceneObject> node;
        Property what;
        float before;
    };

    int Find(std::string_view state) const;
    void Begin(int state, double time);
    void Advance(double seconds);
    bool TellEvents(double from, double to);
    void Pose();
    void PutBack(const std::vector<AnimatorMove>& unlessIn);
    void Change(SceneObject& node, Property what, float value);

    int current_ = -1;
    int rounds_ = 0;
    double time_ = 0;
    bool isNew_ = true;     // Events at its very beginning are still to come.
    bool isAtRest_ = true;  // Over for good: what it moved may be moved by others now.
    unsigned begun_ = 0;    // Rises with each state, so that an event's caller sees that another has begun.
    std::int64_t sinceFrame_ = 0;
    std::vector<Changed> changed_;
};
