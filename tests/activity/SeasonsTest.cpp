/*
 * Checks what the events of a year have in common, from the first steps into them to what is left
 * after their end. The table of seasons supplies the parameters for most suites, so a new event is
 * tested by adding its line. The fixtures build on EventTest, which is given the date to begin on;
 * the tests then move the date, come home from a level or start the game again, and ask
 * ActivitySubSystem which event is open. Events with a room are reached as RoomActivity, and the
 * beach, which has none, takes its own branch where the two differ.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <iterator>
#include <ostream>
#include <string>
#include <string_view>
#include <vector>

#include "activity/ActivitySubSystem.h"
#include "activity/beach/ActivitySummerBeach.h"
#include "activity/christmas/ActivityChristmas2021.h"
#include "activity/events/RoomActivity.h"
#include "activity/thanksgiving/ActivityThanksGiving2021.h"
#include "deco/decorating/UIDecorationMainController.h"
#include "deco/inventory/InventorySubSystem.h"
#include "home/formats/RoomRows.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomManager.h"
#include "home/visit/StateInHome.h"
#include "scenes/ClientMgr.h"
#include "scenes/SceneFsm.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/UserData.h"
#include "support/Day.h"
#include "support/EventHome.h"
#include "support/PackedWorld.h"
#include "support/PlayedGame.h"
#include "support/Store.h"
#include "support/Videos.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

// What holds for all events of the year.

namespace {

// The Christmas node whose level is played and whose won levels Winnings counts. Both have to use
// the same node, or a win would not show.
constexpr int fireplace = 4990202;

// The lines of the table fill these fields by position, so their order here is fixed by the table.
// The last two may be left out.
struct Season {
    const char* name;   // Of its folder and its buttons.
    const char* day;    // On which its steps file begins.
    const char* steps;  // From the title into the event.
    // The tests count days and minutes from this moment, both before and after it.
    DateTime end;
    // A window with something for a video, and for a price.
    const char* window;
    // The beach names another button for its video; the other events use this path.
    const char* video = "Root/MiddleGroup/Item3/ButtonWatch";
    const char* purchase = "Root/MiddleGroup/Item1/ButtonBuy";
};
// Lets a failing test print the name of the season as its parameter.
std::ostream& operator<<(std::ostream& out, const Season& season) { return out << season.name; }

// The years differ on purpose: the two winter events begin in 2026, and Christmas ends in 2027.
// NeverClosedTest relies on all the ends lying after 1 October 2026 and before 10 November 2027.
const Season seasons[] = {
    {"ValentineDay", "2027-2-1", "valentine", {2027, 2, 18}, "ValentineDay/UIValentineDayGift"},
    {"Easter", "2027-3-20", "easter", {2027, 4, 4}, "Easter/UIEaster"},
    {"SummerBeach",
     "2027-7-1",
     "summer_beach",
     {2027, 8, 15},
     "SummerBeach/UIFailureConcern",
     "Root/UI/MiddleGroup2/ButtonPlayOn"},
    {"ThanksGiving", "2026-11-10", "thanksgiving", {2026, 11, 29}, "ThanksGiving/UIThanksGivingGift"},
    {"Christmas", "2026-12-10", "christmas", {2027, 1, 7}, "Christmas/UIChristmasGift"},
};
// With the five lines above, End is 6. A further type before it makes it 7, and the build stops
// until the table has a sixth line.
static_assert(std::size(seasons) == std::size_t(ActivityType::End) - 1, "each event has its line above");

// Some of them, wherever a new one has its line.
std::vector<Season> SeasonsWhere(bool (*isOne)(std::string_view name)) {
    // Hands only the name of each season to the condition and copies the matches in the order of
    // the table. The condition is a plain function pointer, so a lambda passed here can't capture
    // anything.
    std::vector<Season> found;
    std::ranges::copy_if(seasons, std::back_inserter(found), isOne, &Season::name);
    return found;
}

// ---- Its beginning ----

class SeasonStepsTest : public testing::TestWithParam<Season> {};

TEST_P(SeasonStepsTest, LeadsFromTheTitleIntoTheEvent) {
    // The date comes from the same line as the file of steps, since the steps fit only a game that
    // begins on that day.
    PlayedGame().Play(ReadWhole(std::string("tests/activity/") + GetParam().steps + ".steps"),
                      {"--date", GetParam().day});
}
INSTANTIATE_TEST_SUITE_P(All, SeasonStepsTest, testing::ValuesIn(seasons));

// Many never close the game.
class NeverClosedTest : public EventTest, public testing::WithParamInterface<Season> {
protected:
    NeverClosedTest() : EventTest({2026, 10, 1, 12}) {}

    // Sets the date first and then plays the way through a level and back, because it is on the
    // way home that the game looks for events. Gives the first open event, or null if there is
    // none.
    static Activity* ComeHomeOn(const DateTime& day) {
        SetDate(day);
        Enter(10001);
        EXPECT_TRUE(Comes(IsPlaying));
        ComeHome();
        const auto open = ActivitySubSystem::Instance().GetOpeningActivities();
        return open.empty() ? nullptr : open.front();
    }
};

TEST_P(NeverClosedTest, MeetsTheEventOnTheFirstWayHomeOfADay) {
    StateInHome::Instance().Checks = {};
    EXPECT_FALSE(ActivitySubSystem::Instance().HasActivity());
    // Three days before the end, so the visits below fall on both sides of it. Easter ends on 4
    // April: the first visit is on 1 April, the next on the 2nd, and the one five days later on
    // the 6th.
    const DateTime day = GetParam().end.AddDays(-3);
    Activity* event = ComeHomeOn(day);
    ASSERT_TRUE(event);
    // The beach has no room and skips this part.
    if (auto* withRoom = dynamic_cast<RoomActivity*>(event)) {
        EXPECT_EQ(withRoom->event.room, withRoom->GetActivityRoomID()) << "its entry, and its rules";
        // The room may not be ready at once, and it is entered only when it is.
        EXPECT_TRUE(Comes([=] { return withRoom->IsRoomReady(); }));
        withRoom->EnterRoom();
        EXPECT_TRUE(Comes([=] { return withRoom->CurrentRoom() != nullptr; }));
    }
    // The same object is expected, not just an event of the same kind.
    EXPECT_EQ(ComeHomeOn(day.AddDays(1)), event);
    EXPECT_TRUE(SceneObject::FindActive(GetParam().name)) << "its entrance isn't there";
    EXPECT_EQ(ComeHomeOn(day.AddDays(5)), event) << "what is over stays until the next one begins";
    // More than ten months after each end but that of Thanksgiving and Christmas would miss the
    // point; what counts is that another object has taken the place of the old one.
    const Activity* next = ComeHomeOn({2027, 11, 10, 12});
    EXPECT_TRUE(next && next != event);
}
INSTANTIATE_TEST_SUITE_P(All, NeverClosedTest, testing::ValuesIn(seasons));

// What can be used there, and nothing else, has its entrance say so.
class NewsTest : public EventTest, public testing::WithParamInterface<Season> {
protected:
    // The parameter can be read here already, because googletest sets it before it creates the
    // fixture.
    NewsTest() : EventTest(GetParam().end.AddDays(-3)) {}
};

TEST_P(NewsTest, TheEntranceShowsWhatWaits) {
    StateInHome::Instance().Checks = {};
    // Makes the game believe that he comes out of a level.
    ClientMgr::Instance().EnterScene = SceneType::TileGame;
    auto* event = dynamic_cast<RoomActivity*>(ActivitySubSystem::Instance().GetOpeningActivities().front());
    ASSERT_TRUE(event && Comes([=] { return event->IsRoomReady(); }));
    const SceneObject* entrance = UIMainGroupController::Instance()->Owner().Find(event->GetEntranceOnMain());
    // The zero stands between two other counts, so the hint has to vanish when the currency runs
    // out and come back when there is some again.
    for (const int count : {1, 0, 2}) {
        UserData::Instance().SetRes(event->event.currency, count);
        Play(0.1f);
        EXPECT_EQ(entrance->Find("UIHint")->IsActive(), count > 0);
    }
}
INSTANTIATE_TEST_SUITE_P(BellsAndPumpkins, NewsTest,
                         testing::ValuesIn(SeasonsWhere([](std::string_view name) {
                             return name == "ThanksGiving" || name == "Christmas";
                         })));

// ---- The day's gift ----

// It comes on each of ten days, also to somebody who never plays the level that the event has for him.
class DaysGiftTest : public EventTest, public testing::WithParamInterface<DateTime> {
protected:
    DaysGiftTest() : EventTest(GetParam()) {}

    static void OpenEventLevel() {
        auto& events = ActivitySubSystem::Instance();
        // At Christmas a level belongs to a node of the room, so the room is entered and the node
        // played.
        if (auto* christmas = events.GetActivity<ActivityChristmas2021>()) {
            christmas->EnterRoom();
            EXPECT_TRUE(Comes([] { return UIMainGroupController::Instance()->CanStart(); }));
            christmas->PlayNode(fireplace);
            EXPECT_TRUE(Comes(CanPlay));
        }
        // Other events open their level after some wins. Ten tries are the limit, so an event that
        // never opens one can't hang the test.
        for (int win = 0; win < 10 && !events.ShouldPlayActivityLevel(); ++win) events.LevelPassed(true);
    }
    // Has a side effect: a true result means that the gift has been given and its window opened. A
    // second call on the same day must give false.
    static bool IsGiftThere() {
        ClientMgr::Instance().EnterScene = SceneType::TileGame;
        return StateInHome::CheckDailyLoginPopup();
    }
};

TEST_P(DaysGiftTest, ComesWhateverTheEventHasOpen) {
    OpenEventLevel();
    StateInHome::Instance().Checks = {};
    UIManager::Instance().CloseAllWindows();
    ComeHome();
    // All ten days lie within the events. From 10 December, for instance, they run to the 19th,
    // and Christmas ends on 7 January.
    for (int day = 0; day < 10; ++day) {
        SetDate(GetParam().AddDays(day));
        ASSERT_TRUE(Comes([] { return StateInHome::Instance().MayPopUp(); }));
        const auto diamonds = [] { return UserData::Instance().GetRes(ResourceId::Diamond); };
        const int before = diamonds();
        EXPECT_TRUE(IsGiftThere()) << "on day " << day;
        // Counted while the window is still open, so the diamonds must be his before he closes it.
        const int given = diamonds();
        EXPECT_GT(given, before) << "it is his, however he leaves";
        EXPECT_FALSE(IsGiftThere());
        UIManager::Instance().CloseWindow(UINameConst::UIDailyBonus, true);
        // Opening the window by hand must not pay a second time.
        UIManager::Instance().OpenWindow(UINameConst::UIDailyBonus);
        EXPECT_EQ(diamonds(), given) << "its window only shows it";
        UIManager::Instance().CloseWindow(UINameConst::UIDailyBonus, true);
    }
}
INSTANTIATE_TEST_SUITE_P(Seasons, DaysGiftTest,
                         testing::Values(DateTime(2027, 7, 5, 12), DateTime(2026, 12, 10, 12),
                                         DateTime(2027, 3, 20, 12)));

// ---- Its last evening, and the next start ----

class SeasonEndTest : public EventTest, public testing::WithParamInterface<Season> {
protected:
    // In milliseconds, so five of them are 300000.
    static constexpr int minutes = 60 * 1000;

    // The base class begins the game first, then the event member is filled, and only then does
    // this body run. The beach leaves that member null.
    SeasonEndTest() : EventTest(GetParam().end.AddMilliseconds(-5 * minutes)) {
        if (event) event->EnterRoom();
        EXPECT_TRUE(ComesToRest());
    }

    // The fixture begins five minutes before the end, so this moves the date ten minutes on.
    static void PassItsEnd() { SetDate(GetParam().end.AddMilliseconds(5 * minutes)); }
    // Each kind of event has its own way into a level. The beach gets two wins beforehand and then
    // starts the event's own game; Christmas plays its node, and the rest use the ordinary button.
    void BeginLevel() const {
        auto* beach = ActivitySubSystem::Instance().GetActivity<ActivitySummerBeach>();
        if (beach) {
            for (int win = 1; win < 3; ++win) beach->ActivityLevelPassed(true);
            UIMainGroupController::Instance()->PlayActivityGame();
        } else if (auto* christmas = dynamic_cast<ActivityChristmas2021*>(event.Get())) {
            christmas->PlayNode(fireplace);
        } else {
            UIMainGroupController::PlayGame();
        }
    }
    // All that the event has brought him so far.
    int Winnings() const {
        // The progress is multiplied by 20 before the fraction is cut off, so a rise of a
        // twentieth counts as one. A much smaller one could be lost.
        if (!event) return int(20 * InventorySubSystem::Instance().GetTileProgress(100301));
        int levels = 0;
        if (dynamic_cast<ActivityChristmas2021*>(event.Get()))
            levels = ActivityChristmas2021::Places().WonLevels(fireplace);
        if (const auto* barn = dynamic_cast<ActivityThanksGiving2021*>(event.Get()))
            levels = barn->GetHarvest().wins;
        // Adds levels and currency, which are different things, so the sum means something only
        // when compared with an earlier one. Christmas and Thanksgiving count their won levels,
        // and for the others that part is 0.
        return levels + UserData::Instance().GetRes(event->event.currency);
    }
    // Takes something there, and has it only when the event is over.
    void TakeLate(const char* button) {
        // Both a store and videos are there, so one function serves either button. Below, only the
        // one that was really asked gets its answer.
        Store store;
        Videos videos;
        UIManager::Instance().OpenActivityWindow(GetParam().window);
        Play(1);
        // Taken before the press, so that anything the button brings counts, even if it came at
        // once.
        const int before = Winnings();
        ASSERT_TRUE(Press(GetParam().window, button));
        PassItsEnd();
        Play(1);
        if (!store.asked.empty()) store.answer(true, store.asked.back());
        if (!videos.asked.empty()) videos.asked.back()(true);
        EXPECT_GT(Winnings(), before);
        EXPECT_TRUE(ComesToRest());
    }
    // The date is set between the end of one game and the beginning of the next, so that the new
    // start already finds it.
    static void StartAgain(const DateTime& now) {
        End();
        SetDate(now);
        Begin();
        ASSERT_TRUE(Comes([] { return Place() == "Login LoginScene"; }));
        ComeHome();
        EXPECT_TRUE(ComesToRest());
    }
    void ExpectOnlyItsRoom(int daysLater) {
        // Asked before the restart, after which no event is expected to be open. A 0 stands for an
        // event without a room.
        const int room = event ? event->GetActivityRoomID() : 0;
        StartAgain(GetParam().end.AddDays(daysLater).AddMilliseconds(5 * minutes));
        EXPECT_FALSE(ActivitySubSystem::Instance().HasActivity());
        EXPECT_FALSE(SceneObject::FindActive(GetParam().name)) << "a button is left";
        if (room == 0) return;
        // The event and its button are gone, but he must still be able to go into the room.
        ClientMgr::Instance().BeforeEnterWorld({.DestRoomID = room});
        EXPECT_TRUE(Comes([room] {
            const Room* current = RoomManager::Instance().CurrentInRoom();
            return current && current->Id() == room;
        }));
        EXPECT_TRUE(ComesToRest());
    }

    static RoomActivity* OpenEvent() {
        const auto open = ActivitySubSystem::Instance().GetOpeningActivities();
        EXPECT_EQ(open.size(), 1u);
        return open.empty() ? nullptr : dynamic_cast<RoomActivity*>(open.front());
    }

    // Filled before the constructor's body, which enters the room. The cast gives null for the
    // beach, and the rest of the class takes null as an event without a room.
    Ref<RoomActivity> event = OpenEvent();
};

TEST_P(SeasonEndTest, ALevelThatIsWonAfterItCounts) {
    BeginLevel();
    ASSERT_TRUE(Comes(CanPlay));
    // Counted after the level has begun, because beginning one at the beach already brings two
    // wins.
    const int before = Winnings();
    PassItsEnd();
    Play(1);
    LevelDataModel::Instance().GameVictory();
    EXPECT_GT(Winnings(), before);
    EXPECT_TRUE(ComesToRest());
    ExpectOnlyItsRoom(0);
}

TEST_P(SeasonEndTest, AVideoThatEndsAfterItPays) {
    TakeLate(GetParam().video);
    ExpectOnlyItsRoom(0);
}

INSTANTIATE_TEST_SUITE_P(All, SeasonEndTest, testing::ValuesIn(seasons));

// The beach has none, and sells nothing.
class SeasonWithRoomTest : public SeasonEndTest {};

// What was paid for in money opens it once more, for two days.
TEST_P(SeasonWithRoomTest, WhatIsPaidForAfterItIsHis) {
    // The two extra days are over by the third, so this restart must find the event closed again.
    TakeLate(GetParam().purchase);
    ExpectOnlyItsRoom(3);
}

// And next year all of it still stands there.
TEST_P(SeasonWithRoomTest, TheLastPlaceOfItsRoomEndsInAFeast) {
    Room& room = *event->CurrentRoom();
    int last = 0;
    // Buys each open main node once the following one has been found, so the last is left over.
    // With nodes a, b and c open, b leads to buying a, c to buying b, and c remains for the window
    // below.
    for (const TableRoom_Node* node : room.Data().GetAllNode()) {
        if (!node->IsMainNode() || room.Data().IsNodeOwned(node->id)) continue;
        if (last) room.BuyNode(last, {});
        last = node->id;
    }
    room.Data().unlockNode(last);
    // Enough currency that the last node doesn't fail for its price.
    UserData::Instance().SetRes(event->event.currency, 1000);
    UIDecorationMainController::PutUp(last);
    Play(1);
    ASSERT_TRUE(Press(UINameConst::UIDecorationMain,
                      "SelectUI/SelectFurnituresGroup/SureSelectButton/SureSelectButton"));
    EXPECT_TRUE(TapsOnUntil([this] {
        return UIManager::Instance().GetOpenedWindowByPath(event->event.Window("FinishRoom")) != nullptr;
    }));
    EXPECT_TRUE(ComesToRest());

    // Five minutes before the end of the event a year later, when it is open again.
    StartAgain(GetParam().end.AddDays(365).AddMilliseconds(-5 * minutes));
    // Fetched anew, since the old reference belongs to the game that was ended.
    event = OpenEvent();
    EXPECT_TRUE(event && event->IsRoomFinished());
}

INSTANTIATE_TEST_SUITE_P(All, SeasonWithRoomTest, testing::ValuesIn(SeasonsWhere([](std::string_view name) {
                             return name != "SummerBeach";
                         })));

}  // namespace
