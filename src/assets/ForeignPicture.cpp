#include "assets/ForeignPicture.h"

#include <string_view>

#include "engine/draw/Texture.h"

namespace {

// Numbers stand in these files with their highest byte first. Beyond the end there is nothing.
std::size_t Number(std::string_view file, std::size_t at, int bytes) {
    std::size_t number = 0;
    for (int i = 0; i < bytes; ++i)
        number = number << 8 | (at + i < file.size() ? static_cast<unsigned char>(file[at + i]) : 0);
    return number;
}

// A JPEG file is a chain of segments, and one of them tells the size.
std::size_t PixelsOfJpeg(std::string_view file) {
    for (std::size_t at = 2; at + 9 < file.size() && Number(file, at, 1) == 0xFF;) {
        const std::size_t kind = Number(file, at + 1, 1);
        const bool tellsSize = kind >= 0xC0 && kind <= 0xCF && kind != 0xC4 && kind != 0xC8 && kind != 0xCC;
        if (tellsSize) return Number(file, at + 5, 2) * Number(file, at + 7, 2);
        at += 2 + Number(file, at + 2, 2);
    }
    return 0;
}

std::size_t PixelsOf(std::string_view file) {
    if (file.starts_with("\x89PNG")) return Number(file, 16, 4) * Number(file, 20, 4);
    return file.starts_with("\xFF\xD8") ? PixelsOfJpeg(file) : 0;
}

}  // namespace

std::shared_ptr<Texture> ForeignPicture::Decode(const std::string& file) {
    const std::size_t pixels = PixelsOf(file);
    return pixels > 0 && pixels <= mostPixels ? Texture::Decode(file) : nullptr;
}
