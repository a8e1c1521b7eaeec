/*
 * Sends a script through the game that photographs a furnished room and then a board, halves both
 * pictures, and joins them side by side in one JPEG of less than 300,000 bytes. The visit leaves
 * both pictures as files, so it must have ended before they are read.
 */
#include <fstream>
#include <sstream>

#include "engine/draw/Texture.h"
#include "support/Gallery.h"

#include <gtest/gtest.h>

namespace {

// Every second pixel each way, as the mean of four.
void Put(const Pixels& picture, Pixels& page, int left) {
    for (int y = 0; y < page.height; ++y)
        for (int x = 0; x < picture.width / 2; ++x)
            for (int channel = 0; channel < 4; ++channel) {
                const auto at = [&](int dx, int dy) {
                    return int(
                        picture.rgba[std::size_t((y * 2 + dy) * picture.width + x * 2 + dx) * 4 + channel]);
                };
                // Adding 2 before the division rounds the mean to the nearest: 10, 10, 11 and 11
                // give 44 / 4 = 11, where plain division gives 10.
                page.rgba[std::size_t(y * page.width + left + x) * 4 + channel] =
                    std::uint8_t((at(0, 0) + at(1, 0) + at(0, 1) + at(1, 1) + 2) / 4);
            }
}

Pixels Read(const std::string& file) {
    std::stringstream bytes;
    bytes << std::ifstream(file).rdbuf();
    const auto texture = Texture::Decode(bytes.str());
    return texture ? texture->Read() : Pixels{};
}

// What the README begins with: a furnished room, and a board beside it.
TEST(ReadmePictureTest, ShowsARoomAndABoard) {
    const std::string room = "build/pictures/readme room.png", board = "build/pictures/readme board.png";
    Gallery::Visit(std::string(Gallery::WayHome) + "furnish\nwait 200\npicture " + room +
                       "\ntap BtnNextGoToLevel\nwait 400\npicture " + board + "\n",
                   []() -> Routine { co_return; });
    const Pixels left = Read(room), right = Read(board);
    ASSERT_FALSE(left.IsEmpty() || right.IsEmpty());
    Pixels page{left.width / 2 + right.width / 2, left.height / 2, {}};
    // Put writes by index and never grows the vector, so all its bytes must exist before.
    page.rgba.resize(std::size_t(page.width) * page.height * 4);
    Put(left, page, 0);
    Put(right, page, left.width / 2);
    const std::string file = page.ToJpeg(88);
    EXPECT_LT(file.size(), 300'000u);
    std::ofstream("build/pictures/readme.jpg") << file;
}

}  // namespace
