/*
 * Photographs the Easter windows one after another and plays a script that leads to the first
 * eggs. Look opens a window, takes its picture and closes it; Smash does the same for the window
 * that needs clicks in between. LookAtEaster calls both in turn and ends in the room with its
 * furniture shop, setting the eggs before the pictures that depend on them.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <string>

#include "activity/ActivitySubSystem.h"
#include "activity/easter/ActivityEaster2022.h"
#include "engine/objects/SceneObject.h"
#include "home/rooms/RoomManager.h"
#include "storage/resources/UserData.h"
#include "support/Gallery.h"
#include "support/PlayOn.h"
#include "support/Store.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

constexpr const char* day = "2027-3-20";

// Before Easter, with enough wins before the first look at home.
constexpr const char* wayToTheEggs =
    "tap AgreeButton\nwait 60\nwins 60\ntap ButtonGroup/PlayButton\ntap SkipButton\nwait 240\n"
    "tap UIStory/Root/MaskButton\nwait 200\n";

void SetEggs(int eggs) { UserData::Instance().SetRes(ResourceId::EasterEgg, eggs); }

// The strings are taken by value, so they live in the coroutine's own frame while it waits.
Routine Look(std::string window, std::string name, Args arguments = {}) {
    UIManager::Instance().OpenActivityWindow("Easter/" + window, arguments);
    co_await RealSeconds(2);
    Gallery::Take("easter " + name);
    UIManager::Instance().CloseWindow("Easter/" + window, true);
    co_await RealSeconds(0.5f);
}

Routine Smash() {
    const char* path = "Easter/UIEasterSmashEgg";
    // One more than a round of three, so that a single egg remains for the last picture after the
    // three finds.
    SetEggs(4);
    UIWindow* window = UIManager::Instance().OpenActivityWindow(path);
    co_await RealSeconds(4);
    Gallery::Take("easter eggs");
    window->SimulateButtonClick("");
    // Half a second is short enough to catch the eggs while they open; the finds are photographed
    // a second later.
    co_await RealSeconds(0.5f);
    Gallery::Take("easter eggs open");
    co_await RealSeconds(1);
    for (const char* find : {"first", "second", "third"}) {
        Gallery::Take(std::string("easter find ") + find);
        window->SimulateButtonClick("");
        co_await RealSeconds(1);
    }
    co_await RealSeconds(2);
    Gallery::Take("easter last egg");
    UIManager::Instance().CloseWindow(path, true);
    co_await RealSeconds(0.5f);
}

Routine LookAtEaster() {
    auto* easter = ActivitySubSystem::Instance().GetActivity<ActivityEaster2022>();
    if (!easter) co_return void(ADD_FAILURE() << "it is closed");
    // Home is to be seen without eggs, so they go before its picture and the level's eggs come
    // after it.
    SetEggs(0);
    Gallery::Take("easter at home");
    easter->GiveLevelEgg(true);
    co_await Look("UIEasterGameReward", "level", {3});
    co_await Smash();
    SetEggs(0);
    co_await Look("UIEaster", "window");
    {
        // Both end with the block, so the pictures before and after it are taken without store or
        // videos.
        Store store;
        Videos videos;
        co_await Look("UIEaster", "offers");
    }
    co_await Look("UIEasterPool", "pool");
    co_await Look("UIEasterFinishRoom", "end");

    easter->EnterRoom();
    co_await RealSeconds(5);
    Gallery::Take("easter room");
    // Needed until the end of the routine, for the shop and for the offer opened from it.
    Store store;
    UIWindow* shop = UIManager::Instance().OpenWindow(UINameConst::UIFurnitureShop);
    co_await RealSeconds(1);
    Gallery::Take("easter furniture shop");
    shop->SimulateButtonClick(
        "Root/UI/Scroll "
        "View/Viewport/Content/ShopFurnitureBigItemGroup/ShopFurnitureBigItem/ButtonGroup/ButtonGet");
    co_await RealSeconds(1);
    Gallery::Take("easter furniture offer");
}

TEST(EasterWindowTest, HisNextLevelBringsTheFirstEggs) {
    // The process id keeps runs that go on at the same time out of each other's folder.
    const std::filesystem::path folder = testing::TempDir() + "easter" + std::to_string(getpid());
    std::filesystem::create_directories(folder);
    PlayOn(day, "tests/activity/easter.steps", folder);
    std::filesystem::remove_all(folder);
}

TEST(EasterPictures, AreTaken) { Gallery::Visit(wayToTheEggs, LookAtEaster, {"--date", day}); }

}  // namespace
