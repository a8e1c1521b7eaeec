#include <SDL_image.h>
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>

#include "deco/inventory/InventorySubSystem.h"
#include "home/tables/HomeDataConfigManager.h"
#include "support/Gallery.h"
#include "tilegame/board/M3GameManager.h"
#include "tilegame/board/M3ItemView.h"

namespace {

// The same picture as people see it who can't tell red from green.
void TakeWithoutGreen(std::filesystem::path file) {
    SDL_Surface* loaded = IMG_Load(file.c_str());
    ASSERT_TRUE(loaded);
    SDL_Surface* picture = SDL_ConvertSurfaceFormat(loaded, SDL_PIXELFORMAT_RGBA32, 0);
    constexpr float seen[3][3] = {
        {0.367f, 0.861f, -0.228f}, {0.280f, 0.673f, 0.047f}, {-0.012f, 0.043f, 0.969f}};
    for (int i = 0; i < picture->h * picture->pitch; i += 4) {
        auto* pixel = static_cast<std::uint8_t*>(picture->pixels) + i;
        const float r = pixel[0], g = pixel[1], b = pixel[2];
        for (int part = 0; part < 3; ++part)
            pixel[part] = std::uint8_t(
                std::clamp(seen[part][0] * r + seen[part][1] * g + seen[part][2] * b, 0.0f, 255.0f));
    }
    EXPECT_EQ(IMG_SavePNG(picture, file.replace_extension("red-green.png").c_str()), 0);
    SDL_FreeSurface(picture);
    SDL_FreeSurface(loaded);
}

// The board with the most kinds, in each set of tiles: no two faces may be taken for each other, covered ones
// included, and each set should make one want the next.
Routine WearAllTiles() {
    co_await Seconds(7);
    for (const TileDataJson& tiles : HomeDataConfigManager::Instance().GetAllTiles()) {
        InventorySubSystem::Instance().SetCurTile(tiles.id);
        for (M3ItemView* tile : M3GameManager::Instance()->Owner().GetAll<M3ItemView>()) tile->RefreshIcon();
        co_await Seconds(0.2f);
        TakeWithoutGreen(Gallery::Take(fmt::format("tiles {}", tiles.id)));
    }
}

TEST(TilePictures, AreTaken) { Gallery::Visit("wait 60\n", WearAllTiles, {"--level", "10277"}); }

}  // namespace
