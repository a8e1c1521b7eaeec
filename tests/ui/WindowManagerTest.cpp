/*
 * Pins down how windows cover, replace, hide and close each other, and how the touch mask is
 * shared. The tests open the windows A, B and Quick, then compare two things: Seen, which lists
 * the visible windows from the lowest to the topmost, and Recorder::Said, which gives what the
 * windows were told, in order. Closing may take time, so Left lets half a second pass before it
 * looks. CloseWindow without true only hides a window; with true the window goes for good.
 */
#include <gmock/gmock.h>

#include "support/Windows.h"
#include "ui/ConflictDialogManager.h"
#include "ui/UIRoot.h"
#include "ui/UITouchMaskController.h"

namespace {

class WindowManagerTest : public WindowsTest {
protected:
    static UIWindow& Open(const std::string& path, UIWindowType type = UIWindowType::PopupTip) {
        return *Windows().OpenTovelingWindow(path, type);
    }
    // What is left after a while, and what the windows have been told until then.
    static std::string Left() {
        Play(0.5f);
        return Seen();
    }
};

TEST_F(WindowManagerTest, ANewWindowCoversTheTopmostOrTakesItsPlace) {
    // A popup leaves everything below it open. A normal window takes the place of the topmost one
    // alone: of A and B only B goes, even if it is leaving already. If B was destroyed, A is the
    // topmost and goes; a fixed B isn't on the stack, so again A goes and B stays.
    const struct {
        const char* name;
        std::function<void()> before;
        UIWindowType type;
        std::string left;
    } cases[] = {
        {"a popup", [] { Open("B"); }, UIWindowType::PopupTip, "A B Quick"},
        {"over one", [] { Open("B"); }, UIWindowType::Normal, "A Quick"},
        {"over one that leaves", [] { Open("B").CloseWindowWithinUIMgr(true); }, UIWindowType::Normal,
         "A Quick"},
        {"over one that was destroyed", [] { Open("B").Owner().Destroy(); }, UIWindowType::Normal, "Quick"},
        {"over one that isn't on the stack", [] { Open("B", UIWindowType::Fixed); }, UIWindowType::Normal,
         "B Quick"},
    };
    for (const auto& [name, before, type, left] : cases) {
        Open("A");
        before();
        Open("Quick", type);
        EXPECT_EQ(Left(), left) << name;
        Windows().CloseAllWindows();
    }
}

TEST_F(WindowManagerTest, FriendsStayOpenUnderAWindow) {
    files["Configs/Toveling/CommonConfig/conflict"] =
        R"({"order": [{"DialogName": "Quick", "Friends": ["A"]}, {"DialogName": "Quick", "Friends": ["B"]}]})";
    ConflictDialogManager::Instance().InitConfigs();
    for (const char* below : {"A", "B"}) Open(below);
    Open("Quick", UIWindowType::Normal);
    EXPECT_EQ(Left(), "A Quick") << "only the first row of a window counts";
    Windows().CloseWindow("Quick", true);
    // Now A itself is the topmost, and would have to make room if the first row didn't name it as
    // a friend.
    Open("Quick", UIWindowType::Normal);
    EXPECT_EQ(Left(), "A Quick");
}

TEST_F(WindowManagerTest, ACoveredWindowComesBackByTheEndOfThoseAboveIt) {
    Open("A");
    Open("B");
    Open("Quick");
    Left();
    // Throws away what was told while the windows opened, so that the next check sees only what
    // follows.
    Recorder::Said();
    // A is still open below the others, so it isn't made anew: it is told Opened, but not Awake.
    // The topmost window goes before A comes, the one between them afterwards.
    Open("A");
    EXPECT_EQ(Left(), "A");
    EXPECT_EQ(Recorder::Said(), "Quick.Closed A.Opened A.Appeared B.Closed");
}

TEST_F(WindowManagerTest, ShowsWhatLiesBelowTheWindowThatGoes) {
    // Quick goes, and the first window below it that isn't gone or leaving is told Reloaded. A
    // hidden B still counts and comes back; if B is closed or on its way out, it is A's turn. A
    // window that leaves by itself needs time, so its Closed comes after that of Quick.
    const struct {
        const char* name;
        std::function<void()> covered;
        std::string told;
    } cases[] = {
        {"one that is shown", [] {}, "Quick.Closed B.Reloaded"},
        {"one that was hidden meanwhile", [] { Windows().CloseWindow("B"); },
         "B.Hidden Quick.Closed B.Reloaded"},
        {"one that has gone", [] { Windows().CloseWindow("B", true); }, "B.Closed Quick.Closed A.Reloaded"},
        {"one that leaves itself", [] { Windows().GetOpenedWindowByPath("B")->CloseWindowWithinUIMgr(true); },
         "Quick.Closed B.Closed A.Reloaded"},
    };
    for (const auto& [name, covered, told] : cases) {
        Open("A");
        Open("B");
        Open("Quick");
        Left();
        Recorder::Said();
        covered();
        Windows().CloseWindow("Quick", true);
        Left();
        EXPECT_EQ(Recorder::Said(), told) << name;
        Windows().CloseAllWindows();
    }
}

TEST_F(WindowManagerTest, LayersLieAboveEachOtherAndTheLastOpenedOnTop) {
    Windows().OpenTovelingWindow("A", UIWindowLayer::Notice);
    Windows().OpenTovelingWindow("B", UIWindowLayer::Normal);
    Windows().OpenTovelingWindow("Quick", UIWindowLayer::Normal);
    EXPECT_EQ(Seen(), "B Quick A");
    // B exists already, so the new layer and type don't move it to the top. It only rises above
    // Quick within its own layer and stays below A, which is a notice.
    Windows().OpenTovelingWindow("B", UIWindowLayer::Max, UIWindowType::Fixed);
    EXPECT_EQ(Seen(), "Quick B A") << "a window keeps the layer that it was made for";
    EXPECT_EQ(UIRoot::Instance().mRoot->Children().back()->name, "UIEffect");

    // The mask names layers to leave out. Without the notices B is the topmost; -1 has every bit
    // set, so no layer is left to search.
    const auto top = Windows().GetTopWindow(UIManager::LayerMask(UIWindowLayer::Notice));
    EXPECT_EQ(top.window->WindowName(), "B");
    EXPECT_EQ(top.layer, UIWindowLayer::Normal);
    EXPECT_EQ(Windows().GetTopWindow(-1).window, nullptr);
}

TEST_F(WindowManagerTest, AHigherRankIsInTheWayUnlessTheyAreFriends) {
    files["Configs/Toveling/CommonConfig/conflict"] =
        R"({"order": [{"DialogName": "A", "OrderId": 1}, {"DialogName": "B", "OrderId": 2},
                      {"DialogName": "Quick", "OrderId": 3, "Friends": ["B"]}]})";
    auto& ranks = ConflictDialogManager::Instance();
    ranks.InitConfigs();
    EXPECT_EQ(ranks.GetWindowOrder("B"), 2);
    EXPECT_EQ(ranks.GetWindowOrder("b"), -1);
    const std::vector<UIWindow*> windows = {&Open("A"), &Open("B"), &Open("Quick")};
    const auto isInTheWay = [&](const char* window) { return ranks.CheckConflict(window, windows); };
    // A has rank 1, and both B with 2 and Quick with 3 stand above it. For B only Quick ranks
    // higher, but Quick names B as a friend. Nothing ranks above Quick, and a name without a row
    // has nothing in its way.
    EXPECT_TRUE(isInTheWay("A"));
    EXPECT_FALSE(isInTheWay("B")) << "its friend is";
    EXPECT_FALSE(isInTheWay("Quick"));
    EXPECT_FALSE(isInTheWay("Unknown"));
    // Hides them without ending them, so the pointers in the list stay valid while the windows no
    // longer count.
    for (const char* window : {"Quick", "B"}) Windows().CloseWindow(window);
    EXPECT_FALSE(isInTheWay("A")) << "nobody sees them";
}

