#pragma once

#include "engine/ui/UIRect.h"

// Corners, sides and middle of a parent, to which a rectangle can be tied.
enum class AnchorType {
    BOTTOM = 1,
    RIGHT_TOP,
    LEFT,
    LEFT_TOP,
    MIDDLE,
    RIGHT_BOTTOM,
    RIGHT,
    LEFT_BOTTOM,
    TOP
};

// Lays out the rectangles of an interface from code.
class RectTransformExtension {
public:
    // Takes over everything that says where the other one lies and how large it is.
    static void CopyPositionFrom(UIRect& to, const UIRect& from);
    // Ties both anchors to one point; its distance to that point stays.
    static void SetRectTransformAnchor(UIRect& rect, AnchorType anchorType);
    static void SetLocalPositionZ(SceneObject& object, float z);

    // To the middle of its parent, in its own size.
    static void MoveOrigin(UIRect& rect);
    // Fills its parent.
    static void SetFullRect(UIRect& rect);
    // Lays it inside its parent, so far from the corner or side; in the middle there is no margin.
    static void SetMargin(UIRect& rect, AnchorType type, Vec2 margin);
    // Lays it there and ties it to that point; MIDDLE changes nothing.
    static void SetAnchorWithMargin(UIRect& rect, AnchorType type, Vec2 margin);
    static void SetAnchorWithMarginAndSize(UIRect& rect, AnchorType type, Vec2 margin, Vec2 size);
    // Lays one of its corners, or the middle of a side, on a point of its parent.
    static void SetCornerPosition(UIRect& rect, AnchorType corner, Vec2 newPos);
    // Turns about this point of itself, and is tied to the same point of its parent.
    static void SetPivotAndAnchors(UIRect& rect, Vec2 point);
    static void ReSetSize(UIRect& rect, Vec2 size) { rect.SetSize(size); }
};
