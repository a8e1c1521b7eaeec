/*
 * Fills a save with ids that have no row any more, restarts the game on it and plays on, to show
 * that the player keeps what is his and that the log does not fill up. The table of numbers tells
 * how an id gets into the save and how to find out later that it is still there. The first test
 * writes, saves, restarts, visits windows and a level, and only then asks those checks. The second
 * restarts in the middle of a level train and plays it to its last chest. SaveToLocal has to come
 * before End, since the next start reads the save.
 */
#include <algorithm>
#include <map>
#include <sstream>
#include <string>

#include "deco/inventory/InventorySubSystem.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomManager.h"
#include "storage/records/StorageMain.h"
#include "storage/records/StorageTovel.h"
#include "support/Day.h"
#include "support/EventHome.h"
#include "support/Store.h"
#include "support/Videos.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UINameConst.h"
#include "util/CommonUtils.h"

// A player updates his game, and whatever his progress names has gone from the tables.

namespace {

// These four look the record up at each call and keep nothing, so the same call works before End
// and after the next Begin.
StorageMain& Main() { return *StorageManager::Instance().GetStorage<StorageMain>(); }
StorageInventory& Bag() { return Main().InventoryData; }
StorageHome& Rooms() { return Main().HomeData; }
StorageM3Game& Levels() { return *StorageManager::Instance().GetStorage<StorageM3Game>(); }

// Takes the room's record or makes one, so a room he already has gets the new look and no second
// record. Look and id are separate: room 2 can be known while its look is gone.
Ref<StorageRoom> AddRoom(int id, int look) {
    const auto room = Rooms().Rooms.GetOrAdd(id);
    room->Id = id;
    room->Unlocked = true;
    room->RoomResID = look;
    return room;
}

// Two entries share it: furniture is given for this room, and a later one makes it the current
// room, so he starts again in a place that has gone.
constexpr int lostRoom = 50;

// What is written there, and what is his and has to stay.
struct Number {
    const char* name;
    void (*write)(int id);
    // An entry without a check of its own passes at the end. The game may drop or replace such a
    // number; it only has to get through the windows and the log.
    bool (*isKept)(int id) = [](int) { return true; };
};

// The position makes the id: the first entry writes 98700, the next 98701. The writes run from top
// to bottom on one save, so a new entry must not spoil what an earlier one is checked for.
const Number numbers[] = {
    {"tiles in use", [](int id) { Bag().CurTileID = id; }},
    {"skin", [](int id) { Levels().IngameSkinID = id; }},
    {"trail", [](int id) { Bag().CurTileTailEffect = id; }},
    {"flash", [](int id) { Bag().CurTileClickEffect = id; }},
    {"sparks", [](int id) { Bag().CurTileCrashEffect = id; }},
    {"effect", [](int id) { Bag().TileEffectInBag.Add(id); },
     [](int id) { return Bag().TileEffectInBag.Contains(id); }},
    {"set of tiles",
     [](int id) {
         InventorySubSystem::Instance().AddTileByTileGroup(20, id, -1,
                                                           BiEventRovanti::ITEM_CHANGE_REASON_DEBUG);
     },
     [](int id) { return Bag().TileGroupInBag.Contains(id); }},
    {"letter", [](int id) { Bag().ReceivedRoomLetter.Add(id); },
     [](int id) { return Bag().ReceivedRoomLetter.Contains(id); }},
    {"unread letter", [](int id) { Main().MailData.RoomRewards.Add(id); },
     [](int id) { return Main().MailData.RoomRewards.Contains(id); }},
    {"place", [](int id) { Bag().ChestGainNodes.Add(id, false); },
     [](int id) { return Bag().ChestGainNodes.Contains(id); }},
    {"prize", [](int id) { Main().Spin.WaitingPrize = id; }},
    {"piggy bank",
     [](int id) {
         // The id may go, but not the ten diamonds. The check asks for at least 10, so a bank that
         // has gained some still passes.
         Main().AdData.CurPiggyID = id;
         Main().AdData.CurPiggyDiamond = 10;
         Main().AdData.CurPiggyBankIndex = 0;
         Main().AdData.CurPiggyBankOpenTime = CommonUtils::GetCurTime();
     },
     [](int) { return Main().AdData.CurPiggyDiamond >= 10; }},
    {"list of a shop",
     [](int id) {
         Main().AdData.CurRVShopListID = id;
         Main().AdData.RVShopListOpenTime = CommonUtils::GetCurTime();
     }},
    {"group of players", [](int id) { Main().AdData.PlatformGroup = id; }},
    {"kind of player", [](int id) { Main().AdData.UserGroup = id; }},
    {"offer",
     [](int id) {
         Main().ShopPack.OpeningPackGroup.Add(id)->OpenTime = CommonUtils::GetCurTime();
         Main().ShopPack.OpenedPackgroup.Add(id);
     }},
    {"pack of an offer",
     [](int id) {
         // Here it is the pack that has gone. Offer 1 may be in the save already, hence GetOrAdd.
         const auto offer = Main().ShopPack.OpeningPackGroup.GetOrAdd(1);
         offer->OpenTime = CommonUtils::GetCurTime();
         offer->CurPackIndex = id;
     }},
    {"season",
     [](int id) {
         // The check asks only for the record, so the game may choose another current season as
         // long as this one stays in the save.
         Main().BattlePassData.BattlePassData.Add(id)->ID = id;
         Main().BattlePassData.CurBattlePassID = id;
     },
     [](int id) { return Main().BattlePassData.BattlePassData.Contains(id); }},
    {"last season", [](int id) { Main().BattlePassData.LastBattlePassID = id; }},
    {"furniture", [](int id) { UserData::Instance().GiveNodeItemDirectly(std::to_string(id), lostRoom, {}); },
     [](int id) { return Rooms().GainedNodeItems.Contains(std::to_string(id)); }},
    {"piece that stands somewhere",
     [](int id) {
         // Replaces what stands in room 1 and leaves empty nodes empty. The next entry adds its
         // node afterwards, so that one keeps its own item, 98721.
         for (const auto& [place, node] : Rooms().Rooms.Get(1)->Nodes)
             if (!node->SelectedItemId->empty()) node->SelectedItemId = std::to_string(id);
     }},
    {"place in a room",
     [](int id) {
         const auto node = Rooms().Rooms.Get(1)->Nodes.Add(id);
         node->Status = 2;
         node->SelectedItemId = std::to_string(id);
         Rooms().Rooms.Get(1)->NodeInstallOrder.Add(id);
     },
     [](int id) { return Rooms().Rooms.Get(1)->Nodes.Contains(id); }},
    {"look of a room", [](int id) { AddRoom(2, id); },
     [](int) { return RoomManager::Instance().GetRoom(2) != nullptr; }},
    {"room",
     [](int id) {
         // The check asks for the record and its look, not for where he stands: the game may lead
         // him to another room, but may not rewrite this one.
         AddRoom(lostRoom, id);
         Rooms().CurrentRoom = lostRoom;
     },
     [](int id) { return Rooms().Rooms.Get(lostRoom)->RoomResID == id; }},
    {"room of an event", [](int id) { Rooms().ActivityRoomList.Add(AddRoom(id, id)->Id); },
     [](int id) { return Rooms().ActivityRoomList.Contains(id); }},
    {"chapter", [](int id) { Rooms().CurrentChapter = id; }},
    {"group of levels",
     [](int id) {
         // The flag and the three levels left go with the group, so that the save shows a jump
         // under way.
         Levels().JumpInLevelGroup = id;
         Levels().UseJumpGroup = true;
         Levels().LeftLevelCount4Jump = 3;
     }},
    {"cake",
     [](int id) {
         Levels().CurrentLevelRushActive = id;
         Levels().CurrentLevelRushProgress = 5;
     }},
    {"train",
     [](int id) {
         Levels().LevelTrainID = id;
         Levels().LevelTrainStartTime = CommonUtils::GetCurTime();
     }},
    {"prop", [](int id) { Levels().Bag.Add(id, 5); }, [](int id) { return Levels().Bag.Get(id) == 5; }},
    {"scene", [](int id) { Main().StoryData.FinishedStoryTrigger.Add(id); }},
    {"lesson", [](int id) { Main().Guide.FinishedGuideStep.Add(id); }},
    {"product", [](int id) { Main().IAPData.IAPRecords.Add()->ProductID = std::to_string(id); }},
    {"task", [](int id) { StorageManager::Instance().GetStorage<StorageTovel>()->TaskProcess.Set(id, 5); }},
    {"event",
     [](int id) {
         const auto event = Main().ActivityData.ActivityOpenStates.Add(id);
         // Open from January 2027 to 2099, around the fixture's 5 May 2027, so the dates give no
         // reason to pass over the event.
         event->OpenDate = std::string("2027-1-1");
         event->EndDate = std::string("2099-1-1");
     }},
};

class GoneRowsTest : public EventTest {
protected:
    GoneRowsTest() : EventTest({2027, 5, 5, 12}) {}

