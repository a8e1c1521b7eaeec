// Pictures that cameras take, and things that are drawn as a whole.

#include <memory>

#include "assets/spare/Unit.h"
#include "debug/exhibits/Exhibit.h"
#include "engine/draw/Camera.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/UIRect.h"
#include "home/view/spare/SceneRenderer.h"
#include "util/CameraManager.h"

namespace {

using Tapped = Exhibit::Tapped;

// One more that looks where the scene's own does, for as long as somebody has it.
std::shared_ptr<Camera> SecondCamera() {
    Camera& camera = CameraManager::CreateCamera("Exhibit");
    camera.SetEnabled(false);
    // If there is no main camera, the new one keeps the values it was made with.
    if (const Camera* main = CameraManager::MainCamera()) {
        camera.size = main->size;
        camera.sees = main->sees;
        camera.depth = main->depth;
        camera.Owner().SetPosition(main->Owner().Position());
    }
    // The last holder doesn't delete the camera but gives it back to the CameraManager. The
    // deleter goes by a Ref instead of its bare pointer, as the camera belongs to the scene and
    // may be gone before.
    return {&camera, [own = Ref<Camera>(&camera)](Camera*) { CameraManager::DestroyCamera(own.Get()); }};
}

Image& Screen(SceneObject& place) {
    SceneObject& screen = SceneObject::Make("Screen", &place);
    auto& rectangle = screen.Add<UIRect>();
    // This leaves 30 units of the place's width and 20 of its height free.
    rectangle.SetSize({270, 150});
    rectangle.SetAnchored({0, 0});
    auto& image = screen.Add<Image>();
    // Otherwise the picture would catch the taps that are meant for the place.
    image.catchesTouch = false;
    return image;
}

Tapped LivePicture(SceneObject& place) {
    const auto camera = SecondCamera();
    const auto renderer = std::make_shared<SceneRenderer>("exhibit", *camera, Screen(place));
    renderer->Render(0);
    // The renderer was given the camera by reference, so the tap holds both. Without its share the
    // camera would be destroyed as soon as this function returns.
    return [camera, renderer] { renderer->Render(5); };
}

Tapped FrozenPicture(SceneObject& place) {
    const auto camera = SecondCamera();
    const auto renderer = std::make_shared<SceneRenderer2>(*camera, Screen(place));
    renderer->Render(0);
    return [camera, renderer] { renderer->Render(0.5f); };
}

// Each tap changes it: hidden, with a hole, as it was.
Tapped WholeUnit(SceneObject& place) {
    const auto unit = std::make_shared<Unit>();
    unit->Load("Debug/Diamond", {});
    unit->GetNode()->SetParent(&place, false);
    unit->GetNode()->SetPosition(place.Rectangle()->Area().Center(), Space::Self);
    // The count is shared, so that copies of this function go on counting together.
    return [unit, taps = std::make_shared<int>(0)] {
        RendererWrapper& looks = unit->Renderers;
        // The count gives 1, 2, 0 and then 1 again. At 1 the unit is hidden and its material
        // reset, at 2 it is back with the hole, and at 0 it is visible with its own material.
        const int tap = ++*taps % 3;
        looks.SetVisible(tap != 1);
        if (tap != 2) return looks.ResetMaterial();
        // The material comes first, as the property is meant for this one.
        looks.SetMaterial("RoundHole");
        looks.SetMaterialProperty("_Silder", {12, 0, 0, 0});
    };
}

const Exhibit exhibits[] = {
    {"What a camera sees", LivePicture},
    {"What a camera has seen", FrozenPicture},
    {"Changed as a whole", WholeUnit},
};

}  // namespace
