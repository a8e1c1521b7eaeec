/*
 * Lets a scale tween to 1 measure the delay; its completion runs the action.
 */
#include "scenes/TovelingDataUtils.h"

#include "engine/time/Tween.h"

void TovelingDataUtils::TransformDelayWork(SceneObject& object, float delay, std::function<void()> action) {
    Tween::Scale(object, {1, 1, 1}, delay).OnComplete(std::move(action));
}
