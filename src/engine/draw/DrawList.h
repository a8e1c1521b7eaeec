#pragma once

#include <vector>

#include "engine/objects/Geometry.h"

class Camera;
class Drawing;
class Graphic;
class SceneObject;
class ScreenPainter;

// Everything on stage that can be seen now, in drawing order. It is made anew for each picture and each
// touch, and lives no longer: it holds plain pointers.
class DrawList {
public:
    struct Item {
        Graphic* graphic;
        int layer;
        int order;
        float depth;
        float alpha;                // What the canvas groups above leave of it.
        int mask;                   // The nearest one above, or -1.
        int place;                  // In the tree.
        const SceneObject* canvas;  // The top one above it, or none.
    };

    DrawList();
    ~DrawList();
    DrawList(const DrawList&) = delete;
    const std::vector<Item>& Items() const { return items_; }
    // Adds what this camera sees to a picture of this size.
    void Draw(const Camera& camera, Vec2 size, Drawing& drawing) const;

private:
    // What a branch of the tree hands down.
    struct Branch {
        int order = 0, mask = -1;
        float alpha = 1;
        const SceneObject* canvas = nullptr;
    };
    // A rectangle that cuts what lies below it, together with those above it.
    struct Mask {
        std::vector<Vec2> corners;  // In the world.
        int outer;
    };

    void Add(const SceneObject& object, Branch branch);
    void Paint(const Item& item, ScreenPainter& painter) const;

    std::vector<Item> items_;
    std::vector<Mask> masks_;
};