// ---- Many at once ----

TEST_F(WindowManagerTest, AllWindowsGoAtOnceAndLeaveNothingBehind) {
    // A is still leaving when all windows are closed, so its callback is owed. It has to run after
    // the closing, or Quick would be swept away with the others.
    Open("A").CloseWindowWithinUIMgr(true, [] { Windows().OpenWindow("Quick"); });
    Open("B");
    UITouchMaskController::ShowMask();
    const TouchMaskHold hold = TouchMaskHold::Take();
    EXPECT_EQ(Seen(), "A B UITouchMask");
    Recorder::Said();
    Windows().CloseAllWindows();
    EXPECT_EQ(Recorder::Said(), "B.Closed A.Closed Quick.Awake Quick.Opened");
    EXPECT_EQ(Left(), "Quick") << "what an owed callback opens stays";

    // The mask went with the windows, though neither ShowMask nor the first hold was given back. A
    // new hold must bring it up again rather than rely on the old count.
    const TouchMaskHold next = TouchMaskHold::Take();
    EXPECT_EQ(Seen(), "Quick UITouchMask");
}

TEST_F(WindowManagerTest, ATripTakesOnlyTheWindowsAlongThatWereThere) {
    Open("A");
    Open("B").CloseWindowWithinUIMgr(true, [] { Recorder::Say("closed"); });
    const TouchMaskHold hold = TouchMaskHold::Take();
    // Only A and B are remembered here. Quick comes later, and the mask isn't taken along although
    // it is already up.
    Windows().SaveExistWindows();
    Open("Quick");
    Recorder::Said();
    // The first round closes the saved windows and runs the callback that B still owes. It also
    // empties the list, so the second round does nothing.
    for (int round = 0; round < 2; ++round) {
        Windows().RemoveSavedWindows();
        EXPECT_EQ(Recorder::Said(), round == 0 ? "A.Closed B.Closed closed" : "");
        EXPECT_EQ(Seen(), "UITouchMask Quick");
    }
}

