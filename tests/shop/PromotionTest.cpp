/*
 * Tests the promotion of other apps: which addresses may be opened, and which app is shown when.
 * The second test runs a small server of its own, lets the game fetch the pictures from it during
 * a level, and then pops promotions until none is left.
 */
#include "shop/spare/PromotionManager.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <fstream>

#include "gameserver/ResourceServer.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageTovel.h"
#include "support/Levels.h"
#include "ui/UIManager.h"

namespace {

// The addresses come from a server, and go to another program.
TEST(PromotionAddressTest, OnlyPagesAndTheStoreAreOpened) {
    // The last one would look like an option to the program that is given it, not like an address.
    for (const char* bad : {"", "file:///etc/passwd", "mailto:a@example.org", "-version"})
        EXPECT_FALSE(PromotionManager::TryPlayPormotionApp({.url = bad})) << bad;
    for (const char* good : {"https://example.org", "market://details?id=a"})
        EXPECT_TRUE(PromotionManager::TryPlayPormotionApp({.url = good})) << good;
}

class PromotionTest : public LevelTest {};

TEST_F(PromotionTest, TakesTurnsAndGivesUpAPictureThatCantBeHad) {
    // The process id keeps test runs at the same time apart. The folder must be gone afterwards,
    // as copy_file throws if its target exists.
    const std::filesystem::path folder = testing::TempDir() + "promotion" + std::to_string(getpid());
    std::filesystem::create_directories(folder);
    // The path is relative, so the test has to run where the built assets lie under build.
    const auto picture =
        std::filesystem::path("build/pack.assets/SpriteAtlas/Remote/Room/Icon4001/Sd/Icon4001.0.webp");
    for (const char* name : {"a.webp", "b.webp"}) std::filesystem::copy_file(picture, folder / name);
    ResourceServer server(folder);
    const auto app = [&](const char* name, int priority) {
        return fmt::format(R"({{"appName": "{0}", "priority": {1}, "platforms": [3], "iconURL": "{2}"}})",
                           name, priority, server.Address(fmt::format("/{}.webp", name)));
    };
    auto& promotion = PromotionManager::Instance();
    promotion.LoadConfig(fmt::format(R"({{"cooldownMinutes": 0, "maxPopTimes": 2, "apps": [{}, {}, {}]}})",
                                     app("gone", 1), app("b", 3), app("a", 2)));
    Play(100);
    const std::string refusal =
        fmt::format("Unexpected response from server: {}, StatusCode = 404", server.Address("/gone.webp"));
    // The picture is asked for three times before it is given up.
    EXPECT_EQ(Errors(), fmt::format("{0}\n{0}\n{0}", refusal));

    std::string shown;
    // Ten letters are the limit, so that a promotion that never ends fails the test and doesn't
    // hang it.
    while (promotion.TryPopPromotion(false) && shown.size() < 10) {
        shown += StorageManager::Instance().GetStorage<StorageTovel>()->LastPromotionPopAppName;
        UIManager::Instance().CloseWindow("Common/Promo", true);
    }
    // The lower number comes first, so a (2) goes before b (3), and each is shown maxPopTimes,
    // twice. "gone" has number 1 but no picture, and is passed over.
    EXPECT_EQ(shown, "abab");
    std::filesystem::remove_all(folder);
}

}  // namespace
