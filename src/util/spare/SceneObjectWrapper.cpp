/*
 * Reads and changes the placement of one scene object that may be missing: getters then give
 * neutral values and setters do nothing. Values in its parent's space come straight from the
 * object, while those in world space are worked out from its ToWorld placement. Setters for world
 * space take the parent's share out first, since the object stores only values relative to its
 * parent. Attaching sets the parent before the placement for the same reason.
 */
#include "util/SceneObjectWrapper.h"

#include <cmath>
#include <numbers>

namespace {

// The angle of the x axis after the placement, in degrees from -180 to 180. With xx = 0 and xy = 1
// it is 90.
float WorldTurn(const SceneObject& object) {
    const Placement& place = object.ToWorld();
    return std::atan2(place.xy, place.xx) * 180 / std::numbers::pi_v<float>;
}

// The lengths of the two placed axes. They are never negative, so a mirrored axis gives the same
// size as a plain one: xx = 0 and xy = -2 give 2.
Vec3 WorldScale(const SceneObject& object) {
    const Placement& place = object.ToWorld();
    return {std::hypot(place.xx, place.xy), std::hypot(place.yx, place.yy), place.depthScale};
}

bool IsPositive(Vec3 scale) { return scale.x > 0 && scale.y > 0 && scale.z > 0; }

}  // namespace

// Both names follow each other without a separator: "Arm" below "Body" gives "ArmBody".
std::string SceneObjectWrapper::GetNameMark() const {
    const SceneObject* parent = GetParent();
    return Name() + (parent ? parent->name : "");
}

int SceneObjectWrapper::GetLayer() const { return _sceneObject_ ? _sceneObject_->layer : 0; }

void SceneObjectWrapper::SetLayer(int layer) {
    if (_sceneObject_) _sceneObject_->layer = layer;
}

float SceneObjectWrapper::GetRotation(Space space) const {
    if (!_sceneObject_) return 0;
    return space == Space::Self ? _sceneObject_->Turn() : WorldTurn(*_sceneObject_);
}

void SceneObjectWrapper::SetRotation(float degrees, Space space) {
    // The parent is looked up only for world space. Without one the degrees are stored as they
    // are; below a parent turned by 30, a world turn of 90 is stored as 60.
    const SceneObject* parent = space == Space::World ? GetParent() : nullptr;
    if (_sceneObject_) _sceneObject_->SetTurn(parent ? degrees - WorldTurn(*parent) : degrees);
}

Vec3 SceneObjectWrapper::GetScale(Space space) const {
    if (!_sceneObject_) return {1, 1, 1};
    return space == Space::Self ? _sceneObject_->Scale() : WorldScale(*_sceneObject_);
}

void SceneObjectWrapper::SetScale(float scale) { SetScale({scale, scale, scale}, Space::Self); }

void SceneObjectWrapper::SetScale(Vec3 scale, Space space) {
    const SceneObject* parent = space == Space::World ? GetParent() : nullptr;
    const Vec3 outer = parent ? WorldScale(*parent) : Vec3(1, 1, 1);
    // The outer scale is divided by below, so a zero in it must not get through. A new scale that
    // isn't positive on all three axes is ignored in either space, and the old one stays.
    if (!_sceneObject_ || !IsPositive(scale) || !IsPositive(outer)) return;
    // A world scale of 6 below a parent of scale 2 is stored as 3.
    _sceneObject_->SetScale({scale.x / outer.x, scale.y / outer.y, scale.z / outer.z});
}

// Taking away the placed origin leaves the direction without the shift. Its length still carries
// the object's scale, so it need not be 1.
Vec3 SceneObjectWrapper::GetRight() const { return TransformPoint({1, 0}) - TransformPoint({}); }
Vec3 SceneObjectWrapper::GetUp() const { return TransformPoint({0, 1}) - TransformPoint({}); }

Vec3 SceneObjectWrapper::TransformPoint(Vec3 point) const {
    return _sceneObject_ ? _sceneObject_->ToWorld().Apply(point) : Vec3();
}

Vec3 SceneObjectWrapper::InverseTransformPoint(Vec3 point) const {
    return _sceneObject_ ? _sceneObject_->ToWorld().ApplyInverse(point) : Vec3();
}

Vec3 SceneObjectWrapper::TransformVector(Vec3 direction) const {
    return TransformPoint(direction) - TransformPoint({});
}

Vec3 SceneObjectWrapper::InverseTransformVector(Vec3 direction) const {
    return InverseTransformPoint(direction) - InverseTransformPoint({});
}

SceneObject* SceneObjectWrapper::GetParent() const {
    return _sceneObject_ ? _sceneObject_->Parent() : nullptr;
}
int SceneObjectWrapper::GetChildCount() const { return _sceneObject_ ? int(_sceneObject_->ChildCount()) : 0; }

void SceneObjectWrapper::SetParent(SceneObject* parent, bool keepWorldPlace) {
    if (!_sceneObject_) return;
    _sceneObject_->SetParent(parent, keepWorldPlace);
    if (keepWorldPlace) return;
    // Place and turn are cleared for the new parent, but the scale is left as it was.
    _sceneObject_->SetLocalPosition({});
    _sceneObject_->SetTurn(0);
}

void SceneObjectWrapper::SetParent(const SceneObjectWrapper* parent, bool keepWorldPlace) {
    SetParent(parent ? parent->GetSceneObject() : nullptr, keepWorldPlace);
}

void SceneObjectWrapper::AttachChild(SceneObject* child, Vec3 position, float degrees, Vec3 scale) {
    if (!child || !_sceneObject_) return;
    child->SetParent(_sceneObject_.Get(), false);
    // These values count from the new parent, so they come after the change of parent.
    child->SetLocalPosition(position);
    child->SetTurn(degrees);
    child->SetScale(scale);
}

void SceneObjectWrapper::AttachChild(SceneObjectWrapper& child, Vec3 position, float degrees, Vec3 scale) {
    if (!_sceneObject_) return;
    child.SetParent(this, false);
    child.SetPosition(position, Space::Self);
    child.SetRotation(degrees, Space::Self);
    // Goes through the wrapper's own check, so a scale that isn't positive leaves the child's as
    // it was.
    child.SetScale(scale, Space::Self);
}

// Frees the child from whatever parent it has; this wrapper's own object is not consulted.
void SceneObjectWrapper::DetachChild(SceneObject* child) {
    if (child) child->SetParent(nullptr);
}
