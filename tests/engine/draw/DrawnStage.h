#pragma once

#include <string>

#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Sprite.h"
#include "engine/objects/ObjectWorld.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UIRect.h"
#include "support/World.h"

// A small picture without a window, in which a canvas unit is a pixel, and an atlas that tests fill with
// plainly coloured fields.
class DrawnStage : public WorldTest {
protected:
    static constexpr int width = 200, height = 100;

    explicit DrawnStage(Renderer::Target target = Renderer::Target::Memory) {
        Renderer::Choose(target, width, height);
        Renderer::Open();
        camera = &SceneObject::Make("Camera").Add<Camera>();
        camera->size = height / 200.0f;
        SceneObject& top = SceneObject::Make("Canvas");
        top.Add<Canvas>().reference = {width, height};
        top.Get<Canvas>()->Fit();
        canvas = &top;
    }
    ~DrawnStage() override {
        ObjectWorld::Instance().Clear();
        Atlases::SetMissingHandler(nullptr);
        for (const auto& [path, file] : files) Atlases::Unload(path.substr(path.find('/') + 1));
        Renderer::Close();
    }

    // A rectangle on the canvas, by its lower left corner in the picture.
    SceneObject& Place(const std::string& name, Rect where, SceneObject* parent = nullptr) {
        SceneObject& object = SceneObject::Make(name, parent ? parent : canvas);
        auto& rectangle = object.Add<UIRect>();
        rectangle.SetSize(where.Size());
        object.SetPosition(camera->ToWorld(where.Center(), 0));
        return object;
    }

    // An atlas of one page, coloured by a function of the pixel, from the upper left corner.
    template <class F>
    void MakeAtlas(const std::string& name, int size, const F& colourAt, const std::string& sprites) {
        Pixels page{size, size, {}};
        for (int y = 0; y < size; ++y)
            for (int x = 0; x < size; ++x) {
                const Colour colour = colourAt(x, y);
                for (float share : {colour.r, colour.g, colour.b, colour.a})
                    page.rgba.push_back(std::uint8_t(share * 255));
            }
        files["Atlases/" + name] = "{\"pages\": [\"" + name + ".png\"], \"sprites\": {" + sprites + "}}";
        files["Atlases/" + name + ".png"] = page.ToPng();
    }

    void Draw() {
        Renderer::Draw();
        picture = Renderer::Picture();
    }
    // The colour at a pixel of the last picture, from the lower left corner, as "rrggbb".
    std::string At(int x, int y) const {
        const auto* p = &picture.rgba[std::size_t((height - 1 - y) * width + x) * 4];
        char text[7];
        std::snprintf(text, sizeof text, "%02x%02x%02x", p[0], p[1], p[2]);
        return text;
    }

    Camera* camera;
    SceneObject* canvas;
    Pixels picture;
};
