/*
 * Tests the inventory window as the player sees it, in the real home with the real tables. The
 * fixture gives tiles, opens and closes the window, and turns what an entry shows into short words
 * that the tests compare. Beside the sets of tiles, the tests cover the preview of a set, the
 * change between pages, the rooms of past events and the way from a notice into the window. The
 * last test goes through the chests of six hundred levels without the window, to see how fast the
 * sets fill.
 */
#include <gmock/gmock.h>

#include "deco/inventory/InventorySubSystem.h"
#include "engine/draw/Label.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UIRect.h"
#include "home/formats/HomeTable.h"
#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "storage/records/StorageMain.h"
#include "support/Levels.h"
#include "support/PastEvent.h"
#include "tilegame/progression/LevelWinnings.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Pair;

namespace {

// The real inventory, at home.
class InventoryWindowTest : public LevelTest {
protected:
    InventoryWindowTest() { ComeHome(); }

    static InventorySubSystem& Inventory() { return InventorySubSystem::Instance(); }
    static void Give(int tiles, int count) {
        Inventory().AddTileByTileGroup(count, tiles, -1, BiEventRovanti::ITEM_CHANGE_REASON_DEBUG);
    }

    // The second of play lets the window come to rest, so that positions can be compared
    // afterwards.
    static void Open() {
        UIManager::Instance().OpenWindow(UINameConst::UIInventory);
        Play(1);
    }
    static void Close() {
        UIManager::Instance().CloseWindow(UINameConst::UIInventory, true);
        Play(1);
    }
    // The window must be open and the path must exist. What is found belongs to the window, so it
    // has to be looked up again after closing and opening.
    static SceneObject& Find(const std::string& path) {
        return *UIManager::Instance()
                    .GetOpenedWindowByPath(UINameConst::UIInventory)
                    ->Owner()
                    .Find("Root/" + path);
    }
    // The entry of each set has its place in the list, behind the pattern.
    static const SceneObject& Entry(std::size_t place) {
        // The set he starts with has place 0, so 100101 is at place 1 and 100105 at place 5.
        return *Find("RoomInformation/TileItem/Scroll View/Viewport/Content").Children()[place + 1];
    }
    // What can be seen of an entry: "in use", "to choose", "7/20", with "!" when it is new.
    static std::string State(const SceneObject& entry) {
        const auto seen = [&](const char* child) { return entry.Find(child)->IsActive(); };
        const std::string mark = seen("UIHint") || seen("TextNew") ? "!" : "";
        // The order decides: the mark of the set in use is asked first, then the button of a
        // complete one, and only then is the count read.
        if (seen("Mask/Slider/ImageFinish")) return "in use" + mark;
        if (seen("Mask/UseButton")) return "to choose" + mark;
        return entry.GetAt<Label>("Mask/Slider/TextCount")->text + mark;
    }
    static std::vector<std::string> Sets() {
        std::vector<std::string> states;
        for (std::size_t i = 0; i < 4; ++i) states.push_back(State(Entry(i)));
        return states;
    }
    static void Choose(const char* tab) { Find("ChoseButtonGroup").Find(tab)->Get<Toggle>()->Set(true); }
    // The pages that lie in the middle of the screen.
    static std::string Seen() {
        std::string pages;
        // Compares exactly, so it holds only when the pages have stopped moving. Two pages in the
        // middle would give both names in one string and fail the comparison with a single one.
        for (const char* page : {"TileItem", "LetterItem", "DecorItem"})
            if (Find("RoomInformation").Find(page)->Rectangle()->Anchored().x == -1600) pages += page;
        return pages;
    }
};

TEST_F(InventoryWindowTest, EachSetTellsHowFarItIs) {
    Give(100101, 20);
    Give(100102, 7);
    Open();
    EXPECT_THAT(Sets(), ElementsAre("in use", "to choose!", "7/20!", "0/20"));
    // Choosing moves "in use" from the first set to this one. The marks for what is new vanish
    // only when the window is opened again.
    Entry(1).GetAt<Button>("Mask/UseButton")->Tap();
    EXPECT_EQ(Inventory().CurTileID(), 100101);
    Close();
    Open();
    EXPECT_THAT(Sets(), ElementsAre("to choose", "in use", "7/20", "0/20")) << "he has seen what was new";
}

TEST_F(InventoryWindowTest, TheListOpensAtWhatIsNew) {
    // The offset of the content and the place of the entry within it add up to where the entry is
    // in the view; in sight means between its left and right edge.
    const auto isInSight = [](std::size_t place) {
        const auto& list = *Find("RoomInformation/TileItem/Scroll View").Get<ScrollView>();
        const float at = list.content->LocalPosition().x + Entry(place).LocalPosition().x;
        return at > list.View().x && at < list.View().Right();
    };
    Open();
    EXPECT_TRUE(isInSight(0));
    EXPECT_FALSE(isInSight(5));
    Close();
    // A single tile is enough to mark the set as new, and the list then opens further along
    // instead of at its start.
    Give(100105, 1);
    Open();
    EXPECT_TRUE(isInSight(5));
}

TEST_F(InventoryWindowTest, ATapShowsTheTilesOfASetAndLeadsBack) {
    Give(100102, 7);
    Open();
    Entry(2).GetAt<Button>("Mask/ImageBg")->Tap();
    Play(0.5f);
    const auto preview = [] {
        return UIManager::Instance().GetOpenedWindowByPath("Home/UIInventoryPreview");
    };
    ASSERT_TRUE(preview());
    const auto& faces = preview()->Owner().Find("Root/Tiles")->Children();
    // The first child is the pattern, so the tiles are at 1 to 20. With 7 won, the one at 7 is
    // opaque and the one at 8 is the first that looks pale.
    EXPECT_EQ(faces.size(), 1 + InventorySubSystem::FullTileCount);
    EXPECT_EQ(faces[1]->Get<Image>()->sprite.atlas,
              HomeDataConfigManager::Instance().GetTileGroupData(100102)->styleID);
    EXPECT_EQ(faces[7]->Get<Image>()->colour.a, 1);
    EXPECT_LT(faces[8]->Get<Image>()->colour.a, 1) << "he still has to win it";
    // A tap on the preview itself closes it and leaves the page of tiles as it was.
    preview()->Owner().Get<Button>()->Tap();
    Play(0.5f);
    EXPECT_FALSE(preview());
    EXPECT_EQ(Seen(), "TileItem");
}

TEST_F(InventoryWindowTest, ASetSaysWhatBringsItsMissingTiles) {
    // Opens the preview of a set, copies its hint and closes it again, so that the calls don't
    // pile up windows.
    const auto where = [](int set) {
        const UIWindow* preview = UIManager::Instance().OpenWindow("Home/UIInventoryPreview", Args{set});
        const std::string words = preview->Owner().GetAt<Label>("Where")->text;
        UIManager::Instance().CloseWindow("Home/UIInventoryPreview", true);
        Play(0.5f);
        return words;
    };
    EXPECT_THAT(where(100104), HasSubstr("chests")) << "he doesn't know the wheel yet";
    // Written straight into the save: with 60 levels played the hint for the same set changes from
    // the chests to the wheel.
    StorageManager::Instance().GetStorage<StorageM3Game>()->PlayedLevelCount = 60;
    EXPECT_THAT(where(100101), HasSubstr("chests"));
    EXPECT_THAT(where(100104), HasSubstr("wheel"));
    EXPECT_THAT(where(100105), HasSubstr("chests"));
    EXPECT_THAT(where(100201), HasSubstr("season"));
    EXPECT_THAT(where(100301), HasSubstr("beach"));
    // Once 100104 is full the wheel has nothing left to add to it, so the hint of the next set
    // changes to the wheel.
    Give(100104, InventorySubSystem::FullTileCount);
    EXPECT_THAT(where(100105), HasSubstr("wheel")) << "it goes on to the next set";
}

TEST_F(InventoryWindowTest, QuickTapsLeaveOnePageInView) {
    Open();
    // A tenth of a second is too short for a page to arrive, so each tap comes while the last
    // change is still going on. Only the page chosen last may stay.
    for (const char* tab : {"ToggleLetter", "ToggleTile", "ToggleLetter"}) {
        Choose(tab);
        Play(0.1f);
    }
    Play(0.5f);
    EXPECT_EQ(Seen(), "LetterItem");
}

TEST_F(InventoryWindowTest, ARoomOfAPastEventCanBeEnteredAgain) {
    Open();
    EXPECT_FALSE(Find("ChoseButtonGroup/ToggleDecor").IsActive()) << "he was never at an event";
    Close();

    // Added while the window is closed, since the tab is checked again after it has been opened
    // anew.
    AddPastEvent(2);
    Open();
    Choose("ToggleDecor");
    Play(0.5f);
    EXPECT_EQ(Seen(), "DecorItem");
    const auto& entries = Find("RoomInformation/DecorItem/Scroll View/Viewport/Content").Children();
    // The pattern and one room.
    ASSERT_EQ(entries.size(), 2);
    EXPECT_FALSE(entries[1]->Find("Mask/ButtonDownLoad")->IsActive());
    entries[1]->GetAt<Button>("Mask/ButtonEnter")->Tap();
    EXPECT_TRUE(Comes([] {
        const Room* room = RoomManager::Instance().CurrentInRoom();
        return room && room->Id() == 2;
    }));
}

// Its files come while he waits; without a network he can ask again.
TEST_F(InventoryWindowTest, ARoomOfAPastEventCanBeFetched) {
    RoomManager::Instance().UnLockRoom(2);
    // Refers to the stored room, so a change of its number here is what the window finds at its
    // next look.
    const auto room = StorageManager::Instance().GetStorage<StorageMain>()->HomeData.Rooms.Get(2);
    const int look = room->RoomResID;
    // With this number the files are missing, so the entry has to offer the download instead of
    // the way in.
    room->RoomResID = 4999;  // Nobody has its files.
    AddPastEvent(2);
    Open();
    Choose("ToggleDecor");
    Play(0.5f);
    const SceneObject& entry = *Find("RoomInformation/DecorItem/Scroll View/Viewport/Content").Children()[1];
    const auto offers = [&entry](const char* button) { return entry.Find(button)->IsActive(); };
    EXPECT_FALSE(offers("Mask/ButtonEnter"));
    entry.GetAt<Button>("Mask/ButtonDownLoad")->Tap();
    // The first try fails at once: the button is offered again, and no hint of a running download
    // stays behind.
    EXPECT_TRUE(offers("Mask/ButtonDownLoad"));
    EXPECT_FALSE(offers("Mask/HintDownLoading"));
    // The room has its own number back, so the second try finds the files and the way in is open.
    room->RoomResID = look;
    entry.GetAt<Button>("Mask/ButtonDownLoad")->Tap();
    EXPECT_TRUE(offers("Mask/ButtonEnter"));
    EXPECT_FALSE(offers("Mask/ButtonDownLoad"));
    EXPECT_EQ(Errors(), "Can't find room id 2 with res 4999");
}

TEST_F(InventoryWindowTest, ACompleteSetLeadsToWhereItCanBeChosen) {
    Give(100101, 20);
    UIManager::Instance().OpenWindow(UINameConst::UINewTile);
    Play(0.5f);
    ASSERT_TRUE(Press(UINameConst::UINewTile, "Root/ButtonPreview"));
    Play(1);
    // Still marked as new, because this is the first time he sees the set in the inventory.
    EXPECT_EQ(State(Entry(1)), "to choose!");
    Entry(1).GetAt<Button>("Mask/UseButton")->Tap();

    // Compared as pointers: the tiles in use must have the very same sprite as the chosen set, and
    // the next tile must have another.
    const Sprite* face = Inventory().GetCurTileItemSprite(InventorySubSystem::TileIDStart);
    ASSERT_TRUE(face);
    EXPECT_EQ(face, Inventory().GetTileItemSprite(100101, InventorySubSystem::TileIDStart));
    EXPECT_NE(face, Inventory().GetCurTileItemSprite(InventorySubSystem::TileIDStart + 1));
}

// Somebody who loses no chest.
TEST_F(InventoryWindowTest, AHundredLevelsBringANewSetOfTiles) {
    const auto& tables = HomeDataConfigManager::Instance();
    // Only the first level is kept for each set, because emplace leaves an entry that is already
    // there.
    std::map<int, int> completed;  // With which level.
    for (int level = 1; level <= 601; ++level) {
        // Not every level has a row, and a row may lead to no chest; both are passed over.
        const LevelCount2ChestJson* row = tables.GetLevelCount2Chest(level);
        const LevelChestData* chest = row ? tables.GetLevelChest(row->levelChestID) : nullptr;
        if (!chest || chest->type != LevelChestType::RandomChest) continue;  // Furniture brings no tiles.
        // The winnings are new for each chest, but the tiles go into the same inventory and add up
        // from level to level.
        LevelWinnings winnings;
        winnings.GiveChest(*chest);
        for (const TileDataJson& tiles : tables.GetAllTiles())
            if (Inventory().IsTileDone(tiles.id)) completed.emplace(tiles.id, level);
    }
    // One set every hundred levels, in the order of their numbers. A change to the chests or to
    // the sizes of the sets shows up here first.
    EXPECT_THAT(completed, ElementsAre(Pair(100101, 101), Pair(100102, 201), Pair(100103, 301),
                                       Pair(100104, 401), Pair(100105, 501), Pair(100106, 601)));
    // Fills whatever is still open, so the chest that follows can't place a single tile and has to
    // bring diamonds in their stead.
    for (const TileDataJson& tiles : tables.GetAllTiles()) Give(tiles.id, InventorySubSystem::FullTileCount);
    LevelWinnings later;
    later.GiveChest(*tables.GetLevelChest(3));
    EXPECT_EQ(later.Chest().back().id, int(ResourceId::Diamond)) << "there is no room left for tiles";
}

}  // namespace
