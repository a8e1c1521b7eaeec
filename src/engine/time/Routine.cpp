/*
 * Runs coroutines in steps across frames. Start runs a routine at once up to its first wait; a
 * Wait then puts it among the sleepers, which ResumeRoutines goes through, while a wait for
 * another routine enters it in that one's waiters, which End wakes. Each RoutineState owns its
 * coroutine frame, and the promise points back to it. A coroutine can't be destroyed while it
 * runs, so one that is stopped from within is only marked as ended, and Run frees it when it next
 * suspends.
 */
#include "engine/time/Routine.h"

#include "engine/objects/Callback.h"
#include "engine/time/Clock.h"

// A started routine. Its coroutine frame is freed as soon as it has ended and stands still.
struct RoutineState : std::enable_shared_from_this<RoutineState> {
    Routine::Frame frame;
    // Weak, so that being waited for keeps nobody alive.
    std::vector<std::weak_ptr<RoutineState>> waiters;
    std::shared_ptr<RoutineState> part;  // A routine that this one waits for and owns.
    bool isInside = false;               // The routine's code is running right now.
    bool hasEnded = false;

    // Takes the frame out of the routine, whose destructor would free it otherwise. The coroutine
    // starts suspended, so state is set before any of its code runs.
    explicit RoutineState(Routine&& routine) : frame(std::exchange(routine.frame_, nullptr)) {
        if (frame) frame.promise().state = this;
    }
    ~RoutineState() { FreeFrame(); }

    void Run() {
        if (hasEnded || isInside) return;
        // The code that runs now may let go of the last other reference to this state.
        const auto keep = shared_from_this();
        isInside = true;
        frame.resume();
        isInside = false;
        if (hasEnded) return FreeFrame();  // The routine was stopped from within.
        // Not at its end yet: it sleeps or waits for another routine.
        if (!frame.done()) return;
        End(false);
        FreeFrame();
    }

    void Stop() {
        if (hasEnded) return;
        const auto keep = shared_from_this();
        // Marked as ended before its part is stopped. The part has this routine among its waiters,
        // and would otherwise put it to sleep once more.
        End(true);
        if (part) part->Stop();
        if (!isInside) FreeFrame();
    }

    void FreeFrame() {
        part = nullptr;
        // Emptied before destroying, since destructors inside the coroutine may come back here.
        if (auto done = std::exchange(frame, nullptr)) done.destroy();
    }

    void End(bool early);
};

namespace {

struct Sleeper {
    std::shared_ptr<RoutineState> routine;
    Wait wait;
    std::int64_t sinceFrame;
};

// Those who wait, in the order in which their waits began.
std::vector<Sleeper>& Sleepers() {
    static std::vector<Sleeper> sleepers;
    return sleepers;
}

void LetSleep(RoutineState& routine, Wait wait) {
    // The sleeper holds a shared reference, so a sleeping routine lives on without its starter.
    Sleepers().push_back({routine.shared_from_this(), std::move(wait), Clock::FrameCount()});
}

bool IsOver(const Wait& wait, std::int64_t sinceFrame) {
    // A wait begun in this frame isn't asked before the next. The end of the frame has no such
    // rule, and can still come in the same one.
    if (wait.moment == Wait::Moment::Routines && sinceFrame == Clock::FrameCount()) return false;
    try {
        return !wait.isOver || wait.isOver();
    } catch (...) {
        LogCaught("the condition of a wait");
        // A condition that throws counts as fulfilled, or it would throw again in each frame and
        // hold the routine forever.
        return true;
    }
}

}  // namespace

void RoutineState::End(bool early) {
    hasEnded = true;
    // The list is taken out first, because waiters that run on from here may do anything. After a
    // normal end they go on within this very call.
    for (const auto& waiter : std::exchange(waiters, {})) {
        const auto routine = waiter.lock();
        if (!routine || routine->hasEnded) continue;
        if (early)
            LetSleep(*routine, NextFrame());
        else
            routine->Run();
    }
}

Wait NextFrame() { return {}; }
Wait EndOfFrame() { return {.moment = Wait::Moment::EndOfFrame}; }

Wait Seconds(float seconds) {
    // The end is fixed when the wait is made: at a game time of 10, three seconds are over from
    // 12.9999 on.
    return Until([end = Clock::GameTime() + seconds - Clock::Hair] { return Clock::GameTime() >= end; });
}

Wait RealSeconds(float seconds) {
    return Until([end = Clock::RealTime() + seconds - Clock::Hair] { return Clock::RealTime() >= end; });
}

Wait Until(std::function<bool()> condition) { return {.isOver = std::move(condition)}; }

Wait While(std::function<bool()> condition) {
    return Until([condition = std::move(condition)] { return !condition(); });
}

bool RoutineHandle::IsRunning() const { return state_ && !state_->hasEnded; }

void RoutineHandle::Stop() {
    if (state_) state_->Stop();
}

void Routine::Sleep::await_suspend(Frame frame) {
    RoutineState& routine = *frame.promise().state;
    if (!routine.hasEnded) LetSleep(routine, std::move(wait));
}

bool Routine::Join::await_suspend(Frame frame) {
    RoutineState& routine = *frame.promise().state;
    if (routine.hasEnded) return true;  // The routine was stopped from within, and this is its next wait.
    // False lets the coroutine go on without suspending, as there is nothing left to wait for.
    if (!other || other->hasEnded) return false;
    other->waiters.push_back(routine.weak_from_this());
    return true;
}

void Routine::promise_type::unhandled_exception() const { LogCaught("a routine"); }

Routine::Join Routine::promise_type::await_transform(Routine routine) {
    if (state->hasEnded) return {};  // The routine was stopped from within, and begins nothing new.
    state->part = std::make_shared<RoutineState>(std::move(routine));
    // Runs the part up to its first wait. If it ends within that, the Join finds it ended and its
    // owner goes straight on.
    state->part->Run();
    return {state->part};
}

RoutineHandle RoutineList::Start(Routine routine) {
    std::erase_if(running_, [](const auto& known) { return known->hasEnded; });
    auto state = std::make_shared<RoutineState>(std::move(routine));
    // Listed before it runs, so that a StopAll from its own first step reaches it too.
    running_.push_back(state);
    state->Run();
    return RoutineHandle(state);
}

void RoutineList::StopAll() {
    // Works on a list taken out beforehand, since stopping destroys what the routines hold, and
    // that may start or stop others.
    for (const auto& routine : std::exchange(running_, {})) routine->Stop();
}

void ResumeRoutines(Wait::Moment moment) {
    // Routines that run now and wait again enter the emptied list, and so aren't looked at twice
    // in one pass.
    std::vector<Sleeper> now = std::exchange(Sleepers(), {});
    std::vector<Sleeper> later;
    for (Sleeper& sleeper : now) {
        // Stopped while asleep. Leaving it out here lets go of its state.
        if (sleeper.routine->hasEnded) continue;
        if (sleeper.wait.moment == moment && IsOver(sleeper.wait, sleeper.sinceFrame))
            sleeper.routine->Run();
        else
            later.push_back(std::move(sleeper));
    }
    auto& begun = Sleepers();
    // Those still waiting began earlier than those who have just lain down, so they go in front
    // and the order holds.
    begun.insert(begun.begin(), std::make_move_iterator(later.begin()), std::make_move_iterator(later.end()));
}
