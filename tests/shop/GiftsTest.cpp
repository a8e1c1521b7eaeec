/*
 * Plays a script of steps through the whole game and then reads the player's saved record for what
 * the gifts should have left in it.
 */
#include <gtest/gtest.h>

#include "engine/system/Steps.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "support/PackedWorld.h"
#include "support/PlayedGame.h"

namespace {

Routine LookAround() {
    const auto saved = StorageManager::Instance().GetStorage<StorageMain>();
    EXPECT_TRUE(saved->DailyLoginTime.Contains(1));
    const auto tiles = saved->InventoryData.TileGroupInBag.Get(100104);
    EXPECT_TRUE(tiles && tiles->TilesAlreadyGot.Count() == 2) << "the first turn is arranged";
    EXPECT_EQ(saved->Spin.WaitingPrize, 0);
    co_return;
}

// In the real game, without any server: both come up by themselves, and give something.
TEST(Gifts, WaitAtHomeAfterTheFifthAndTheTenthWin) {
    // The name must be known before Play meets it: the script's added last line, "look at gifts",
    // is what runs LookAround.
    Steps::Register("look", [](const std::string&) { return LookAround; });
    PlayedGame().Play(ReadWhole("tests/shop/gifts.steps") + "\nlook at gifts\n");
}

}  // namespace
