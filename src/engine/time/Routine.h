#pragma once

#include <coroutine>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

class Component;
struct RoutineState;

// What a routine can wait for: a moment of the frame, and a condition that is asked there once a frame, from
// the next frame on. So every wait lasts to the next frame at least, except that for the end of this one.
struct [[nodiscard]] Wait {
    enum class Moment { Routines, EndOfFrame };

    Moment moment = Moment::Routines;
    std::function<bool()> isOver;  // Empty: over as soon as the moment comes.
};

Wait NextFrame();
Wait EndOfFrame();
Wait Seconds(float seconds);      // Of game time, which pauses and slow motion stretch.
Wait RealSeconds(float seconds);  // Of real time.
Wait Until(std::function<bool()> condition);
Wait While(std::function<bool()> condition);

// One running routine, as its starter sees it. Handles may be empty, outlive their routine and be stopped
// twice.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::shared_ptr<RoutineState> state) : state_(std::move(state)) {}

    bool IsRunning() const;
    // Ends the routine for good. One that stops itself still runs on to its next wait.
    void Stop();

private:
    friend class Routine;
    std::shared_ptr<RoutineState> state_;
};

// A step-by-step piece of work over many frames, written as a coroutine and run by a component:
//
//     Routine UISuccessController::LeaveSoon() {
//         co_await Seconds(3.0f);
//         CloseWindowWithinUIMgr(true);
//     }
//
// It can wait for a Wait, for another Routine, which then belongs to it and stops with it, and for a
// RoutineHandle, which goes on by itself. Who waits for a routine that gets stopped goes on in the next
// frame. A routine takes its arguments by value and is never a lambda with captures: those die before the
// first wait ends.
class [[nodiscard]] Routine {
public:
    struct promise_type;
    using Frame = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : frame_(std::exchange(other.frame_, nullptr)) {}
    Routine(const Routine&) = delete;
    ~Routine() {
        if (frame_) frame_.destroy();
    }

private:
    friend struct RoutineState;
    explicit Routine(Frame frame) : frame_(frame) {}
    Frame frame_;

    // Lays the routine to sleep until its wait is over.
    struct Sleep {
        Wait wait;
        bool await_ready() const { return false; }
        void await_suspend(Frame frame);
        void await_resume() const {}
    };
    // Lets it wait for another routine to end.
    struct Join {
        std::shared_ptr<RoutineState> other;
        bool await_ready() const { return false; }
        bool await_suspend(Frame frame);
        void await_resume() const {}
    };
};

struct Routine::promise_type {
    RoutineState* state = nullptr;

    Routine get_return_object() { return Routine(Frame::from_promise(*this)); }
    std::suspend_always initial_suspend() const noexcept { return {}; }
    std::suspend_always final_suspend() const noexcept { return {}; }
    void return_void() const {}
    void unhandled_exception() const;

    Sleep await_transform(Wait wait) { return {std::move(wait)}; }
    Join await_transform(Routine routine);
    Join await_transform(const RoutineHandle& handle) { return {handle.state_}; }
};

// The routines of one component.
class RoutineList {
public:
    ~RoutineList() { StopAll(); }
    RoutineHandle Start(Routine routine);
    void StopAll();

private:
    std::vector<std::shared_ptr<RoutineState>> running_;
};

// Goes on with every routine whose wait for this moment is over, in the order in which the waits began.
// The frame loop calls it.
void ResumeRoutines(Wait::Moment moment);
