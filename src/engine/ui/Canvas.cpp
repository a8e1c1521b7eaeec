/*
 * Fits the top canvas of a tree to the view of its camera and converts points between screen and
 * rectangles. `Fit` runs on creation and again late in each frame, but changes something only when
 * the view or the reference size has changed. Canvases below the top one are left alone, and the
 * camera is found by the top one's layer.
 */
#include "engine/ui/Canvas.h"

#include <algorithm>

#include "engine/draw/Camera.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/UIRect.h"

namespace {

REGISTER_COMPONENT(Canvas);
REGISTER_COMPONENT(CanvasGroup);

// What the camera will see that isn't there yet: interfaces are often created before it.
Rect UsualView() {
    constexpr float height = 7.68f;
    const Vec2 screen = Screen::Size();
    const float width = height * screen.x / screen.y;
    return {-width / 2, -height / 2, width, height};
}

const Camera* CameraOf(const SceneObject& object) {
    const Canvas* canvas = Canvas::TopOf(object);
    return canvas ? canvas->ShownBy() : Camera::For(object.layer);
}

}  // namespace

void Canvas::Created() {
    // Comes before `Fit`, which uses the rectangle without a check.
    Owner().GetOrAdd<UIRect>();
    Fit();
}

void Canvas::LateFrame() { Fit(); }

void Canvas::Fit() {
    if (TopOf(Owner()) != this) return;
    const Camera* camera = ShownBy();
    const Rect view = camera ? camera->View() : UsualView();
    if (view == fittedView_ && reference == fittedReference_) return;
    fittedView_ = view;
    fittedReference_ = reference;

    // The smaller ratio lets the whole reference fit. A view of 20 by 7.68 with 1365 by 768 gives
    // scale 0.01 and a rectangle of 2000 by 768.
    const float scale = std::min(view.width / reference.x, view.height / reference.y);
    Owner().SetScale(scale);
    Owner().Get<UIRect>()->SetSize(view.Size() / scale);
    Owner().SetPosition({view.Center(), Owner().Position().z});
}

Camera* Canvas::ShownBy() const {
    const Canvas* top = TopOf(Owner());
    return Camera::For(top->Owner().layer);
}

Canvas* Canvas::TopOf(const SceneObject& object) {
    Canvas* top = nullptr;
    // Goes on to the root, so the outermost canvas wins; null if there is none.
    for (const SceneObject* each = &object; each; each = each->Parent())
        if (auto* canvas = each->Get<Canvas>()) top = canvas;
    return top;
}

Vec2 ScreenToLocal(const SceneObject& rectangle, Vec2 screen) {
    const Camera* camera = CameraOf(rectangle);
    if (!camera) return {};
    const Vec3 world = camera->ToWorld(screen, rectangle.Position().z);
    return rectangle.ToWorld().ApplyInverse(world).XY();
}

Vec2 LocalToScreen(const SceneObject& rectangle, Vec2 local) {
    const Camera* camera = CameraOf(rectangle);
    return camera ? camera->ToScreen(rectangle.ToWorld().Apply(local)) : Vec2();
}
