#pragma once

#include <cstdint>
#include <future>
#include <memory>
#include <string>
#include <vector>

struct SDL_Texture;

// Pixels on their way to the screen: 8 bits each of red, green, blue and alpha, not premultiplied, from the
// upper left corner.
struct Pixels {
    int width = 0, height = 0;
    std::vector<std::uint8_t> rgba;

    bool IsEmpty() const { return rgba.empty(); }
    // The picture as the bytes of a JPEG or a PNG file; empty, with an error line, when that fails.
    std::string ToJpeg(int quality = 90) const;
    std::string ToPng(bool withAlpha = true) const;
};

// A picture that can be drawn. Its pixels may still be decoded by another thread when it is made; its size is
// known at once. They go to the graphics card when it is first drawn, and are freed here then. A run that
// draws nothing neither decodes nor uploads it.
class Texture {
public:
    static std::shared_ptr<Texture> Make(Pixels pixels);
    // A PNG, WebP or JPEG file's bytes; none when they are anything else, or a picture with more pixels. The
    // decoding is left to another thread.
    static std::shared_ptr<Texture> Decode(std::string file, std::size_t mostPixels = 1 << 24);
    Texture(int width, int height, std::future<Pixels> pixels);
    ~Texture();

    int Width() const { return width_; }
    int Height() const { return height_; }
    // Whether it can be drawn without waiting for another thread.
    bool IsReady() const;
    // Reads the pixels back, of snapshots too. Empty when there are none.
    Pixels Read() const;
    // For drawing, waited for when another thread still decodes it. None when it has no pixels.
    SDL_Texture* OnScreen();

private:
    void Upload();

    int width_, height_;
    mutable std::shared_future<Pixels> pixels_;
    SDL_Texture* onScreen_ = nullptr;
    int renderer_ = 0;  // The renderer that holds it, counted from 1.
};
