#pragma once

#include <memory>
#include <string>

class Texture;

// Pictures that others have put on the web: whatever comes from there is decoded here. A small file can hold
// a picture that takes all memory there is, so large ones are refused.
struct ForeignPicture {
    static constexpr std::size_t mostPixels = 4'000'000;
    // None when the file's bytes are no picture, or too large a one.
    static std::shared_ptr<Texture> Decode(const std::string& file);
};
