#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/Geometry.h"

// A rectangle on a canvas. Its anchors are points of the parent's rectangle, as shares from 0 to 1; where
// both are equal the size stays, where they differ it stretches along.
class UIRect : public Component {
public:
    struct Shape {
        Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f};
        Vec2 pivot{0.5f, 0.5f};    // The point of itself that its place means.
        Vec2 anchored;             // The pivot's place, from the anchors.
        Vec2 sizeDelta{100, 100};  // Its size beyond the distance of its anchors.
        bool operator==(const Shape&) const = default;
    };

    Vec2 AnchorMin() const { return shape_.anchorMin; }
    Vec2 AnchorMax() const { return shape_.anchorMax; }
    Vec2 Pivot() const { return shape_.pivot; }
    Vec2 Anchored() const { return shape_.anchored; }
    Vec2 SizeDelta() const { return shape_.sizeDelta; }
    void SetAnchors(Vec2 min, Vec2 max);
    void SetPivot(Vec2 pivot);
    void SetAnchored(Vec2 place);
    void SetSizeDelta(Vec2 size);
    // All of it at once.
    const Shape& GetShape() const { return shape_; }
    void SetShape(const Shape& shape);

    // Its real size, and its rectangle around the pivot, in its own units.
    Vec2 Size() const;
    void SetSize(Vec2 size);
    Rect Area() const;
    // Its rectangle in the world, upright.
    Rect WorldArea() const;

    void Created() override;
    void Destroyed() override;

private:
    friend class SceneObject;
    friend class Blueprint;
    Vec2 LocalPlace() const;
    void SetLocalPlace(Vec2 place);
    Vec2 ParentSize() const;
    Vec2 AnchorPoint() const;

    Shape shape_;
};
