#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/Geometry.h"

// Makes room for an interface. The top canvas of a tree fills what its camera sees, scaled so that the
// reference size fits whole; what the window has beyond that is room for anchors. Canvases further down only
// bring a drawing order of their own.
class Canvas : public Component {
public:
    Vec2 reference{1365, 768};
    bool ownOrder = false;  // For canvases below another one.
    int order = 0;
    FIELDS(Canvas, reference, ownOrder, order)

    void Created() override;
    void LateFrame() override;  // Follows the window's shape.
    void Fit();

    // The camera that shows it, and its top canvas.
    class Camera* ShownBy() const;
    static Canvas* TopOf(const SceneObject& object);

private:
    Rect fittedView_;
    Vec2 fittedReference_;
};

// A transparency for a whole branch of an interface, and whether it can be touched at all.
class CanvasGroup : public Component {
public:
    float alpha = 1;
    bool catchesTouch = true;
    bool interactable = true;
    FIELDS(CanvasGroup, alpha, catchesTouch, interactable)
};

// Points between the screen's pixels and the own units of a rectangle.
Vec2 ScreenToLocal(const SceneObject& rectangle, Vec2 screen);
Vec2 LocalToScreen(const SceneObject& rectangle, Vec2 local);
