#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/Graphic.h"
#include "engine/objects/Component.h"

class Texture;

// Looks at the stage from the front, without perspective. Cameras draw in the order of their `depth`, each
// the layers of its `sees`, and a smaller z lies in front. 100 pixels of the reference picture are one unit.
class Camera : public Component {
public:
    float size = 3.84f;             // Half the height that it sees, in units.
    int depth = 0;                  // Cameras with a higher number draw over the others.
    std::vector<std::string> sees;  // Names of layers; empty: all.
    Colour background{0, 0, 0, 0};  // Fills the picture first, unless transparent.
    FIELDS(Camera, size, depth, sees, background)

    // Pixels of the window from its lower left corner, and points of the stage.
    Vec2 ToScreen(Vec3 world) const;
    Vec3 ToWorld(Vec2 screen, float z = 0) const;
    // The part of the stage that it sees.
    Rect View() const;
    bool Sees(int layer) const;
    // Leads from the world into a picture of this size, whose y points down.
    Placement ToPicture(Vec2 size) const;

    // Draws what it sees now into a new texture of this size, without waiting for the next frame. None in a
    // run that draws nothing.
    std::shared_ptr<Texture> Snapshot(int width, int height) const;

    // The camera that sees this layer and draws last, or none.
    static Camera* For(int layer);
    // All running cameras in the order in which they draw.
    static std::vector<Camera*> All();
    // What they show now, in drawing order: the last one lies on top. Touches ask from behind.
    struct Seen {
        const Camera* camera;
        Graphic* graphic;
    };
    static std::vector<Seen> Visible();

    void Shown() override;
    void Hidden() override;
};

// Layers have a number on objects and a name in files.
namespace Layers {
int Number(std::string_view name);  // Makes a new one for a new name; "Default" is 0, "UI" 5.
}

// The window's picture, whatever stands behind it: a display, or a plain file.
namespace Screen {
Vec2 Size();  // In pixels.
}
