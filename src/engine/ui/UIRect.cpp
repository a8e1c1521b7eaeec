/*
 * Works out a rectangle's size and place from its anchors, pivot, offset and size delta, on demand
 * and from the parent's rectangle, so no result is stored here. Size feeds Area, and the parent's
 * Area feeds AnchorPoint, from which the local place is measured. The setters of single parts copy
 * the shape, change it and hand it to SetShape, which tells the owner unless nothing changed.
 */
#include "engine/ui/UIRect.h"

#include <algorithm>

#include "engine/objects/SceneObject.h"

namespace {

REGISTER_COMPONENT(UIRect);

Vec2 Times(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }

}  // namespace

void UIRect::Created() {
    SceneObject& owner = Owner();
    // A second UIRect on the same object leaves the first in charge, and Destroyed ignores it
    // likewise.
    if (owner.rectangle_) return;
    owner.rectangle_ = this;
    // The place the object had becomes the offset from the anchors, so it doesn't jump.
    SetLocalPlace(owner.position_.XY());
    owner.PlaceChanged();
}

void UIRect::Destroyed() {
    SceneObject& owner = Owner();
    if (owner.rectangle_ != this) return;
    owner.position_ = owner.LocalPosition();
    owner.rectangle_ = nullptr;
}

void UIRect::SetShape(const Shape& shape) {
    if (shape == shape_) return;
    shape_ = shape;
    Owner().PlaceChanged();
}

void UIRect::SetAnchors(Vec2 min, Vec2 max) {
    Shape shape = shape_;
    shape.anchorMin = min;
    shape.anchorMax = max;
    SetShape(shape);
}

void UIRect::SetPivot(Vec2 pivot) {
    Shape shape = shape_;
    shape.pivot = pivot;
    SetShape(shape);
}

void UIRect::SetAnchored(Vec2 place) {
    Shape shape = shape_;
    shape.anchored = place;
    SetShape(shape);
}

void UIRect::SetSizeDelta(Vec2 size) {
    Shape shape = shape_;
    shape.sizeDelta = size;
    SetShape(shape);
}

Vec2 UIRect::Size() const {
    const Vec2 stretch = shape_.anchorMax - shape_.anchorMin;
    // Anchors at 0 and 1 in a parent 800 wide, with a delta of -20, give 780. With equal anchors
    // the parent isn't asked.
    return stretch == Vec2() ? shape_.sizeDelta : shape_.sizeDelta + Times(stretch, ParentSize());
}

void UIRect::SetSize(Vec2 size) {
    // Undoes the sum in Size: for 780 in that parent the delta becomes -20.
    SetSizeDelta(size - Times(shape_.anchorMax - shape_.anchorMin, ParentSize()));
}

Rect UIRect::Area() const {
    const Vec2 size = Size();
    return {-shape_.pivot.x * size.x, -shape_.pivot.y * size.y, size.x, size.y};
}

Rect UIRect::WorldArea() const {
    const Rect area = Area();
    const Placement& place = Owner().ToWorld();
    const Vec3 corners[] = {place.Apply({area.x, area.y}), place.Apply({area.Right(), area.y}),
                            place.Apply({area.x, area.Top()}), place.Apply({area.Right(), area.Top()})};
    // A turned rectangle has its extremes at any of the corners, so all four are compared.
    const auto [left, right] = std::ranges::minmax(corners, {}, &Vec3::x);
    const auto [low, high] = std::ranges::minmax(corners, {}, &Vec3::y);
    return {left.x, low.y, right.x - left.x, high.y - low.y};
}

Vec2 UIRect::LocalPlace() const { return AnchorPoint() + shape_.anchored; }
// Doesn't report the change; the caller calls PlaceChanged, as Created does.
void UIRect::SetLocalPlace(Vec2 place) { shape_.anchored = place - AnchorPoint(); }

Vec2 UIRect::ParentSize() const {
    const SceneObject* parent = Owner().Parent();
    return parent && parent->Rectangle() ? parent->Rectangle()->Size() : Vec2();
}

// The point between the anchors that the pivot is measured from, in the parent's own units.
Vec2 UIRect::AnchorPoint() const {
    const SceneObject* parent = Owner().Parent();
    if (!parent || !parent->Rectangle()) return {};
    const Rect area = parent->Rectangle()->Area();
    // Anchors at 0.25 and 0.75 with a pivot of 0 give 0.25; in a parent reaching from -400 to 400
    // that is -200.
    const Vec2 share = shape_.anchorMin + Times(shape_.anchorMax - shape_.anchorMin, shape_.pivot);
    return Vec2{area.x, area.y} + Times(share, area.Size());
}
