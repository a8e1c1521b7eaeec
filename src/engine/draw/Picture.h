#pragma once

#include <future>
#include <string>

#include "engine/draw/Texture.h"

struct SDL_Texture;

// The one kind of texture there is: pixels that go to the graphics card when they are first drawn, and are
// freed here then.
class Picture final : public Texture {
public:
    explicit Picture(Pixels pixels);
    Picture(int width, int height, std::future<Pixels> pixels);
    ~Picture() override;

    int Width() const override { return width_; }
    int Height() const override { return height_; }
    bool IsReady() const override;
    Pixels Read() const override;

    // For drawing, waited for when another thread still decodes it. None when it has no pixels.
    SDL_Texture* OnScreen();

private:
    void Upload();

    int width_, height_;
    mutable std::shared_future<Pixels> pixels_;
    SDL_Texture* onScreen_ = nullptr;
    int renderer_ = 0;  // The renderer that holds it, counted from 1.
};
