/*
 * Finds a point on a quadratic curve; shares outside 0 to 1 stop at its ends.
 */
#include "ui/effects/EffectManager.h"

#include <algorithm>

Vec2 EffectManager::Bezier(float t, Vec2 a, Vec2 b, Vec2 c) {
    const float share = std::clamp(t, 0.0f, 1.0f);
    return Mix(Mix(a, b, share), Mix(b, c, share), share);
}
