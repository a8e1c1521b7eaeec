/*
 * Keeps a node's local place and works out its place in the world on demand. Changes only mark the
 * branch as stale; ToWorld recomputes what is stale, parents first, and caches it. World places
 * are set by taking them back through the parent's placement.
 */
#include <numbers>

#include "engine/objects/SceneObject.h"
#include "engine/ui/UIRect.h"

Vec3 SceneObject::LocalPosition() const {
    // With a rectangle, x and y come from it and position_ gives only z.
    return rectangle_ ? Vec3(rectangle_->LocalPlace(), position_.z) : position_;
}

void SceneObject::SetLocalPosition(Vec3 position) {
    if (position == LocalPosition()) return;
    position_ = position;
    if (rectangle_) rectangle_->SetLocalPlace(position.XY());
    PlaceChanged();
}

void SceneObject::SetPosition(Vec3 position) {
    SetLocalPosition(parent_ ? parent_->ToWorld().ApplyInverse(position) : position);
}

void SceneObject::SetTurn(float degrees) {
    if (degrees == turn_) return;
    turn_ = degrees;
    PlaceChanged();
}

void SceneObject::SetScale(Vec3 scale) {
    if (scale == scale_) return;
    scale_ = scale;
    PlaceChanged();
}

const Placement& SceneObject::ToWorld() const {
    if (placeIsStale_) {
        const Placement own = Placement::Of(LocalPosition(), turn_, scale_);
        // Asking the parent first freshens all nodes above, so nothing fresh lies below a stale
        // node. PlaceChanged relies on that when it stops early.
        toWorld_ = parent_ ? parent_->ToWorld() * own : own;
        placeIsStale_ = false;
    }
    return toWorld_;
}

void SceneObject::PlaceChanged() {
    if (placeIsStale_) return;  // Everything below it is stale as well.
    placeIsStale_ = true;
    for (const auto& child : children_) child->PlaceChanged();
}

// After a change of parents: lies, turns and measures in the world as before. Turn and scale stay as they are
// stated wherever both parents turn and scale alike.
void SceneObject::KeepWorldPlace(const Placement& before, const Placement& parentBefore) {
    const Placement parent = parent_ ? parent_->ToWorld() : Placement();
    SetLocalPosition(parent.ApplyInverse(before.at));
    const auto isAlike = [](const Placement& a, const Placement& b) {
        return a.xx == b.xx && a.xy == b.xy && a.yx == b.yx && a.yy == b.yy && a.depthScale == b.depthScale;
    };
    if (isAlike(parent, parentBefore)) return;

    Placement still = parent;
    // Without the offset, ApplyInverse turns back directions instead of points.
    still.at = {};
    const Vec3 x = still.ApplyInverse({before.xx, before.xy, before.depthScale});
    const Vec3 y = still.ApplyInverse({before.yx, before.yy});
    const float width = x.XY().Length();
    if (width == 0) return;
    SetTurn(std::atan2(x.y, x.x) * 180 / std::numbers::pi_v<float>);
    // Under a parent scaled by 2, an unscaled object gets x (0.5, 0) and y (0, 0.5): width 0.5 and
    // height 0.25 / 0.5 = 0.5. The height is negative for a mirrored object; any slant is lost.
    SetScale({width, (x.x * y.y - x.y * y.x) / width, x.z});
}
