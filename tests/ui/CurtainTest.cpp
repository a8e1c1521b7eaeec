/*
 * Checks the curtain that hides a change of screen: Show runs its callback once all is covered,
 * TryClose runs another once the view is open again. Events in the prefab's animations drive both
 * steps, so the fixture writes these states itself and the tests play time on. Recorder keeps the
 * callbacks' words in order, and CanTap tells whether the curtain still holds back taps. However
 * the curtain is interrupted, each callback has to come once.
 */
#include <gmock/gmock.h>

#include "assets/ResourcesManager.h"
#include "engine/objects/Template.h"
#include "support/Windows.h"
#include "ui/popups/UITransitionController.h"

namespace {

// The screen counts as covered at 0.2, but the curtain is ready to close only at 0.3.
constexpr const char* appear = R"("Appear": {"length": 0.3, "events": [
    {"at": 0.2, "call": "StartTransition"}, {"at": 0.3, "call": "OnAppearEnd"}]})";
constexpr const char* disappear =
    R"("Disappear": {"length": 0.2, "events": [{"at": 0.2, "call": "EndTransition"}]})";

class CurtainTest : public WindowsTest {
protected:
    CurtainTest() {
        Hang(std::string(appear) + ", " + disappear);
        // A notice: above the curtain only once that has made room.
        files["Prefabs/UI/Quick"] =
            R"({"anchor": "stretch", "Canvas": {"ownOrder": true, "order": 150}, "children": [
            {"name": "Button", "anchor": "stretch", "Image": {}, "Button": {}}]})";
    }

    void Hang(const std::string& states) {
        files["Prefabs/UI/Common/UITransition"] =
            R"({"anchor": "stretch", "Canvas": {"ownOrder": true, "order": 200},
            "Image": {}, "states": {)" +
            states + "}}";
        // Both caches have to go, or the next Show would still build the curtain from the earlier
        // text.
        ResourcesManager::Instance().Clear();
        Templates::ClearCache();
    }
    static Callback<> Say(const char* word) {
        return [word] { Recorder::Say(word); };
    }
    static void Show(const char* word = "covered") { UITransitionController::Show(Say(word)); }
    static UITransitionController& Curtain() { return *UITransitionController::CurInstance(); }
    // Whether a tap reaches a window now.
    static bool CanTap() {
        // The notice has order 150, below the curtain's 200, and a tap that reaches it closes it.
        // This also empties Recorder, so tests read their words before they call it.
        Windows().OpenTovelingWindow("Quick", UIWindowLayer::Max, UIWindowType::Fixed);
        const std::string before = Recorder::Said();
        Tap();
        const bool canTap = !Windows().GetOpenedWindowByPath("Quick");
        Windows().CloseWindow("Quick", true);
        Recorder::Said();
        return canTap;
    }
};

TEST_F(CurtainTest, CoversThenOpens) {
    Show();
    EXPECT_EQ(Recorder::Said(), "");
    EXPECT_FALSE(CanTap());
    Play(0.25f);
    EXPECT_EQ(Recorder::Said(), "covered");
    // Asked at 0.25, the curtain first appears to its end at 0.3 and then needs 0.2 to go: nothing
    // is told at 0.45, and all is done by 0.65.
    Curtain().TryClose(Say("opened"));
    Play(0.2f);
    EXPECT_EQ(Recorder::Said(), "") << "it closes to its end first";
    Play(0.2f);
    EXPECT_EQ(Recorder::Said(), "opened");
    EXPECT_EQ(Seen(), "");
    EXPECT_FALSE(UITransitionController::CurInstance());
    EXPECT_TRUE(CanTap());
}

// A scene change or the start of a level hangs on each of these calls.
TEST_F(CurtainTest, KeepsEveryPromiseOnce) {
    const std::string whole = std::string(appear) + ", " + disappear;
    // The first two cases have no events to wait for, so the curtain must run its callbacks
    // without them.
    const struct {
        const char* name;
        std::string states;
        std::function<void()> action;
        std::string told;
    } cases[] = {
        {"no animator", "", [] { Curtain().TryClose(Say("opened")); }, "covered opened"},
        {"states without events", R"("Appear": {"length": 0.3}, "Disappear": {"length": 0.2})",
         [] { Curtain().TryClose(Say("opened")); }, "covered opened"},
        {"asked twice", whole,
         [] {
             Curtain().TryClose(Say("opened"));
             Curtain().TryClose(Say("again"));
         },
         "covered opened again"},
        {"asked again while it opens", whole,
         [] {
             // 0.4 lies past the appearing, so the first request starts the closing and the second
             // arrives halfway through it.
             Play(0.4f);
             Curtain().TryClose(Say("opened"));
             Play(0.1f);
             Curtain().TryClose(Say("again"));
         },
         "covered opened again"},
        {"closed from outside", whole,
         [] {
             Curtain().TryClose(Say("opened"));
             // The window goes before any event has fired, while both callbacks are still owed.
             Windows().CloseWindow("Common/UITransition", true);
         },
         "covered opened"},
        {"all windows closed", whole,
         [] {
             Curtain().TryClose(Say("opened"));
             Windows().CloseAllWindows();
         },
         "covered opened"},
        {"another one shown", whole,
         [] {
             Curtain().TryClose(Say("opened"));
             Show("covered again");
             // The bar proves that the old curtain pays its two callbacks within Show, before the
             // new one has covered anything.
             Recorder::Say("|");
             Curtain().TryClose(Say("opened again"));
         },
         "covered opened | covered again opened again"},
        {"another one shown at its end", whole,
         [] {
             // The new curtain is shown from inside the old one's last callback and must survive
             // the end of the old one.
             Curtain().TryClose([] {
                 Show("covered again");
                 Curtain().TryClose(Say("opened again"));
             });
         },
         "covered covered again opened again"},
    };
    for (const auto& [name, states, action, told] : cases) {
        Hang(states);
        Show();
        action();
        // Long enough for two curtains in a row, at 0.5 each.
        Play(2);
        EXPECT_EQ(Recorder::Said(), told) << name;
        EXPECT_EQ(Seen(), "") << name;
        EXPECT_TRUE(CanTap()) << name;
    }
}

TEST_F(CurtainTest, WithoutItTheWorkIsDoneAllTheSame) {
    // A prefab that can't be read: the callback runs within Show, with no time played, and nothing
    // is left to hold back taps.
    files["Prefabs/UI/Common/UITransition"] = "{";
    Templates::ClearCache();
    Show();
    EXPECT_EQ(Recorder::Said(), "covered");
    EXPECT_TRUE(CanTap());
    Forgive(testing::HasSubstr("Common/UITransition"));
}

TEST_F(CurtainTest, ANoticeAboveItCanBeAnswered) {
    Show();
    // Moves the curtain below the notice's 150, and UpGradeCanvas puts it back above.
    Curtain().DownGradeCanvas();
    EXPECT_TRUE(CanTap());
    Curtain().UpGradeCanvas();
    EXPECT_FALSE(CanTap());
}

}  // namespace