    // Each thing that has gone may be named in the log, and not for ever.
    void ExpectFewLines(const std::string& where) {
        // Counts equal lines: six different errors pass, the same one six times fails. An error
        // that comes with each frame is soon over five.
        std::map<std::string, int> lines;
        std::istringstream text(Errors());
        for (std::string line; std::getline(text, line);) ++lines[line];
        for (const auto& [line, count] : lines) EXPECT_LE(count, 5) << where << ": " << line;
    }
};

TEST_F(GoneRowsTest, HePlaysOnWithAllThatIsHis) {
    EXPECT_TRUE(ComesToRest());
    RoomManager::Instance().CurrentInRoom()->BuyNode(400101, {});
    Levels().PlayedLevelCount = Levels().MainLevelCount = 70;
    // Works from the address within the table, so the loops must take the entries by reference; a
    // copy has no place in it. As the ids differ, a log line with 98723 points to the entry for
    // the room.
    const auto numberOf = [](const Number& number) { return 98700 + int(&number - numbers); };
    for (const Number& number : numbers) number.write(numberOf(number));
    StorageManager::Instance().SaveToLocal();

    End();
    Begin();
    ASSERT_TRUE(Comes([] { return Place() == "Login LoginScene"; }));
    const Store store;
    const Videos videos;
    ComeHome();
    ExpectFewLines("home");
    EXPECT_TRUE(ComesToRest());
    ExpectFewLines("home at rest");
    for (const char* window :
         {UINameConst::UIInventory, UINameConst::UIChoseRoom, UINameConst::Mail, UINameConst::UISpin,
          UINameConst::UIBattlePass, UINameConst::UIRVShop, UINameConst::UISafeBox, UINameConst::UIRVMarket,
          UINameConst::UILevelRush, UINameConst::UILevelTrain, UINameConst::GameShopPanel,
          UINameConst::UIFurnitureShop}) {
        UIManager::Instance().OpenWindow(window);
        Play(1);
        EXPECT_TRUE(ComesToRest()) << window;
        // Read after each window, so that a line which goes over five is reported with the window
        // where that happened.
        ExpectFewLines(window);
    }

    UIMainGroupController::PlayGame();
    ASSERT_TRUE(Comes(CanPlay));
    for (int triples = 0; triples < 3; ++triples) TapThreeAlike();
    ExpectFewLines("level");
    // The three triples show that the board takes taps; the win is then called directly and does
    // not depend on the tiles.
    LevelDataModel::Instance().GameVictory();
    ComeHome();
    EXPECT_TRUE(ComesToRest());
    ExpectFewLines("home again");
    // Asked last, because the game could still throw something away in a window or after the win.
    for (const Number& number : numbers) EXPECT_TRUE(number.isKept(numberOf(number))) << number.name;
}

// The second train had these levels in December 2026.
TEST_F(GoneRowsTest, HisTrainGoesOnToItsLastChest) {
    EXPECT_TRUE(ComesToRest());
    // The same noon at which the fixture starts. Day 0 of the train is this date, and day n comes
    // n days later.
    const DateTime first = DateTime(2027, 5, 5, 12);
    StorageM3Game& saved = Levels();
    saved.PlayedLevelCount = saved.MainLevelCount = 60;
    saved.ParticipatedTrain.Add(1);
    saved.LevelTrainID = 2;
    saved.LevelTrainStartTime = first.Milliseconds();
    // Days 0 to 3 get one level each, 22015 to 22018. Later days have no record in the save, so
    // the game has to find levels for them.
    for (int day = 0; day < 4; ++day) {
        saved.TrainDayData.Add(day)->DayIndex = day;
        saved.TrainDayData.Get(day)->Levels.Add(22015 + day);
    }
    // Day 0 is done before the restart, which is why the loop below begins with day 1.
    saved.TrainDayData.Get(0)->LevelStates.Set(22015, 2);
    saved.TrainDayData.Get(0)->HasFinished = true;
    StorageManager::Instance().SaveToLocal();

    End();
    // The date moves while the game is ended, so the next start finds itself on day 3 with days 1
    // and 2 still unplayed.
    SetDate(first.AddDays(3));
    Begin();
    ASSERT_TRUE(Comes([] { return Place() == "Login LoginScene"; }));
    auto& trains = InGameLevelSubSystem::Instance();
    for (int day = 1; day < 14; ++day) {
        SCOPED_TRACE(day);
        // Days 1, 2 and 3 are played on 8 May, day 4 on 9 May, day 13 on 18 May. Without the max
        // the date would go back behind that of the restart.
        SetDate(first.AddDays(std::max(day, 3)));
        if (day > 4) {  // By now he knows the way.
            // Has to come first: the record of the day is read in the next line, and the test
            // wrote none for these days.
            trains.UpdateLevelTrain();
            EXPECT_TRUE(trains.TrainLevelPassed(day, Levels().TrainDayData.Get(day)->Levels[0]));
            continue;
        }
        ComeHome();
        EXPECT_TRUE(ComesToRest());
        UIManager::Instance().OpenWindow(UINameConst::UILevelTrain, Args{day});
        Play(1);
        // Ends the test if the button is not there, since without a level the win below would mean
        // nothing.
        ASSERT_TRUE(Press(UINameConst::UILevelTrain, "Root/CheckInGroup/ButtonPlay"));
        ASSERT_TRUE(Comes(CanPlay));
        LevelDataModel::Instance().GameVictory();
        Play(1);
        EXPECT_TRUE(trains.IsTrainDayPlayedOut(day));
    }
    // By now 14 days are done, 0 to 13, so the chests for 4, 8, 12 and 14 days are due, and none
    // may be empty.
    for (const int days : {4, 8, 12, 14}) EXPECT_FALSE(trains.TakeTrainChest(days).empty()) << days;
    EXPECT_EQ(Errors(), "");
}

}  // namespace
