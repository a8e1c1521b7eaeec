#pragma once

#include <string>

#include "engine/time/Routine.h"
#include "util/UISceneObjectWrapper.h"

class Image;
class Slider;

// How far something has come, as a bar and in figures: "3/10". Both can run to a new value.
class UIProgress : public UISceneObjectWrapper {
public:
    // The bar is a filled image or a slider below the object.
    UIProgress(SceneObject* go, std::string_view imgOrSliderKey, std::string_view txtKey);
    ~UIProgress() override { Destroy(); }

    // The format has {0} for the value and {1} for the most there can be; empty: as the language writes it.
    void SetData(int current, int max, const std::string& textFormat = {});
    void SetCurrent(int current) { Show(current); }
    void SetMax(int max);
    double GetProgress() const { return current_ >= max_ ? 1 : current_ / max_; }

    // A run that begins ends the one before it, whose callback never comes.
    void AnimateTo(int value, float duration, Callback<> onFinish = {});
    void Animate(int deltaValue, float duration, Callback<> onFinish = {});
    // Shows other words than the figures.
    void ForceSetText(const std::string& text);
    // Ends a run where it is.
    void Destroy() { coAnim_.Stop(); }
    // The bar's own object.
    SceneObject* GetTransform() const;

private:
    void Show(double current);
    Routine Run(double value, float duration, Callback<> onFinish);

    Ref<Image> imgFill_;
    Ref<Slider> slider_;
    Ref<SceneObject> textFill_;
    int max_ = 1;
    double current_ = 0;
    std::string textFormat_ = "{0}/{1}";
    RoutineHandle coAnim_;
};
