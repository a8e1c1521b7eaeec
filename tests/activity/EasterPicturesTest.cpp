/*
 * Plays the game up to the Easter event by a script of taps and photographs what a player sees
 * there. The tests share that script and the date, and differ in the routine that follows: a tour
 * of the windows and the room, a heap of eggs opened at once, or the first lessons of the guide.
 * The routines are coroutines that open a window, wait in real seconds for its animation, take a
 * picture and go on. Eggs live in the shared UserData, so they are set again wherever a picture
 * depends on their number.
 */
#include <gtest/gtest.h>

#include <string>

#include "activity/ActivityEvents.h"
#include "activity/ActivitySubSystem.h"
#include "activity/easter/ActivityEaster2022.h"
#include "activity/easter/UIEasterSmashEggController.h"
#include "core/events/EventDispatcher.h"
#include "deco/guide/GuideSubSystem.h"
#include "engine/objects/SceneObject.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/UserData.h"
#include "support/EventPictures.h"
#include "support/Gallery.h"
#include "support/Store.h"
#include "support/Videos.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

constexpr const char* day = "2027-3-20";

// Before Easter, with enough wins before the first look at home.
constexpr const char* wayToTheEggs =
    "tap AgreeButton\nwait 60\nwins 60\ntap ButtonGroup/PlayButton\ntap SkipButton\nwait 240\n"
    "tap UIStory/Root/MaskButton\ntap UIBattlePass/Root/ButtonClose\nwait 200\n";

// Sets the purse to exactly this number; nothing is added to what was there.
void SetEggs(int eggs) { UserData::Instance().SetRes(ResourceId::EasterEgg, eggs); }

// What a won level brings. A day has only so many, and some languages later he would find none.
void WinEggs(ActivityEaster2022& easter) {
    // The event first goes its own way for a won level. Setting three afterwards makes the
    // pictures the same, whatever that level really brought.
    easter.GiveLevelEgg(true);
    SetEggs(3);
}

Routine Smash() {
    const char* path = "Easter/UIEasterSmashEgg";
    // Four eggs make one round of three with one left over: the first click opens three, the three
    // clicks of the loop pass their finds, and the last picture shows the single egg.
    SetEggs(4);
    UIWindow* window = UIManager::Instance().OpenActivityWindow(path);
    co_await RealSeconds(4);
    Gallery::Take("easter eggs");
    window->SimulateButtonClick("");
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

// A player who has bought a heap of eggs opens them all at once.
Routine OpenAll() {
    SetEggs(90);
    UIWindow* window = UIManager::Instance().OpenActivityWindow("Easter/UIEasterSmashEgg");
    co_await RealSeconds(4);
    Gallery::Take("easter many eggs");
    window->SimulateButtonClick("Root/ButtonAll");
    co_await RealSeconds(2);
    Gallery::Take("easter many finds");
    // Asked before the window closes, because FindActive is to find the object while it is on
    // show.
    EXPECT_TRUE(SceneObject::FindActive("Effects")) << "nobody says what \"Petals\" and \"Notes\" are";
    UIManager::Instance().CloseWindow("Easter/UIEasterSmashEgg", true);
    co_await RealSeconds(0.5f);
}

// The first steps, as a player sees them whose first eggs these are.
Routine LookAtLessons() {
    auto& learned = StorageManager::Instance().GetStorage<StorageMain>()->Guide.FinishedGuideStep;
    auto& guide = GuideSubSystem::Instance();
    // A lesson among the finished steps would not be given again, so these have to be gone before
    // Init().
    for (const int lesson : {49904101, 49904201, 49904301, 49904401, 49904403}) learned.Remove(lesson);
    guide.Init();
    WinEggs(*ActivitySubSystem::Instance().GetActivity<ActivityEaster2022>());
    EventDispatcher::Instance().DispatchEvent(ActivityOpenEvent());
    co_await LookAtWindow("Easter/UIEasterGameReward", "easter lesson eggs", {3});
    guide.HideGuide();

    UIEasterSmashEggController::Show({});
    // GuideClick is called on the controller itself, hence the lookup by its own type instead of a
    // plain UIWindow.
    auto* window =
        UIManager::Instance().GetOpenedWindowByPath<UIEasterSmashEggController>("Easter/UIEasterSmashEgg");
    co_await RealSeconds(3);
    Gallery::Take("easter lesson smash");
    // The lesson is put away after its picture, before the click that it was asking for.
    guide.HideGuide();
    window->GuideClick("");
    co_await RealSeconds(2);
    Gallery::Take("easter lesson found");
    guide.HideGuide();
    // Three eggs were won, so three finds have to be passed after the click that opened them.
    for (int find = 0; find < 3; ++find) {
        window->GuideClick("");
        co_await RealSeconds(1);
    }
    co_await RealSeconds(1);
    Gallery::Take("easter lesson room");
    guide.HideGuide();
    co_await LookAtWindow("Easter/UIEaster", "easter lesson window");
    guide.HideGuide();
}

Routine LookAtEaster() {
    auto* easter = ActivitySubSystem::Instance().GetActivity<ActivityEaster2022>();
    // The ASSERT macros leave with a plain return, which a coroutine does not allow. Returning a
    // void expression notes the failure and leaves in one statement.
    if (!easter) co_return void(ADD_FAILURE() << "it is closed");
    WinEggs(*easter);
    EventDispatcher::Instance().DispatchEvent(ActivityOpenEvent());
    co_await RealSeconds(1);
    Gallery::Take("easter at home");
    co_await LookAtWindow("Easter/UIEasterGameReward", "easter level", {3});
    co_await Smash();
    SetEggs(0);
    co_await LookAtWindow("Easter/UIEaster", "easter window");
    {
        // Store and videos live for this block alone, so the same window is seen once without them
        // and once with them.
        Store store;
        Videos videos;
        co_await LookAtWindow("Easter/UIEaster", "easter offers");
    }
    co_await LookAtWindow("Easter/UIEasterPool", "easter pool");
    co_await LookAtWindow("Easter/UIEasterFinishRoom", "easter end");

    easter->EnterRoom();
    co_await RealSeconds(5);
    Gallery::Take("easter room");
    // This one stays until the routine ends, as the shop and its offer are both photographed with
    // a store at hand.
    Store store;
    UIWindow* shop = UIManager::Instance().OpenWindow(UINameConst::UIFurnitureShop);
    co_await RealSeconds(1);
    Gallery::Take("easter furniture shop");
    shop->SimulateButtonClick(
        "Root/UI/Scroll "
        "View/Viewport/Content/ShopFurnitureBigItemGroup/ShopFurnitureBigItem/ButtonGroup/ButtonGet");
    co_await RealSeconds(1);
    Gallery::Take("easter furniture offer");
    UIManager::Instance().CloseWindow("Easter/UIFurnitureShopBuyPopup", true);
    UIManager::Instance().CloseWindow(UINameConst::UIFurnitureShop, true);
    co_await RealSeconds(1);
}

TEST(EasterPictures, AreTaken) { Gallery::Visit(wayToTheEggs, LookAtEaster, {"--date", day}); }
TEST(EasterHeapPictures, AreTaken) { Gallery::Visit(wayToTheEggs, OpenAll, {"--date", day}); }
TEST(EasterLessonPictures, AreTaken) { Gallery::Visit(wayToTheEggs, LookAtLessons, {"--date", day}); }

}  // namespace
