/*
 * Plays a figure's present pose again with the given time; without an object or figure it does
 * nothing.
 */
#include "util/CommonUtils.h"

#include "engine/draw/Figure.h"
#include "engine/objects/SceneObject.h"

void CommonUtils::ResetSpineAnim(SceneObject* object, float time) {
    if (Figure* figure = object ? object->Get<Figure>() : nullptr) figure->Play(figure->pose, time);
}
