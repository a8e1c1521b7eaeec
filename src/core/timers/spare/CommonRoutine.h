#pragma once

#include "engine/objects/SceneObject.h"

// Ready-made routines for whoever can start one.
class CommonRoutine {
public:
    // Moves an object to a point of the world in so many seconds, evenly.
    static Routine MoveToForSec(Ref<SceneObject> object, Vec3 target, float seconds);
};