// ---- The touch mask ----

class TouchMaskTest : public WindowsTest {};

TEST_F(TouchMaskTest, StaysAsLongAsAnybodyHoldsIt) {
    TouchMaskHold first = TouchMaskHold::Take();
    {
        const TouchMaskHold second = TouchMaskHold::Take();
        // The right side is taken before the old hold is given up, so the count goes 1, 2, 3, 2
        // and the mask doesn't go down in between. The end of the block leaves 1.
        first = TouchMaskHold::Take();
        EXPECT_EQ(Seen(), "UITouchMask");
    }
    EXPECT_EQ(Seen(), "UITouchMask");
    first.Release();
    EXPECT_EQ(Seen(), "");

    UITouchMaskController::ShowMask();
    first = TouchMaskHold::Take();
    // ShowMask and the hold make two, and HideMask takes back one, so the mask stays for the hold.
    UITouchMaskController::HideMask();
    EXPECT_EQ(Seen(), "UITouchMask") << "who pairs his calls by hand has only his own hold";
}

TEST_F(TouchMaskTest, EachHoldPutsItOverTheWindowsOpenedSince) {
    const TouchMaskHold first = TouchMaskHold::Take();
    Windows().OpenWindow("Quick");
    EXPECT_EQ(Seen(), "UITouchMask Quick");
    const TouchMaskHold second = TouchMaskHold::Take();
    EXPECT_EQ(Seen(), "Quick UITouchMask");
    Windows().CloseWindow("Common/UITouchMask", true);
    const TouchMaskHold third = TouchMaskHold::Take();
    EXPECT_EQ(Seen(), "Quick UITouchMask") << "it was gone, and is needed again";
}

// A hold that was forgotten must not end the game.
TEST_F(TouchMaskTest, CanBeTappedAway) {
    TouchMaskHold first = TouchMaskHold::Take(2);
    TouchMaskHold second = TouchMaskHold::Take(3);
    // After three taps the hold taken with 2 is gone and the one taken with 3 is left. Releasing
    // the first must not be counted again, so it takes a fourth tap to end the mask.
    for (int tap = 1; tap <= 3; ++tap) {
        EXPECT_EQ(Seen(), "UITouchMask");
        Tap();
    }
    first.Release();
    EXPECT_EQ(Seen(), "UITouchMask") << "a hold that was tapped away takes no other one along";
    Tap();
    EXPECT_EQ(Seen(), "");
    second.Release();
    // The hold isn't kept, so it ends with this statement. The mask must go with it, whatever the
    // late release before it did.
    TouchMaskHold::Take();
    EXPECT_EQ(Seen(), "");
}

}  // namespace
