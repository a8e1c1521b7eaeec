/*
 * Puts a sign into the lower right corner of a picture and passes the result on as a JPEG.
 * ShareImg reads the sign's pixels out of its atlas page, shrinks them to at most a quarter of the
 * picture's width, blends them in and calls ShareModel. A sprite that can't be found gives an
 * empty sign, which passes through these steps without changing the picture.
 */
#include "social/friends/spare/ShareUtils.h"

#include <algorithm>

#include "social/friends/ShareModel.h"

// Rows follow each other, four bytes a pixel: x 2, y 1 in a picture 10 wide is byte 48. The
// factors are widened first, so that large pictures don't overflow an int.
static std::size_t Index(const Pixels& pixels, int x, int y) {
    return (std::size_t(y) * std::size_t(pixels.width) + std::size_t(x)) * 4;
}

// The picture in this width. Each pixel is the middle of those that it stands for; clear ones have no colour.
static Pixels Shrunk(const Pixels& picture, int width) {
    // It never enlarges; an empty picture also leaves here, before its width is divided by.
    if (width >= picture.width || width < 1) return picture;
    const int height = std::max(picture.height * width / picture.width, 1);
    Pixels small{width, height, std::vector<std::uint8_t>(std::size_t(width) * std::size_t(height) * 4)};
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            int count = 0, alpha = 0, colour[3] = {};
            // The end of one block is the start of the next, so no pixel is missed or counted
            // twice. From 10 columns to 4, the blocks begin at 0, 2, 5 and 7.
            for (int row = y * picture.height / height; row < (y + 1) * picture.height / height; ++row)
                for (int column = x * picture.width / width; column < (x + 1) * picture.width / width;
                     ++column) {
                    const std::uint8_t* pixel = &picture.rgba[Index(picture, column, row)];
                    // Weighted by opacity, so that clear pixels don't darken the edges. An opaque
                    // 200 beside a clear 0 gives colour 200 with opacity 127, not colour 100.
                    for (int i = 0; i < 3; ++i) colour[i] += pixel[i] * pixel[3];
                    alpha += pixel[3];
                    ++count;
                }
            std::uint8_t* pixel = &small.rgba[Index(small, x, y)];
            for (int i = 0; i < 3; ++i) pixel[i] = std::uint8_t(colour[i] / std::max(alpha, 1));
            pixel[3] = std::uint8_t(alpha / std::max(count, 1));
        }
    return small;
}

void ShareUtils::ShareImg(Pixels picture, const std::string& words, const SpriteName& sign) {
    // A picture 1000 wide gets an edge of 20 and a sign of at most 250.
    const int edge = picture.width / 50;
    const Pixels mark = GetWatermark(sign.IsEmpty() ? "TitleAtlas/name" : sign);
    AddWatermark(picture, Shrunk(mark, picture.width / 4), edge, edge);
    ShareModel::Instance().SharePicture(picture.ToJpeg(100), words);
}

Pixels ShareUtils::GetWatermark(const SpriteName& sign) {
    const Sprite* sprite = Atlases::Find(sign);
    if (!sprite || !sprite->texture) return {};
    const Pixels page = sprite->texture->Read();
    const int left = int(sprite->part.x), top = int(sprite->part.y);
    // The part is cut at the page's right and lower edges, so the copying below doesn't run past a
    // row or the last line.
    Pixels pixels{std::min(int(sprite->part.width), page.width - left),
                  std::min(int(sprite->part.height), page.height - top),
                  {}};
    for (int y = 0; y < pixels.height; ++y) {
        const auto row = page.rgba.begin() + std::ptrdiff_t(Index(page, left, top + y));
        pixels.rgba.insert(pixels.rgba.end(), row, row + std::ptrdiff_t(pixels.width) * 4);
    }
    return pixels;
}

void ShareUtils::AddWatermark(Pixels& picture, const Pixels& sign, int offsetX, int offsetY) {
    const int left = picture.width - sign.width - offsetX, top = picture.height - sign.height - offsetY;
    // A sign larger than the picture loses its left and upper parts. With a sign 300 wide, a
    // picture 250 wide and an offset of 5, left is -55, and drawing starts at the sign's column
    // 55.
    for (int y = std::max(top, 0); y < std::min(top + sign.height, picture.height); ++y)
        for (int x = std::max(left, 0); x < std::min(left + sign.width, picture.width); ++x) {
            std::uint8_t* below = &picture.rgba[Index(picture, x, y)];
            const std::uint8_t* above = &sign.rgba[Index(sign, x - left, y - top)];
            // Moves each channel towards the sign by its opacity: 100 under 200 at opacity 128
            // becomes 150. The opacity is read from the sign, so changing the picture's own fourth
            // channel doesn't disturb it.
            for (int channel = 0; channel < 4; ++channel)
                below[channel] += (above[channel] - below[channel]) * above[3] / 255;
        }
}
