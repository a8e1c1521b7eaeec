#pragma once

#include <optional>

#include "engine/objects/SceneObject.h"

// Moves whole objects about: to other parents, back to their beginning. None is left alone.
class TransformExtension {
public:
    // The object stays where it lies, or starts anew in its parent's own place.
    static void ChangeParent(SceneObject* object, SceneObject* parent, bool resetMat);
    // To its parent's own place, unturned and in its own size.
    static void Reset(SceneObject* object);
    // How many children are switched on.
    static int GetActiveChildCount(const SceneObject& object);
};

// Directions, and ways from one place to another.
class TransformUtil {
public:
    // How far something is turned whose x axis points there; none for no direction.
    static std::optional<float> ToRotation(Vec2 dir);
    // Puts one object beside another, in the same place, turn and size.
    static void CopyTransform(const SceneObject& src, SceneObject& dst);
    // Moves evenly between two places, which may move themselves. For the caller to start.
    static Routine Easing(Ref<SceneObject> o, Ref<SceneObject> startPos, Ref<SceneObject> endPos,
                          float duration);
};
