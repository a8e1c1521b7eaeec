#pragma once

#include <string>

#include "engine/time/Routine.h"
#include "util/UISceneObjectWrapper.h"

class LocalizeRichText;

// A number that runs up or down to its new value, so that the player sees what he has gained or spent.
class UINumberText : public UISceneObjectWrapper {
public:
    // The label lies at this path below the object.
    UINumberText(SceneObject* go, std::string_view txt, std::string textFormat = "{0}");
    ~UINumberText() override { coAnim_.Stop(); }

    int Current() const { return current_; }
    void SetCurrent(int current);
    // A run that begins ends the one before it, whose callback never comes.
    void AnimateTo(int value, float duration, Callback<> onFinish = {});
    bool IsAnimating() const { return coAnim_.IsRunning(); }

    // ---- Spare: the game does without these ----

    LocalizeRichText* GetText() const { return textFill_.Get(); }

private:
    Routine Run(int value, float duration, Callback<> onFinish);

    Ref<LocalizeRichText> textFill_;
    std::string textFormat_;
    int current_ = 0;
    RoutineHandle coAnim_;
};
