#pragma once

#include <utility>

#include "engine/objects/Callback.h"
#include "framework/Args.h"
#include "util/DebugUtil.h"

// One scene of the game, as its owner moves through them.
template <class T>
class FsmState : public Object {
public:
    virtual void Enter(const Args& objs) {}
    virtual void Update(float deltaTime) {}
    virtual void Exit() {}

    T* mTarget = nullptr;  // The owner, from the first Enter on.
};

// Changes states at once, and refuses a change that is asked for in the middle of another.
template <class T>
class FsmStateMachine {
public:
    explicit FsmStateMachine(T& owner) : mOwner_(owner) {}

    // Begins with a state, without leaving any.
    void InitCurrentState(FsmState<T>* state, const Args& objs) {
        if (!state) return DebugUtil::LogError("can't set null state");
        mCurrentState_ = state;
        state->mTarget = &mOwner_;
        state->Enter(objs);
    }

    void FsmUpdate(float deltaTime) {
        if (mCurrentState_) mCurrentState_->Update(deltaTime);
    }

    void ChangeState(FsmState<T>* newState, const Args& objs) {
        if (!newState) return DebugUtil::LogError("can't use null state");
        if (mIsChangingState_) return DebugUtil::LogError("state is changing. ignore other changes");
        const Changing changing(mIsChangingState_);
        // A state that fails to leave in order must not hold the player back.
        try {
            if (mCurrentState_) mCurrentState_->Exit();
        } catch (...) {
            LogCaught("leaving a scene state");
        }
        mPreviouState_ = std::exchange(mCurrentState_, newState);
        newState->mTarget = &mOwner_;
        newState->Enter(objs);
    }

    FsmState<T>* GetCurrentState() const { return mCurrentState_; }
    FsmState<T>* GetPreviousState() const { return mPreviouState_; }

    // ---- Spare: the game does without these ----

    void ReverToPreviousState() { ChangeState(mPreviouState_, {}); }

private:
    // Whatever fails on the way, the next change is possible again.
    struct Changing {
        explicit Changing(bool& flag) : flag(flag) { flag = true; }
        ~Changing() { flag = false; }
        bool& flag;
    };

    T& mOwner_;
    FsmState<T>* mCurrentState_ = nullptr;
    FsmState<T>* mPreviouState_ = nullptr;
    bool mIsChangingState_ = false;
};
