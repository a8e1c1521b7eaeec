#pragma once

#include "framework/Manager.h"

// A manager that passes the program's pauses and changes of focus on to objects that are no components.
template <class T>
class ManagerBehaviour : public Manager<T> {
public:
    void AddApplicationFocusDelegate(Callback<bool> action) {
        applicationFocusDelegates_.Add(std::move(action));
    }
    void AddApplicationPauseDelegate(Callback<bool> action) {
        applicationPauseDelegates_.Add(std::move(action));
    }

    void FocusChanged(bool focused) override { applicationFocusDelegates_(focused); }
    void PauseChanged(bool paused) override { applicationPauseDelegates_(paused); }

private:
    Signal<bool> applicationFocusDelegates_;
    Signal<bool> applicationPauseDelegates_;
};
