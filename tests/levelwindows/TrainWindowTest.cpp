/*
 * Leads a player through the fourteen days of the level train, checks the windows he meets and
 * takes pictures of them. The tests give Gallery::Visit a script of steps and a Routine; the
 * routines set the date, change the player's records and tap buttons by their paths, and a
 * co_await lets the program run on before the next check. Records, date and open windows are
 * shared by the routines of a visit, so their order counts: a train has to set out before Look or
 * Win, and later routines rely on days that earlier ones have won or left out.
 */
#include <gtest/gtest.h>

#include <fstream>
#include <sstream>

#include "deco/guide/GuideSubSystem.h"
#include "engine/ui/Button.h"
#include "home/visit/StateInHome.h"
#include "scenes/ClientMgr.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "storage/resources/UserData.h"
#include "support/Day.h"
#include "support/Gallery.h"
#include "support/Store.h"
#include "support/Videos.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIWindow.h"
#include "util/CommonUtils.h"
#include "util/DateTime.h"

namespace {

// The storage gives a pointer, and this passes on the same object by reference: an assignment such
// as LevelTrainID = 0 changes the stored record itself.
StorageM3Game& Records() { return *StorageManager::Instance().GetStorage<StorageM3Game>(); }

// Days after the player's first one.
void GoTo(int day) { SetDate(DateTime(2030, 3, 1, 12).AddDays(day)); }

// Days count from 0 here, but the window's buttons from 1: entry 3 belongs to DateItem4. The entry
// is used without a check, so a train with that day must have set out before.
void Win(int day) {
    InGameLevelSubSystem::Instance().TrainLevelPassed(day, Records().TrainDayData.Get(day)->Levels[0]);
}

// A missing window or button makes this do nothing, and no failure is reported. Whatever the tap
// should bring about has to be checked afterwards.
void Tap(const UIWindow* window, const std::string& path) {
    if (auto* button = window ? window->Owner().GetAt<Button>(path) : nullptr) button->Tap();
}

// The window on some day of the train, 0 to 13 and more.
Routine Look(int day, const char* name) {
    // The window is closed before the date changes, so that it opens afresh on the new day.
    auto& windows = UIManager::Instance();
    windows.CloseWindow(UINameConst::UILevelTrain, true);
    co_await RealSeconds(0.5f);
    // SetOut lets the train begin on day 2, hence the sum: Look(7) goes to day 9, the 10th of
    // March, which is the train's eighth day.
    GoTo(2 + day);
    InGameLevelSubSystem::Instance().CheckLevelTrain();
    EXPECT_TRUE(windows.OpenWindow(UINameConst::UILevelTrain)) << name;
    co_await RealSeconds(1.5f);
    Gallery::Take(std::string("train ") + name);
}

// The days that answer a tap.
std::string DaysToChoose() {
    // Needs the open window and all fourteen buttons, as neither is checked for null. A blank
    // follows every number, the last one too, so a caller compares with "4 7 8 ".
    const SceneObject& train =
        UIManager::Instance().GetOpenedWindowByPath(UINameConst::UILevelTrain)->Owner();
    std::string days;
    for (int day = 1; day <= 14; ++day)
        if (train.GetAt<Button>("Root/CalendarGroup/DateItem" + std::to_string(day))->IsUsable())
            days += std::to_string(day) + " ";
    return days;
}

// Where there is advertising, a video opens a missed day, and another one brings a present once more.
Routine WatchVideos() {
    Videos videos;
    const auto& windows = UIManager::Instance();
    co_await Look(7, "with videos");
    Tap(windows.GetOpenedWindowByPath(UINameConst::UILevelTrain), "Root/CalendarGroup/DateItem4");
    co_await RealSeconds(1);
    Gallery::Take("train missed day");
    Tap(windows.GetOpenedWindowByPath(UINameConst::UILevelChallengeResign), "Root/ButtonGroup/ButtonADS");
    EXPECT_EQ(videos.asked.size(), 1u);
    // EXPECT_EQ lets the routine go on after a failure, and back() of an empty vector is
    // undefined. So it ends here if no video was asked for.
    if (videos.asked.empty()) co_return;
    videos.asked.back()(true);
    co_await RealSeconds(1);
    EXPECT_TRUE(Records().TrainDayData.Get(3)->UnLocked);

    Win(7);
    co_await Look(7, "once more");
    const UIWindow* train = windows.GetOpenedWindowByPath(UINameConst::UILevelTrain);
    Tap(train, "Root/FillCheckGroup/ButtonADS");
    // He chooses another day while the video is still running. The refresh must go to entry 7, the
    // day for which he asked, and not to the fourth day.
    Tap(train, "Root/CalendarGroup/DateItem4");
    EXPECT_EQ(videos.asked.size(), 2u);
    videos.asked.back()(true);
    EXPECT_EQ(Records().TrainDayData.Get(7)->AdRefreshCount, 1) << "the day for which he has watched it";
    // Wins the refreshed day again, since PayDiamonds starts from a day that is done.
    Win(7);
}

// Diamonds do, too. Whoever has too few sees where they are, and comes back to the same day.
Routine PayDiamonds() {
    const Store store;
    const auto& windows = UIManager::Instance();
    const auto today = Records().TrainDayData.Get(7);
    const int price = InGameLevelSubSystem::Instance().GetCurTrain()->pay_refresh_price;
    co_await Look(7, "for diamonds");
    // First he is one diamond short, then he has the exact price. With 1 missing the count stays
    // 0, with 0 missing it becomes 1, so 1 - missing fits both rounds, and in the end the purse is
    // empty.
    for (const int missing : {1, 0}) {
        UserData::Instance().SetRes(ResourceId::Diamond, price - missing);
        Tap(windows.GetOpenedWindowByPath(UINameConst::UILevelTrain), "Root/FillCheckGroup/ButtonDiamond");
        co_await RealSeconds(1);
        EXPECT_EQ(today->DiamondRefreshCount, 1 - missing);
        // Clears away the shop windows that the lack of diamonds brings up, so that the next round
        // meets the train window again. Tap passes over either of them when it isn't open.
        for (const auto& [shop, close] : {std::pair("Shop/UIGift6", "Root/CloseButton"),
                                          {UINameConst::GameShopPanel, "Root/ButtonClose"}}) {
            Tap(windows.GetOpenedWindowByPath(shop), close);
            co_await RealSeconds(1);
        }
    }
    EXPECT_EQ(UserData::Instance().GetRes(ResourceId::Diamond), 0);
    Win(7);
}

// The train as a train: a tap on its timetable lets another one roll in, and a video clears its way.
Routine RideTheOldOne() {
    Videos videos;
    auto& windows = UIManager::Instance();
    windows.CloseWindow(UINameConst::UILevelTrain, true);
    const UIWindow* train = windows.OpenWindow("Home/UITrain");
    const auto isSeen = [&](const char* path) { return train->Owner().Find(path)->IsActive(); };
    co_await RealSeconds(1);
    EXPECT_TRUE(isSeen("Root/MiddleWaiting")) << "today's has gone";
    Gallery::Take("train old waiting");
    Tap(train, "Root/TrainSchedule/Scroll View/Viewport/Content/ButtonDay17");
    co_await RealSeconds(1);
    EXPECT_TRUE(isSeen("Root/MiddleTrain/UIRoadblock"));
    Gallery::Take("train old missed");
    Tap(train, "Root/MiddleTrain/ButtonGroupRetroactive/RVButton");
    // Entry 6 is the other day that RideForAWeek leaves out; WatchVideos has opened entry 3.
    // Nothing is awaited before the two checks, so the callback itself must unlock the day and
    // take the roadblock away.
    videos.asked.back()(true);
    EXPECT_TRUE(Records().TrainDayData.Get(6)->UnLocked);
    EXPECT_FALSE(isSeen("Root/MiddleTrain/UIRoadblock"));
    windows.CloseWindow("Home/UITrain", true);
    co_await RealSeconds(0.5f);
}

Routine Learn(int lesson) {
    GuideSubSystem::Instance().DebugStartGuide(lesson);
    co_await RealSeconds(1);
    Gallery::Take("lesson " + std::to_string(lesson));
    GuideSubSystem::Instance().HideGuide();
}

// Unlike Win, this goes through the model of the level, from the challenge over BeginPlay to
// GameVictory, and then shows both windows for the present, one after the other.
Routine WinTheFirstDay() {
    CommonUtils::FillLevelTrainChallenge(0, Records().TrainDayData.Get(0)->Levels[0], 0);
    LevelDataModel::Instance().BeginPlay();
    LevelDataModel::Instance().GameVictory();
    for (const char* present : {UINameConst::UIGameTrainGetReward, "Tile/UIGameTrainGetReward"}) {
        UIManager::Instance().OpenWindow(present);
        co_await RealSeconds(1);
        // Drops the first five characters, which for the second path are "Tile/", so that no slash
        // gets into the picture's name.
        Gallery::Take("train present " + std::string(present).substr(5));
        // As a string it is compared by its text; two char pointers would be compared by their
        // addresses.
        if (present == std::string(UINameConst::UIGameTrainGetReward)) co_await Learn(990303);
        UIManager::Instance().CloseWindow(present, true);
        co_await RealSeconds(0.5f);
    }
}

// A train for somebody who has won enough.
void SetOut() {
    // Forgets the current train and those he has taken part in, so that CheckLevelTrain can begin
    // a new one. The date is set before that call, because Look counts the train's days from day
    // 2.
    Records().LevelTrainID = 0;
    Records().ParticipatedTrain.Clear();
    Records().PlayedLevelCount = 50;
    GoTo(2);
    InGameLevelSubSystem::Instance().CheckLevelTrain();
}

// He has missed the fourth and the seventh day.
void RideForAWeek() {
    // Day 9 is entry 7 of the train. Entries 3 and 6 stay unwon, which are the buttons 4 and 7,
    // and today's is left open as well.
    GoTo(9);
    InGameLevelSubSystem::Instance().UpdateLevelTrain();
    for (const int day : {0, 1, 2, 4, 5}) Win(day);
}

Routine LookAtEachDay() {
    auto& windows = UIManager::Instance();
    SetOut();
    co_await Look(0, "first day");
    co_await Learn(990301);
    co_await WinTheFirstDay();
    co_await Look(0, "first day won");
    RideForAWeek();
    // Day 15 is entry 13, the train's last. With 8, 10 and 13 won, the next picture has won and
    // missed days side by side; Look(16) then wants the window to open even after the end.
    GoTo(15);
    InGameLevelSubSystem::Instance().UpdateLevelTrain();
    for (const int day : {8, 10, 13}) Win(day);
    co_await Look(13, "last day");
    co_await Look(16, "after it");
    windows.CloseWindow(UINameConst::UITrainGetReward, true);
    windows.CloseWindow(UINameConst::UILevelTrain, true);
    co_await RealSeconds(0.5f);
}

Routine TakeWhatItHas() {
    auto& purse = UserData::Instance();
    auto& windows = UIManager::Instance();
    SetOut();
    RideForAWeek();
    co_await Look(7, "eighth day");
    // Entries 3 and 6 were missed and entry 7 is today's, each one lower than its button. Days
    // that are won or still to come must not answer.
    EXPECT_EQ(DaysToChoose(), "4 7 8 ");

    // However quickly he taps: the chest is his once.
    const int coins = purse.GetRes(ResourceId::Coin);
    const UIWindow* train = windows.GetOpenedWindowByPath(UINameConst::UILevelTrain);
    // Nothing is awaited between the two taps, so no frame passes in which the window could
    // change. The 100 coins must still be added once.
    for (int tap = 0; tap < 2; ++tap) Tap(train, "Root/Slider/UIBox4");
    co_await RealSeconds(0.5f);
    Gallery::Take("train chest");
    EXPECT_EQ(purse.GetRes(ResourceId::Coin), coins + 100);
    co_await RealSeconds(3);
    windows.CloseWindow(UINameConst::UIGetReward, true);

    // The order matters: the first two leave today's level won, as the next one needs it, and the
    // seventh day stays missed for the last.
    co_await WatchVideos();
    co_await PayDiamonds();
    co_await RideTheOldOne();
}

// Wins some levels and comes home from the last one. What has come up by itself?
Routine ComeHome(int wins, const char* expected) {
    auto& windows = UIManager::Instance();
    auto& level = LevelDataModel::Instance();
    for (int i = 0; i < wins; ++i) {
        CommonUtils::FillNextGameLevel(false);
        level.BeginPlay();
        level.GameVictory();
    }
    ClientMgr::Instance().EnterScene = SceneType::TileGame;
    StateInHome::Instance().ExternalCheck();
    co_await RealSeconds(5);
    // As strings the paths are compared by their text. An expected "" equals neither of them, so
    // both windows must then be closed.
    for (const std::string path : {UINameConst::UILevelTrain, UINameConst::UILevelRush}) {
        EXPECT_EQ(windows.GetOpenedWindowByPath(path) != nullptr, path == expected)
            << path << " after " << Records().PlayedLevelCount << " wins";
        windows.CloseWindow(path, true);
    }
    co_await RealSeconds(61);  // The train doesn't come up more often than that.
}

// Counted from the start, seven wins bring nothing and the eighth brings the train. At the ninth
// the level rush is active and comes in its place, at the tenth the train is back, and the
// eleventh brings nothing, as the day's level has been won by then.
Routine ComeHomeAgainAndAgain() {
    InGameLevelSubSystem::Instance().CheckLevelTrain();
    co_await ComeHome(7, "");
    co_await ComeHome(1, UINameConst::UILevelTrain);
    Records().CurrentLevelRushActive = 45;
    co_await ComeHome(1, UINameConst::UILevelRush);
    Records().CurrentLevelRushActive = 0;
    co_await ComeHome(1, UINameConst::UILevelTrain);
    InGameLevelSubSystem::Instance().UpdateLevelTrain();
    Win(0);
    co_await ComeHome(1, "");
}

TEST(TrainWindowTest, ComesUpByItselfUnlessACakeHasGrown) {
    Gallery::Visit(std::string(Gallery::WayHome) + "wins 50\ndate 2030-3-3\n", ComeHomeAgainAndAgain,
                   {"--date", "2030-3-1"});
}

Routine CheckThePresent() {
    const auto day = Records().TrainDayData.Get(0);
    EXPECT_TRUE(day && day->HasFinished);
    EXPECT_EQ(UserData::Instance().GetRes(ResourceId::Coin), 60);
    EXPECT_EQ(Records().PlayedLevelCount, 50) << "it is no level of the main way";
    // Nothing is awaited here, but a function that returns a Routine has to be a coroutine, and
    // this statement makes it one.
    co_return;
}

// The whole way: from home to the train, through its level and back.
TEST(TrainWindowTest, LeadsThroughTheLevelOfTheDay) {
    std::stringstream steps;
    // The path is relative to the folder in which the program was started. A file that can't be
    // opened adds nothing to the stream, and the visit then gets an empty script.
    steps << std::ifstream("tests/levelwindows/first_train.steps").rdbuf();
    Gallery::Visit(steps.str(), CheckThePresent, {"--date", "2030-3-1"});
}

TEST(TrainPictures, AreTaken) { Gallery::Visit(Gallery::WayHome, LookAtEachDay, {"--date", "2030-3-1"}); }

TEST(TrainPictures, ShowThatChestsPayOnceAndMissedDaysOpenForAPrice) {
    Gallery::Visit(Gallery::WayHome, TakeWhatItHas, {"--date", "2030-3-1"});
}

}  // namespace
