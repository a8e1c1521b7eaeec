/*
 * Opens windows by path, plays time forward and compares what their hooks and close callbacks
 * said, in order, with what is expected. The words gather in Recorder, and reading them with
 * Said() empties it, so each check sees only what came since the last one. Seen() tells what is on
 * the screen, which can differ from what GetOpenedWindowByPath() finds. Tests with several rounds
 * close all windows or wait out the closing so that the next round starts with an empty screen.
 */
#include <gmock/gmock.h>

#include "engine/ui/Image.h"
#include "support/Windows.h"
#include "ui/UIRoot.h"

namespace {

class WindowTest : public WindowsTest {};

// Ignores what GetItem returns, so items that aren't found are reported as errors but don't keep
// the window from opening.
class LackingController : public UIWindowController {
    void PrivateAwake() override {
        GetItem<Image>("Button");
        GetItem<Image>("Plain");
        GetItem<Image>("Nobody");
    }
};
REGISTER_WINDOW(LackingController);

TEST_F(WindowTest, ComesAndGoesInOrder) {
    UIWindow* window = Windows().OpenWindow("A");
    EXPECT_EQ(Recorder::Said(), "A.Awake A.Opened");
    Play(0.25f);
    EXPECT_EQ(Recorder::Said(), "A.Appeared");
    EXPECT_EQ(Windows().GetOpenedWindowByPath("A"), window);

    // The tap starts the closing: the window stays on the screen under a mask, yet its path no
    // longer finds it.
    Tap();
    EXPECT_EQ(Seen(), "A UITouchMask");
    EXPECT_FALSE(Windows().GetOpenedWindowByPath("A"))
        << "it still waves good-bye, but can't be used any more";
    Tap();
    Play(0.2f);
    EXPECT_EQ(Recorder::Said(), "A.Closed closed") << "a second tap has a second result";
    EXPECT_EQ(Seen(), "");
}

TEST_F(WindowTest, WithoutStatesAllIsOverAtOnce) {
    UIWindow* window = Windows().OpenWindow("Quick");
    Frame();
    EXPECT_EQ(Recorder::Said(), "Quick.Awake Quick.Opened Quick.Appeared");
    // This window has no closing state to play, so it is gone within the first call. The second
    // call finds it closed already and drops its callback.
    window->CloseWindowWithinUIMgr(true, [] { Recorder::Say("closed"); });
    window->CloseWindowWithinUIMgr(true, [] { Recorder::Say("closed twice"); });
    EXPECT_EQ(Recorder::Said(), "Quick.Closed closed");
    EXPECT_EQ(Seen(), "");
}

// A retry that fails again asks again: the new question must not go with the old one.
TEST_F(WindowTest, IsOpenedAnewByWhatFollowsItsClose) {
    // A closes over time and runs the callback in a later frame, while Quick runs it inside the
    // call itself. In both cases the old window must have given up its path before the callback
    // opens the new one.
    for (const char* path : {"A", "Quick"}) {
        Windows().OpenWindow(path)->CloseWindowWithinUIMgr(
            true, [path] { UIManager::Instance().OpenWindow(path); });
        Play(0.3f);
        EXPECT_EQ(Seen(), path);
        EXPECT_TRUE(Windows().GetOpenedWindowByPath(path));
        Windows().CloseAllWindows();
    }
}

TEST_F(WindowTest, ItsGoodByeEndsWhenThePathIsNeeded) {
    const struct {
        const char* name;
        std::function<void()> action;
        std::string told, seen;
    } cases[] = {
        {"opened", [] { Windows().OpenWindow("A"); }, "A.Closed closed A.Awake A.Opened", "A"},
        {"closed at once", [] { Windows().CloseWindow("A", true); }, "A.Closed closed", ""},
        {"all closed", [] { Windows().CloseAllWindows(); }, "A.Closed closed", ""},
    };
    // Each action comes while A is still closing. The pending close is finished first, with its
    // hook and callback, which is why every expected text begins with "A.Closed closed".
    for (const auto& [name, action, told, seen] : cases) {
        Windows().OpenWindow("A")->CloseWindowWithinUIMgr(true, [] { Recorder::Say("closed"); });
        // Drops the words of the opening, so that only those caused by the action are compared.
        Recorder::Said();
        action();
        EXPECT_EQ(Recorder::Said(), told) << name;
        EXPECT_EQ(Seen(), seen) << name;
        // By now the interrupted closing would have ended by itself; it must not take the newly
        // opened window along.
        Play(0.3f);
        EXPECT_EQ(Seen(), seen) << name;
        Windows().CloseAllWindows();
        Recorder::Said();
    }
}

TEST_F(WindowTest, AHiddenOneComesBackAndCanBeUsed) {
    UIWindow* window = Windows().OpenWindow("A");
    // With false the window is hidden and kept: its path no longer finds it, but a search by type
    // does.
    window->CloseWindowWithinUIMgr(false);
    Play(0.3f);
    EXPECT_EQ(Recorder::Said(), "A.Awake A.Opened A.Hidden");
    EXPECT_FALSE(Windows().GetOpenedWindowByPath("A"));
    EXPECT_EQ(Windows().GetOpenedWindow<UIWindow>(), window);

    // The same object comes back, so the words go on with A.Opened and there is no second A.Awake.
    EXPECT_EQ(Windows().OpenWindow("A"), window);
    Play(0.3f);
    Tap();
    Play(0.3f);
    EXPECT_EQ(Recorder::Said(), "A.Opened A.Appeared A.Closed closed");
}

// Whoever has nothing to show closes his window while it is made or opened.
TEST_F(WindowTest, MayCloseBeforeItStands) {
    for (const char* hook : {"A.Awake", "A.Opened"}) {
        // The action runs when the hook says this word. OpenWindow hasn't returned yet, so the
        // window must be looked up below the root. The assignment replaces the whole map, which
        // removes the hook of the previous round.
        Recorder::inside = {{hook, [] {
                                 for (UIWindow* window : UIRoot::Instance().mRoot->GetAll<UIWindow>())
                                     window->CloseWindowWithinUIMgr(true);
                             }}};
        Windows().OpenWindow("A");
        EXPECT_FALSE(Windows().GetOpenedWindowByPath("A"));
        Play(0.3f);
        // The hooks that would follow are left out: closed in Awake it is never opened, closed in
        // Opened it never appears.
        EXPECT_EQ(Recorder::Said(),
                  hook == std::string("A.Awake") ? "A.Awake A.Closed" : "A.Awake A.Opened A.Closed");
        EXPECT_EQ(Seen(), "");
    }
}

TEST_F(WindowTest, AnErrorInAHookHoldsNobodyUp) {
    // Both hooks throw after saying their word. Each error is reported once, the window is still
    // returned, and the close callback still runs.
    for (const char* hook : {"A.Opened", "A.Closed"}) Recorder::inside[hook] = [] { throw GoneError(); };
    UIWindow* window = Windows().OpenWindow("A");
    ASSERT_TRUE(window);
    window->CloseWindowWithinUIMgr(true, [] { Recorder::Say("closed"); });
    Play(0.3f);
    EXPECT_EQ(Recorder::Said(), "A.Awake A.Opened A.Closed closed");
    EXPECT_EQ(Seen(), "");
    EXPECT_EQ(Errors(), "a window failed: the object is gone\na window failed: the object is gone");
}

TEST_F(WindowTest, ADamagedTemplateIsOneErrorAndNoWindow) {
    files["Prefabs/UI/B"] = "{";
    EXPECT_EQ(Windows().OpenWindow("B"), nullptr);
    // Takes the expected error away, so that Errors() below holds only that of the second window.
    Forgive(testing::StartsWith("Prefabs/UI/B: "));
    EXPECT_EQ(Windows().OpenWindow("Activity/A"), nullptr);
    EXPECT_EQ(Errors(), "UIRoot.CreateWindow, cannot find window resource : Activity/A");
}

TEST_F(WindowTest, WhatATemplateLacksIsNamed) {
    files["Prefabs/UI/Lacking"] = R"({"children": [{"name": "Button", "Image": {}}, {"name": "Plain"}]})";
    EXPECT_TRUE(Windows().OpenWindow("Lacking"));
    EXPECT_EQ(Errors(),
              "GetItem failed, window controller name : LackingController,  game object name = Plain, "
              "Component type:Image\n"
              "GetItem failed, window controller name : LackingController,  key = Nobody");
}

}  // namespace
