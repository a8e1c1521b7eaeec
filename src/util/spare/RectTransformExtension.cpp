/*
 * Places rectangles by anchors, pivot, size and local position. PointOf turns an AnchorType into
 * shares of the parent, and the other methods work out each axis from them. SetMargin only moves
 * the rectangle, while the SetAnchorWithMargin methods also change its anchors.
 */
#include "util/spare/RectTransformExtension.h"

#include <optional>

#include "engine/objects/SceneObject.h"

namespace {

// As shares of the parent; none for a number that means no place.
std::optional<Vec2> PointOf(AnchorType type) {
    // Shares count from the left and from the bottom, so the top is y = 1.
    switch (type) {
        case AnchorType::LEFT_TOP:
            return Vec2{0, 1};
        case AnchorType::TOP:
            return Vec2{0.5f, 1};
        case AnchorType::RIGHT_TOP:
            return Vec2{1, 1};
        case AnchorType::LEFT:
            return Vec2{0, 0.5f};
        case AnchorType::MIDDLE:
            return Vec2{0.5f, 0.5f};
        case AnchorType::RIGHT:
            return Vec2{1, 0.5f};
        case AnchorType::LEFT_BOTTOM:
            return Vec2{0, 0};
        case AnchorType::BOTTOM:
            return Vec2{0.5f, 0};
        case AnchorType::RIGHT_BOTTOM:
            return Vec2{1, 0};
    }
    return {};
}

// Along one axis, how far from the middle something lies that keeps a margin to a side: 0, 1, or 0.5 for
// none.
float FromMiddle(float side, float margin, float size, float parentSize) {
    // With side 1, margin 10, size 100 and parent 500 this gives 190: the far edge lies at 240 of
    // 250, which leaves 10. Side 0 gives -190, and 0.5 makes the whole product 0.
    return (2 * side - 1) * ((parentSize - size) / 2 - margin);
}

// Ties one axis of a rectangle to a side of its parent. In the middle it stays as it is.
void Tie(float side, float margin, float size, float pivot, float& min, float& max, float& delta,
         float& anchored) {
    // TOP, for example, ties only the vertical axis; the horizontal one keeps its anchors and
    // size.
    if (side == 0.5f) return;
    min = max = side;
    // Both anchors are one point now, so the size delta is the whole size.
    delta = size;
    // The position is that of the pivot: margin 10, size 100 and pivot 0.5 give 60 at side 0, and
    // -60 at side 1.
    anchored = side == 0 ? margin + size * pivot : -margin - size * (1 - pivot);
}

}  // namespace

void RectTransformExtension::CopyPositionFrom(UIRect& to, const UIRect& from) {
    to.SetShape(from.GetShape());
    // The depth is not part of the shape, so it is copied on its own.
    SetLocalPositionZ(to.Owner(), from.Owner().LocalPosition().z);
}

void RectTransformExtension::SetRectTransformAnchor(UIRect& rect, AnchorType anchorType) {
    if (const auto point = PointOf(anchorType)) rect.SetAnchors(*point, *point);
}

void RectTransformExtension::SetLocalPositionZ(SceneObject& object, float z) {
    const Vec3 position = object.LocalPosition();
    object.SetLocalPosition({position.x, position.y, z});
}

void RectTransformExtension::MoveOrigin(UIRect& rect) {
    SetRectTransformAnchor(rect, AnchorType::MIDDLE);
    rect.SetPivot({0.5f, 0.5f});
    rect.Owner().SetLocalPosition({});
    rect.Owner().SetScale(1);
}

void RectTransformExtension::SetFullRect(UIRect& rect) {
    // The anchors span the whole parent, so a size delta of 0 means exactly its size, also when
    // the parent changes.
    rect.SetShape({.anchorMin = {0, 0}, .anchorMax = {1, 1}, .sizeDelta = {0, 0}});
    SetLocalPositionZ(rect.Owner(), 0);
    rect.Owner().SetScale(1);
}

void RectTransformExtension::SetMargin(UIRect& rect, AnchorType type, Vec2 margin) {
    const SceneObject* parent = rect.Owner().Parent();
    const auto side = PointOf(type);
    // Without a parent that has a rectangle there is no room to measure, and nothing moves.
    if (!parent || !parent->Rectangle() || !side) return;
    const Vec2 size = rect.Size(), room = parent->Rectangle()->Size();
    rect.Owner().SetLocalPosition(
        {FromMiddle(side->x, margin.x, size.x, room.x), FromMiddle(side->y, margin.y, size.y, room.y)});
}

void RectTransformExtension::SetAnchorWithMargin(UIRect& rect, AnchorType type, Vec2 margin) {
    SetAnchorWithMarginAndSize(rect, type, margin, rect.Size());
}

void RectTransformExtension::SetAnchorWithMarginAndSize(UIRect& rect, AnchorType type, Vec2 margin,
                                                        Vec2 size) {
    const auto side = PointOf(type);
    if (!side) return;
    UIRect::Shape shape = rect.GetShape();
    // These names refer to the members of shape in the order of their declaration, so Tie writes
    // straight into it. Changing that order in UIRect::Shape would mix them up.
    auto& [min, max, pivot, anchored, delta] = shape;
    Tie(side->x, margin.x, size.x, pivot.x, min.x, max.x, delta.x, anchored.x);
    Tie(side->y, margin.y, size.y, pivot.y, min.y, max.y, delta.y, anchored.y);
    rect.SetShape(shape);
}

void RectTransformExtension::SetCornerPosition(UIRect& rect, AnchorType corner, Vec2 newPos) {
    const auto point = PointOf(corner);
    if (!point) return;
    const Vec2 fromPivot = *point - rect.GetShape().pivot, size = rect.Size();
    // For RIGHT_TOP with pivot 0.5, 0.5 and size 100, 40, the corner lies 50, 20 from the pivot.
    // To bring it to 200, 100 the pivot goes to 150, 80.
    const Vec2 place = newPos - Vec2{fromPivot.x * size.x, fromPivot.y * size.y};
    rect.Owner().SetLocalPosition({place, rect.Owner().LocalPosition().z});
}

void RectTransformExtension::SetPivotAndAnchors(UIRect& rect, Vec2 point) {
    rect.SetPivot(point);
    rect.SetAnchors(point, point);
}
