/*
 * Has the camera draw into a texture of the window's size, reads its pixels back and packs them in
 * the chosen format. A missing picture ends the work early with an empty result.
 */
#include "util/PhotoGraphBuilder.h"

#include "engine/draw/Camera.h"
#include "engine/draw/Texture.h"
#include "util/DebugUtil.h"

namespace {

// Plain true colour: a short head, then blue, green, red and alpha from the upper left corner.
std::string ToTga(const Pixels& pixels) {
    if (pixels.IsEmpty()) return {};
    // The head is 18 bytes, and those not set below stay 0. Type 2 means true colour without
    // compression.
    std::string file(18, '\0');
    file[2] = 2;
    // Both sizes take two bytes, the low one first: a width of 1920 is 128, then 7, as 7 * 256 +
    // 128 = 1920.
    for (const auto [at, size] : {std::pair{12, pixels.width}, {14, pixels.height}}) {
        file[at] = char(size & 255);
        file[at + 1] = char(size >> 8);
    }
    file[16] = 32;
    // Eight bits of alpha, and rows that run from the top down; without the latter the picture
    // would stand on its head.
    file[17] = 0x28;
    for (std::size_t i = 0; i < pixels.rgba.size(); i += 4)
        for (const int channel : {2, 1, 0, 3}) file += char(pixels.rgba[i + channel]);
    return file;
}

}  // namespace

std::shared_ptr<Texture> PhotoGraphBuilder::CamCapture2Texture() const {
    const Vec2 size = Screen::Size();
    DebugUtil::Log("Camera Capture: width = {0}, height = {1}", size.x, size.y);
    return _camera_ ? _camera_->Snapshot(int(size.x), int(size.y)) : nullptr;
}

std::string PhotoGraphBuilder::CamCapture() const {
    const auto picture = CamCapture2Texture();
    if (!picture) return {};
    const Pixels pixels = picture->Read();
    switch (_format_) {
        case ImageFormat::JPG:
            return pixels.ToJpeg();
        case ImageFormat::TGA:
            return ToTga(pixels);
        case ImageFormat::PNG:
            return pixels.ToPng();
    }
    return {};
}
