#include "util/CommonUtils.h"
#include "engine/objects/SceneObject.h"

namespace {

constexpr Vec3 full{1, 1, 1};
// On squarish screens dialogs are drawn a little smaller.
constexpr float padScale = 0.83f;

}  // namespace

void CommonUtils::TweenOpen(SceneObject& object, bool adjustPad) {
    const Vec3 base = full * (adjustPad && IsLE_16_10() ? padScale : 1);
    object.SetScale(0);
    TweenSequence().Append(Tween::Scale(object, base * 1.1f, 0.15f)).Append(Tween::Scale(object, base, 0.1f));
}
