#pragma once

#include <cairo.h>

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace packer {

// A picture in the making: the packer draws, lays one over the other and recolours before anything becomes
// part of an atlas. Its pixels are Cairo's: premultiplied, alpha in the highest byte.
class Picture {
public:
    Picture(int width, int height);
    // A WebP file's picture; empty when it is none.
    static Picture FromWebP(const std::string& file);

    int Width() const { return cairo_image_surface_get_width(surface_.get()); }
    int Height() const { return cairo_image_surface_get_height(surface_.get()); }
    bool IsEmpty() const { return Width() == 0; }
    std::uint32_t* Row(int y) const;
    cairo_surface_t* Surface() const { return surface_.get(); }

    // Lays another picture over this one, stretched to this rectangle.
    void Lay(const Picture& other, double x, double y, double width, double height);
    // Turns the hues between two others, in degrees, as if the thing had been made in another colour. Near
    // the two limits it turns less, so that no edge shows.
    void TurnHues(double from, double to, double turn);
    // Cuts off its corners, as far as a circle of this radius leaves them.
    void RoundCorners(double radius);
    // Lays a soft shadow below it, as if it hung before a wall: so many pixels further down, as soft as deep.
    void CastShadow(int down);
    std::string ToPng() const;

private:
    std::shared_ptr<cairo_surface_t> surface_;
};

// Finished pixels, as files hold them: straight alpha, red in the lowest byte.
struct Page {
    int width = 0, height = 0;
    std::vector<std::uint32_t> pixels;

    Page() = default;
    Page(int width, int height) : width(width), height(height), pixels(std::size_t(width) * height) {}
    std::uint32_t& At(int x, int y) { return pixels[std::size_t(y) * width + x]; }
    const std::uint32_t& At(int x, int y) const { return pixels[std::size_t(y) * width + x]; }
    // A WebP file with the same look, a third of a PNG file's size, and as quick to decode. Colours of empty
    // pixels are kept.
    std::string ToWebP() const;
};

}  // namespace packer
