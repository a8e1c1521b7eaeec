/*
 * Copies a template below the given parent, or beside the template when none is given.
 */
#include "util/SceneObjectFactory.h"

#include "engine/objects/SceneObject.h"

SceneObject* SceneObjectFactory::Clone(const SceneObject* templateGo, SceneObject* parObj) {
    if (!templateGo) return nullptr;
    return &templateGo->Clone(parObj ? parObj : templateGo->Parent(), true);
}
