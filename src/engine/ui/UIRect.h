#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/Geometry.h"

// A rectangle on a canvas. Its anchors are points of the parent's rectangle, as shares from 0 to 1; where
// both are equal the size stays, where they differ it stretches along.
class UIRect : public Component {
public:
    Vec2 AnchorMin() const { return anchorMin_; }
    Vec2 AnchorMax() const { return anchorMax_; }
    Vec2 Pivot() const { return pivot_; }          // The point of itself that its place means.
    Vec2 Anchored() const { return anchored_; }    // The pivot's place, from the anchors.
    Vec2 SizeDelta() const { return sizeDelta_; }  // Its size beyond the distance of its anchors.
    void SetAnchors(Vec2 min, Vec2 max);
    void SetPivot(Vec2 pivot);
    void SetAnchored(Vec2 place);
    void SetSizeDelta(Vec2 size);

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
    Vec2 LocalPlace() const;
    void SetLocalPlace(Vec2 place);
    Vec2 ParentSize() const;
    Vec2 AnchorPoint() const;

    Vec2 anchorMin_{0.5f, 0.5f}, anchorMax_{0.5f, 0.5f}, pivot_{0.5f, 0.5f};
    Vec2 anchored_, sizeDelta_{100, 100};
};
