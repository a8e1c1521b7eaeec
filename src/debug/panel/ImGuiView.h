#pragma once

#include <functional>

#include "engine/draw/Graphic.h"

struct ImGuiContext;
class Texture;

// Dear ImGui on the game's own stage: its triangles go the way of all pictures, and fingers and letters come
// as for any widget. Its coordinates are the pixels of the window, from the upper left corner.
class ImGuiView : public Graphic {
public:
    // Makes one below this canvas. `draw` is called once a frame, between ImGui's own begin and end;
    // `letters` are those that it writes with, besides those of Europe.
    static ImGuiView& Make(SceneObject& canvas, const std::string& letters, std::function<void()> draw);
    // Draws a part that may fail, such as a value that the game hasn't got now. The log says so, and whatever
    // the part has begun is ended: the rest can be seen all the same.
    static void Guard(const std::string& name, const std::function<void()>& draw);

    void Frame() override;
    void Paint(Painter& painter) override;
    Rect Bounds() const override;
    bool Covers(Vec2 point) const override;
    void Destroyed() override;

private:
    void LoadLetters(const std::string& letters);
    float UnitsPerPixel() const;

    std::function<void()> draw_;
    ImGuiContext* context_ = nullptr;
    std::shared_ptr<Texture> letters_;
};
