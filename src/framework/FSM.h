#pragma once

#include <functional>

#include "engine/objects/Component.h"
#include "framework/RoutineManager.h"
#include "util/DebugUtil.h"

// What the game as a whole is doing: being at home is the only state in use. `Enter` decides itself when it
// has been entered, and calls back then.
template <class T>
class FSMState {
public:
    virtual ~FSMState() = default;
    virtual void Enter(T& entity, std::function<void()> onChangeSuccess) = 0;
    virtual void Update(T& entity, float deltaTime) = 0;
    virtual void Exit(T& entity) = 0;
};

// Holds the game's state. A change waits a tenth of a second before it is made; one that still waits when the
// state is cleared never comes.
template <class T>
class FSM {
public:
    explicit FSM(T& entity) : entity_(entity) {}

    FSMState<T>* CurrentState() const { return currentState_; }

    void Update(float deltaTime) {
        if (currentState_) currentState_->Update(entity_, deltaTime);
    }

    void ChangeState(FSMState<T>* newState, bool changeWithAnim, std::function<void()> onChangeSuccess) {
        if (!newState) return DebugUtil::LogError("Framework.FSM.ChangeState, new state is null!");
        if (newState == currentState_) return DebugUtil::LogError("the same as current state!");
        RoutineManager::Instance().StartRoutine(ChangeSoon(newState, std::move(onChangeSuccess), era_));
    }

    // Leaves the current state, at once, and forgets all changes that wait.
    void Clear() {
        ++era_;
        Leave();
        currentState_ = previousState_ = nullptr;
    }

    // ---- Spare: the game does without these ----

    FSMState<T>* PreviousState() const { return previousState_; }

private:
    Routine ChangeSoon(FSMState<T>* newState, std::function<void()> onChangeSuccess, int era) {
        co_await Seconds(0.1f);
        if (era != era_) co_return;
        Leave();
        previousState_ = std::exchange(currentState_, newState);
        newState->Enter(entity_, std::move(onChangeSuccess));
    }

    // A state that fails to leave in order must not hold the player back.
    void Leave() {
        try {
            if (currentState_) currentState_->Exit(entity_);
        } catch (...) {
            LogCaught("leaving a state of the game");
        }
    }

    T& entity_;
    FSMState<T>* currentState_ = nullptr;
    FSMState<T>* previousState_ = nullptr;
    int era_ = 0;
};
