#pragma once

#include <string>

#include "engine/time/Tween.h"
#include "util/UISceneObjectWrapper.h"

// A switch whose knob slides from one side to the other.
class UIToggleButton : public UISceneObjectWrapper {
public:
    // All are paths below the object. The knob stands where one of the two places is.
    struct InitInfo {
        std::string btnName, goStateOnName, goStateOffName, goAnimName, goPosOff, goPosOn;
        Callback<bool> onToggle;
        bool isOn = false;
        float animDuration = 0.2f;
        Ease easeType = Ease::InQuad;
    };
    UIToggleButton(SceneObject* go, InitInfo initInfo);

    void Toggle(bool isOn);
    bool On() const { return info_.isOn; }

private:
    void ShowState();
    Vec3 PlaceOfKnob() const;

    InitInfo info_;
};
