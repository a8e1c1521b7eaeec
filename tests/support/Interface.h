#pragma once

#include <string>

#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/objects/ObjectWorld.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Touch.h"
#include "engine/ui/UIRect.h"
#include "support/World.h"

// A canvas of 1000 x 500 units in a window of as many pixels, with its lower left corner at 0, 0.
class InterfaceTest : public WorldTest {
protected:
    InterfaceTest() {
        Resize(1000, 500);
        SceneObject::Make("Camera").Add<Camera>().size = 2.5f;
        root.Add<Canvas>().reference = {1000, 500};
        root.Get<Canvas>()->Fit();
    }
    ~InterfaceTest() override {
        Touch::CancelAll();
        Touch::Update();
        ObjectWorld::Instance().Clear();
        Touch::Update();
    }

    static void Resize(int width, int height) { Renderer::Choose(Renderer::Target::Nothing, width, height); }

    // A plain picture that fills this part of the canvas, whatever it lies below.
    static SceneObject& Box(const std::string& name, SceneObject& parent, Rect area) {
        SceneObject& box = SceneObject::Make(name, &parent);
        box.Add<UIRect>().SetSize(area.Size());
        box.Add<Image>();
        const Vec2 corner = area.Center() - Vec2{500, 250};
        box.SetPosition({corner / 100, 0});
        return box;
    }

    SceneObject& root = SceneObject::Make("Root");
};
