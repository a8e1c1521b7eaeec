/*
 * Exercises assets that outlive a single user: file contents in a size-limited cache, and
 * templates of which ResObjects take counted copies. The cache is one shared instance, so the
 * exact sizes expected here need it to be empty when the test begins.
 */
#include "assets/FileMemoryCacheManager.h"
#include "assets/formats/ResPublicLibraryCommit.h"
#include "assets/spare/ResLibrary.h"
#include "assets/spare/ResObject.h"
#include "engine/data/Resources.h"
#include "engine/objects/Blueprint.h"
#include "engine/time/Clock.h"
#include "support/PackedWorld.h"

namespace {

using SharedAssetsTest = WorldTest;

TEST_F(SharedAssetsTest, ReadingAFileKeepsItInTheCacheLonger) {
    auto& cache = FileMemoryCacheManager::Instance();
    const auto file = [](std::size_t size) { return std::make_shared<const std::string>(size, 'x'); };
    // One byte more is already refused, so the limit itself is exclusive.
    constexpr std::size_t largest = FileMemoryCacheManager::maxSingleFileMemoryCacheSize - 1;
    cache.AddDataToMemoryCache("too large", file(largest + 1));
    for (int i = 0; i < 10; ++i) cache.AddDataToMemoryCache(std::to_string(i), file(largest));
    EXPECT_TRUE(cache.GetDataFromMemoryCache("0"));
    // Replacing an entry swaps its size: ten times largest becomes nine times largest plus 20. The
    // next file then pushes out 1, the one longest unread.
    cache.AddDataToMemoryCache("9", file(20));
    EXPECT_EQ(cache.CurrentMemoryCacheSize(), 9 * largest + 20);
    cache.AddDataToMemoryCache("new", file(largest));
    EXPECT_TRUE(cache.GetDataFromMemoryCache("0")) << "it was read after the others came";
    EXPECT_FALSE(cache.GetDataFromMemoryCache("1"));
    EXPECT_TRUE(cache.GetDataFromMemoryCache("2"));
    EXPECT_FALSE(cache.GetDataFromMemoryCache("too large"));
    EXPECT_EQ(cache.CurrentMemoryCacheSize(), 9 * largest + 20);
}

TEST_F(SharedAssetsTest, EachUserOfATemplateHasACopyOfHisOwn) {
    const auto lamp = std::make_shared<AssetData>();
    lamp->asset = AssetData::Template(Blueprint::Node("Lamp"));
    int ready = 0;
    ResObject first([&](ResObject&object) { ready += object.GetInstance() != nullptr; }), second;
    first.Load(lamp);
    second.Load(lamp);
    EXPECT_EQ(ready, 1);
    EXPECT_NE(first.GetInstance(), second.GetInstance());
    EXPECT_EQ(lamp->refCount, 2);
    second.Load(lamp);
    EXPECT_EQ(Errors(), "A ResObject load asset twice.");

    first.Dispose();
    // A repeated Dispose must not give up the share of second: the count goes from 2 to 1, not to
    // 0.
    first.Dispose();
    EXPECT_EQ(lamp->refCount, 1);
    EXPECT_EQ(lamp->lastUsingTime, 0);
    // Time has to move on, or the stamp left by the last user could not be told from the initial
    // 0.
    Frame(0.1);
    second.Dispose();
    EXPECT_EQ(lamp->refCount, 0);
    EXPECT_EQ(lamp->lastUsingTime, Clock::GameTime());
    EXPECT_EQ(SceneObject::FindActive("Lamp"), nullptr);
}

// The tools that publish them begin with these.
TEST_F(SharedAssetsTest, TheSettingsOfLibrariesComeWithTheGame) {
    // The folder is chosen before the controllers are first asked for here.
    Resources::SetFolder("build/pack");
    HomeRoomConfigController::Instance();
    TovelingGameConfigController::Instance();
    ResPublicLibraryController::Instance();
    EXPECT_EQ(Errors(), "");
}

}  // namespace
