/*
 * Takes pictures of the level rush window on a visit at home. One test plays a whole script and
 * checks the result at its end, the other writes five states into the saved record and opens the
 * window for each. Gallery::Visit gets the steps and the routine that looks around.
 */
#include <gtest/gtest.h>

#include <fstream>
#include <sstream>

#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "storage/resources/UserData.h"
#include "support/Gallery.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIWindow.h"

namespace {

Routine CheckTheBag() {
    EXPECT_EQ(UserData::Instance().GetRes(ResourceId::RESOURCE_ITEM_REFRESH_ID), 7);
    EXPECT_TRUE(UIManager::Instance().GetOpenedWindowByPath(UINameConst::UILevelRush));
    Gallery::Take("cake with its first present");
    co_return;
}

// The whole way: it comes up by itself on the way home, leads into the next level, and gives its present.
TEST(CakeTest, GrowsWithTheLevelsThatAreWon) {
    std::stringstream steps;
    // The path is relative to the working directory. If the file can't be read, steps stays empty.
    steps << std::ifstream("tests/levelwindows/first_cake.steps").rdbuf();
    Gallery::Visit(steps.str(), CheckTheBag);
}

Routine LookAtEachState() {
    const struct {
        const char* name;
        int shown, wins;
    } states[] = {{"complete", 13, 14},
                  {"begun", 0, 1},
                  {"one layer", 2, 3},
                  {"two layers", 5, 7},
                  {"three layers", 10, 11}};
    for (const auto& [name, shown, wins] : states) {
        const auto saved = StorageManager::Instance().GetStorage<StorageM3Game>();
        saved->CurrentLevelRushActive = 45;
        // The shown progress lies below the won one in each state, mostly by one, in "two layers"
        // by two (5 and 7), so the window has something to add.
        saved->LastShowLevelRushProgress = shown;
        saved->CurrentLevelRushProgress = wins;
        EXPECT_TRUE(UIManager::Instance().OpenWindow(UINameConst::UILevelRush)) << name;
        co_await RealSeconds(1.5f);
        Gallery::Take(std::string("cake ") + name);
        UIManager::Instance().CloseWindow(UINameConst::UILevelRush, true);
        co_await RealSeconds(1);
    }
    Gallery::Take("cake at home");
}

TEST(CakePictures, AreTaken) { Gallery::Visit(Gallery::WayHome, LookAtEachState); }

}  // namespace
