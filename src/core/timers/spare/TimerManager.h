#pragma once

#include "framework/Manager.h"

// Lets plain classes work in every frame. There is no way out but the end of the object that a call is bound
// to.
class TimerManager : public Manager<TimerManager> {
public:
    // Calls back each frame with its length in game time.
    void AddDelegate(Callback<float> call) { timerDelegates_.Add(std::move(call)); }
    void Frame() override;

private:
    Signal<float> timerDelegates_;
};

// Calls plain classes back each frame, too, when they don't care how long it is.
class GeneralUpdate : public Manager<GeneralUpdate> {
public:
    void Register(Callback<> call) { m_Updates_.Add(std::move(call)); }
    void Frame() override { m_Updates_(); }

private:
    Signal<> m_Updates_;
};
