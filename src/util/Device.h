#pragma once

#include "framework/Manager.h"

// The device itself: its back button, and how fine its screen is.
class Device : public Manager<Device> {
public:
    // Every action hears of each press of the back button, in the order of addition.
    void AddBackButtonCallback(Callback<> action) { BackButtonCallbacks_.Add(std::move(action)); }
    void RemoveBackButtonCallback(const Callback<>& action) { BackButtonCallbacks_.Remove(action); }

    void Created() override;

    // ---- Spare: the game does without these ----

    // Dots an inch. Desktops count every screen as this fine.
    static float Dpi() { return 160; }

private:
    void OnBackPressed() { BackButtonCallbacks_(); }

    Signal<> BackButtonCallbacks_;
};
