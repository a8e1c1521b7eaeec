/*
 * Tests the list of rooms: which button the card of a chosen room offers, that the last of several
 * quick taps decides, and that a lesson leads into the second room. The fixture finishes room 1 so
 * that room 2 is open. The tests then open the list, tap rooms in it and read the two cards that
 * slide past each other. The helpers that look into the list need it to be open.
 */
#include <gmock/gmock.h>

#include <algorithm>

#include "deco/guide/GuideSubSystem.h"
#include "engine/ui/Button.h"
#include "engine/ui/Touch.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "support/Levels.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// A player at home, with the first room finished and the second one open.
class RoomListTest : public LevelTest {
protected:
    RoomListTest() {
        Press(UINameConst::UILogin, "ButtonGroup/PlayButton");
        Comes([] { return IsAtHome() && CurrentRoom() == 1; });
        RoomManager::Instance().CurrentInRoom()->DebugFinish();
        Play(1);
    }

    static int CurrentRoom() {
        const Room* room = RoomManager::Instance().CurrentInRoom();
        // 0 stands for being in no room, so a wait for a certain room just goes on in the
        // meantime.
        return room ? room->Id() : 0;
    }
    static SceneObject& List() {
        return UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIChoseRoom)->Owner();
    }
    static void Choose(int room) {
        const std::string content = "Root/Scroll View/Viewport/Content/Room ";
        List().GetAt<Button>(content + std::to_string(room))->Tap();
    }
    // What the card at rest offers: "ButtonGo", or nothing. The other one is there while they slide.
    static std::string Offered(const std::string& card = "RomeItem2") {
        std::string offered;
        // The names of all active buttons are joined, so two at once give a text such as
        // "ButtonGoButtonLocked", which fits no expectation.
        for (const std::string button : {"ButtonGo", "ButtonReturn", "ButtonLocked"})
            if (List().Find("Root/RoomInformation/" + card + "/Content/" + button)->IsActive())
                offered += button;
        return offered;
    }
};

TEST_F(RoomListTest, OffersWhatEachRoomAllows) {
    UIManager::Instance().OpenWindow(UINameConst::UIChoseRoom);
    EXPECT_EQ(Offered(), "ButtonReturn");
    // The list opens on room 1, where the player is, so its card is the first to slide away.
    std::pair<int, std::string> last{1, "ButtonReturn"};
    for (const auto& next : std::vector<std::pair<int, std::string>>{
             {2, "ButtonGo"}, {3, "ButtonLocked"}, {99, ""}, {1, "ButtonReturn"}}) {
        Choose(next.first);
        // The cards lie in the order of the room numbers, whichever way one goes. From 2 to 3 the
        // left one says "ButtonGo" and the right one "ButtonLocked"; from 99 back to 1 the left
        // one says "ButtonReturn" and the right one nothing. std::minmax returns references, so
        // last may change only after both checks.
        const auto& [left, right] = std::minmax(last, next);
        EXPECT_EQ(Offered("RomeItem1") + ", " + Offered(), left.second + ", " + right.second) << next.first;
        Play(1);
        EXPECT_EQ(Offered(), next.second) << next.first;
        last = next;
    }
}

TEST_F(RoomListTest, OnlyTheLatestOfQuickTapsCounts) {
    UIManager::Instance().OpenWindow(UINameConst::UIChoseRoom);
    for (const int room : {3, 99, 2}) {
        // Only 0.05 seconds lie between the taps, so each one comes while the cards may still be
        // sliding for the one before.
        Choose(room);
        Play(0.05f);
    }
    Play(1);
    EXPECT_EQ(Offered(), "ButtonGo");
    ASSERT_TRUE(Press(UINameConst::UIChoseRoom, "Root/RoomInformation/RomeItem2/Content/ButtonGo"));
    EXPECT_TRUE(Comes([] { return CurrentRoom() == 2; }));
}

TEST_F(RoomListTest, ALessonLeadsIntoTheSecondRoom) {
    // The finished steps are cleared before Init, so that the guide starts with none of them done.
    StorageManager::Instance().GetStorage<StorageMain>()->Guide.FinishedGuideStep.Clear();
    GuideSubSystem::Instance().Init();
    UIManager::Instance().OpenWindow(UINameConst::UIChoseRoom, Args{2});
    // Gives nothing while no active object is called Hole or no place on it can be touched. The
    // place is asked for again at the tap, so that it is the current one.
    const auto hole = [] {
        const SceneObject* hole = SceneObject::FindActive("Hole");
        return hole ? Touch::PlaceOn(*hole) : std::nullopt;
    };
    ASSERT_TRUE(Comes([hole] { return hole().has_value(); }));
    Tap(*hole());
    EXPECT_TRUE(Comes([] { return CurrentRoom() == 2; }));
}

}  // namespace
