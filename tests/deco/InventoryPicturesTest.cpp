/*
 * Takes pictures of the inventory and the windows around it: sets of tiles, letters, rooms of past
 * events and the notices about new tiles. One routine opens each window, waits until it has
 * settled, takes the picture and closes it again. The player's belongings grow on the way, so the
 * order matters: the empty inventory has to come first.
 */
#include <gtest/gtest.h>

#include "deco/inventory/InventorySubSystem.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/Toggle.h"
#include "support/Gallery.h"
#include "support/PastEvent.h"
#include "support/World.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// The toggle is used without a check, so the inventory has to be open and the tab visible.
Toggle* Tab(const char* name) { return SceneObject::FindActive(name)->Get<Toggle>(); }

// The inventory of a new player, and of one who has been here for some weeks.
Routine LookAround() {
    auto& inventory = InventorySubSystem::Instance();
    UIManager::Instance().CloseWindow(UINameConst::UIStory, true);  // It greets a new player.
    for (const std::string player : {"new", "old"}) {
        if (player == "old") {
            // One full set of 20 and one that is only begun, so that both kinds of entry are in
            // the picture.
            for (const auto& [tiles, count] : {std::pair(100101, 20), std::pair(100102, 7)})
                inventory.AddTileByTileGroup(count, tiles, -1, BiEventRovanti::ITEM_CHANGE_REASON_DEBUG);
            // Receiving a letter twice is reported as an error, so they are given only to a player
            // who has none.
            if (inventory.GetAllLetters().empty())
                for (const int letter : {40011, 40012, 40021, 40031}) inventory.ReceiveRoomLetter(letter);
        }
        UIManager::Instance().OpenWindow(UINameConst::UIInventory);
        co_await RealSeconds(1);
        Gallery::Take("inventory, " + player);
        UIManager::Instance().OpenWindow("Home/UIInventoryPreview", Args{100102});
        co_await RealSeconds(1);
        Gallery::Take("tiles, " + player);
        UIManager::Instance().CloseWindow("Home/UIInventoryPreview", true);
        co_await RealSeconds(1);
        Tab("ToggleLetter")->Set(true);
        co_await RealSeconds(1);
        Gallery::Take("letters, " + player);
        UIManager::Instance().CloseWindow(UINameConst::UIInventory, true);
        co_await RealSeconds(1);
    }
    // With the 7 from before this makes 20, a complete set for the notice about new tiles.
    inventory.AddTileByTileGroup(13, 100102, -1, BiEventRovanti::ITEM_CHANGE_REASON_DEBUG);
    UIManager::Instance().OpenWindow(UINameConst::UINewTile);
    co_await RealSeconds(1);
    Gallery::Take("new tiles");
    UIManager::Instance().CloseWindow(UINameConst::UINewTile, true);
    co_await RealSeconds(1);
    UIManager::Instance().OpenWindow(UINameConst::UINewTilePreview, Args{100104});
    co_await RealSeconds(1);
    Gallery::Take("new tiles preview");
    UIManager::Instance().CloseWindow(UINameConst::UINewTilePreview, true);
    co_await RealSeconds(1);
    WorldTest::ServeFiles();
    // Comes before the window is opened: the tab for the rooms is hidden from a player without a
    // past event, and Tab would find nothing.
    AddPastEvent(2);
    UIManager::Instance().OpenWindow(UINameConst::UIInventory);
    Tab("ToggleDecor")->Set(true);
    co_await RealSeconds(1);
    Gallery::Take("event rooms");
    UIManager::Instance().CloseWindow(UINameConst::UIInventory, true);
    co_await RealSeconds(1);
    UIManager::Instance().OpenWindow(UINameConst::UIInventoryLetter, Args{40021});
    co_await RealSeconds(1);
    Gallery::Take("letter");
    UIManager::Instance().CloseWindow(UINameConst::UIInventoryLetter, true);
}

TEST(InventoryPictures, AreTaken) {
    Gallery::Visit("tap AgreeButton\ntap ButtonGroup/PlayButton\ntap SkipButton\nwins 60\nwait 200\n",
                   LookAround);
}

}  // namespace
