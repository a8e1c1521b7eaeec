#pragma once

#include "engine/objects/SceneObject.h"

// Points at something, and bobs until somebody looks.
class Arrow : public Component {
public:
    enum Side { LEFT = 1, RIGHT, UP, DOWN };  // Where its point shows to.

    void SetTarget(const SceneObject& target, int dir, float scale = 1);

private:
    Ref<SceneObject> arrow_;
};
