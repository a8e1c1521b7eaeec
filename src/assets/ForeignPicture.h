#pragma once

#include <memory>
#include <string>

class Texture;

// Pictures that others have put on the web. A small file can hold a picture that takes all memory there is,
// so its size is read first.
struct ForeignPicture {
    static constexpr std::size_t mostPixels = 4'000'000;
    // A PNG or JPEG file's bytes; none when they are anything else, or too large a picture.
    static std::shared_ptr<Texture> Decode(const std::string& file);
};
