#pragma once

#include <optional>
#include <string>

#include "engine/draw/Texture.h"

// PNG, WebP and JPEG files, and no others: each format that is read is one more way in for a file that was
// made to harm.
namespace PictureFile {

struct Size {
    int width = 0, height = 0;
    std::size_t Pixels() const { return std::size_t(width) * std::size_t(height); }
};

// What decoding would give, known without doing it: a small file can hold a picture that takes all memory
// there is. None when it is no picture.
std::optional<Size> Measure(const std::string& file);
// Empty when the file is damaged.
Pixels Decode(const std::string& file);

}  // namespace PictureFile
