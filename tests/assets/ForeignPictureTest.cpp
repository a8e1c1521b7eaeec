/*
 * Checks that a picture from elsewhere is decoded as PNG or JPEG, and refused when it is too
 * large, cut short or no picture at all. The sizes are hidden behind filler bytes as well, because
 * a size check that misses them would let a large picture through to the decoder.
 */
#include "assets/ForeignPicture.h"

#include <gtest/gtest.h>

#include "engine/draw/Texture.h"

namespace {

Pixels Plain(int width, int height) {
    // The width is widened before the multiplication, so the product isn't computed as an int.
    return {width, height, std::vector<std::uint8_t>(std::size_t(width) * height * 4, 200)};
}

TEST(ForeignPicture, IsShownUnlessItIsTooLarge) {
    for (const std::string& file : {Plain(60, 40).ToPng(), Plain(60, 40).ToJpeg()}) {
        const auto picture = ForeignPicture::Decode(file);
        ASSERT_TRUE(picture);
        EXPECT_EQ(picture->Width(), 60);
        EXPECT_EQ(picture->Height(), 40);
        EXPECT_FALSE(ForeignPicture::Decode(file.substr(0, 10)));
    }
    // That makes 4002000 pixels.
    const Pixels large = Plain(2001, 2000);
    EXPECT_FALSE(ForeignPicture::Decode(large.ToPng()));
    EXPECT_FALSE(ForeignPicture::Decode(large.ToJpeg()));
    // Decoders skip what stands between the parts of a file, and find the size behind it.
    EXPECT_FALSE(ForeignPicture::Decode(large.ToJpeg().insert(2, 3, '\xFF')));
    // Position 2 is right behind the marker that opens a JPEG. FF D0 is a marker that has no
    // length after it, so it can't be skipped like an ordinary part.
    EXPECT_FALSE(ForeignPicture::Decode(large.ToJpeg().insert(2, "\xFF\xD0")));
    EXPECT_FALSE(ForeignPicture::Decode("<html>"));
    EXPECT_FALSE(ForeignPicture::Decode(""));
}

}  // namespace
