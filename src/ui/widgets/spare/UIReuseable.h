#pragma once

#include "engine/objects/SceneObject.h"

// A place that is filled only while it lies inside a part of the world. What fills it is shared by all such
// places: one that leaves lends its object to the next one that comes.
class UIReuseable : public Component {
public:
    void Init(const SceneObject& childTemplate, const Rect& availableRect,
              Callback<SceneObject&> initChildCallback);
    static void ClearPool();

    void FixedStep() override;

private:
    void Fill();
    void GiveBack();

    Ref<const SceneObject> childTemplate_;
    Ref<SceneObject> child_;
    Rect availableRect_;
    Callback<SceneObject&> initChildCallback_;
};
