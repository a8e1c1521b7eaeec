#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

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
// known at once. A run that draws nothing neither decodes nor uploads it.
class Texture {
public:
    virtual ~Texture() = default;
    virtual int Width() const = 0;
    virtual int Height() const = 0;

    static std::shared_ptr<Texture> Make(Pixels pixels);
    // A PNG, WebP or JPEG file's bytes; none when they are anything else, or a picture with more pixels. The
    // decoding is left to another thread.
    static std::shared_ptr<Texture> Decode(std::string file, std::size_t mostPixels = 1 << 24);
    // Whether it can be drawn without waiting for another thread.
    virtual bool IsReady() const = 0;
    // Reads the pixels back, of snapshots too. Empty when there are none.
    virtual Pixels Read() const = 0;
};
