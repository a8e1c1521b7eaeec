#pragma once

#include "framework/Manager.h"

// The way back to the title, and the question before the program ends.
class TovelingDataUtils : public Manager<TovelingDataUtils> {
public:
    // From the home or a level back to the title; elsewhere nothing.
    void BackToLogin();
    // Asks whether to quit; `cancelAction` runs when the player stays.
    void OpenQuitGame(Callback<> cancelAction);

    // ---- Spare: the game does without these ----

    // Runs an action after a time that a tween on the object measures.
    static void TransformDelayWork(SceneObject& object, float delay, std::function<void()> action);
    // A room can be entered however untidy it is.
    static bool IsFirstRoomCleaned() { return true; }
};
