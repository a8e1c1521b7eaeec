/*
 * Checks the order in which components hear that they are created, shown, started, run, hidden and
 * destroyed, and what becomes of that order when hooks change the tree. Record makes an object
 * whose Recorder notes its hooks as "Name.Hook". Said returns the words since its last call, so
 * tests also call it merely to drop what came before. Code put into inside runs in the middle of
 * the hook it is filed under.
 */
#include <stdexcept>

#include "engine/objects/ObjectWorld.h"
#include "support/World.h"

namespace {

using LifeTest = WorldTest;
// Code to run within a hook, by object and hook, such as "A.Frame".
auto& inside = Recorder::inside;

// The word is taken by value because the routine goes on after the caller's string is gone.
Routine SayLater(std::string word) {
    co_await NextFrame();
    Recorder::Say(word);
}

TEST_F(LifeTest, HooksComeInTheOrderOfALife) {
    SceneObject& lamp = Record("Lamp");
    EXPECT_EQ(Recorder::Said(), "Lamp.Created Lamp.Shown");
    // A frame of 0.04 seconds holds two fixed steps, and Started comes before the first of them.
    Frame(0.04);
    EXPECT_EQ(Recorder::Said(), "Lamp.Started Lamp.FixedStep Lamp.FixedStep Lamp.Frame Lamp.LateFrame");
    Frame();
    EXPECT_EQ(Recorder::Said(), "Lamp.Frame Lamp.LateFrame");
    lamp.SetActive(false);
    // While hidden it gets neither steps nor frames, and they are not made up for later. Started
    // doesn't come a second time.
    Frame(0.04);
    lamp.SetActive(true);
    Frame();
    EXPECT_EQ(Recorder::Said(), "Lamp.Hidden Lamp.Shown Lamp.Frame Lamp.LateFrame");
    lamp.Destroy();
    Frame();
    EXPECT_EQ(Recorder::Said(), "Lamp.Hidden Lamp.Destroyed");
}

TEST_F(LifeTest, AHiddenObjectIsCreatedAndStartsWhenItIsShown) {
    SceneObject& box = SceneObject::Make("Box");
    box.SetActive(false);
    SceneObject& toy = Record("Toy", &box);
    Frame();
    // Created doesn't wait for the parent to be shown; Shown and Started do.
    EXPECT_EQ(Recorder::Said(), "Toy.Created");
    box.SetActive(true);
    EXPECT_TRUE(toy.IsActive());
    Frame();
    EXPECT_EQ(Recorder::Said(), "Toy.Shown Toy.Started Toy.Frame Toy.LateFrame");
}

TEST_F(LifeTest, WhatIsMadeInMidFrameHasItsFirstFrameInTheNext) {
    Record("Mother");
    inside["Mother.Started"] = [] { Record("First"); };
    inside["Mother.Frame"] = [] {
        // Without this check every frame would make two more.
        if (!SceneObject::FindActive("Second")) Record("Second").Clone();
    };
    Frame();
    // Created and Shown come at once, inside the hook that makes the object. Started, Frame and
    // LateFrame wait for the next frame, even for what is made during Started.
    EXPECT_EQ(Recorder::Said(),
              "Mother.Created Mother.Shown Mother.Started First.Created First.Shown Mother.Frame "
              "Second.Created Second.Shown Second.Created Second.Shown Mother.LateFrame");
    Frame();
    EXPECT_EQ(
        Recorder::Said(),
        "First.Started Second.Started Second.Started Mother.Frame First.Frame Second.Frame Second.Frame "
        "Mother.LateFrame First.LateFrame Second.LateFrame Second.LateFrame");
}

TEST_F(LifeTest, APassLeavesOutWhatItsHooksHideAndDestroy) {
    for (const char* name : {"A", "B", "C", "D"}) Record(name);
    Frame();
    Recorder::Said();
    // Taken beforehand, since the references have to show when an object is gone.
    const Ref<SceneObject> a = SceneObject::FindActive("A"), b = SceneObject::FindActive("B"),
                           c = SceneObject::FindActive("C");
    // B and C come after A in the pass, so both miss their Frame. The reference to C is empty as
    // soon as Destroy returns.
    inside["A.Frame"] = [=] {
        b->SetActive(false);
        c->Destroy();
        EXPECT_FALSE(c);
    };
    // A has had its Frame by now, but loses its LateFrame.
    inside["D.Frame"] = [=] { a->Destroy(); };
    Frame();
    EXPECT_EQ(Recorder::Said(),
              "A.Frame B.Hidden C.Hidden C.Destroyed D.Frame A.Hidden A.Destroyed D.LateFrame");
}

TEST_F(LifeTest, CodeThatDestroysItsOwnObjectRunsToItsEnd) {
    SceneObject& window = Record("Window");
    SceneObject& button = Record("Button", &window);
    const Ref<Recorder> recorder = button.Get<Recorder>();
    // The hook's own object goes while the hook runs. References turn empty at once, yet the
    // button itself can be used until the hook returns, and asking it for its component doesn't
    // revive the reference.
    inside["Button.Frame"] = [&] {
        window.Destroy();
        EXPECT_FALSE(recorder);
        button.Get<Recorder>();
        Record("Late", &button);  // It goes with its parent.
        EXPECT_EQ(button.Path(), "Window/Button");
        EXPECT_FALSE(recorder);
    };
    Frame();
    Recorder::Said();
    // Neither the destroyed objects nor "Late" may be heard of again.
    Frame();
    EXPECT_EQ(Recorder::Said(), "");
    EXPECT_TRUE(SceneObject::OnStage().empty());
}

// Each way in which hooks meddle with the change that they are told of: what happens in the middle, and all
// that is said from then on. The tree is Root/Child with Root/Other behind it, first hidden, then shown.
struct Meddling {
    const char* when;
    std::function<void(SceneObject& root)> what;
    const char* said;
};

TEST_F(LifeTest, HooksMayMeddleWithWhatTheyAreToldOf) {
    const auto child = [](SceneObject& root) -> SceneObject& { return *root.Find("Child"); };
    // Hidden is told to those who heard Shown: if Root is destroyed in Child.Shown, Other goes
    // straight to Destroyed. In the same way a child hidden or destroyed in Root.Shown never hears
    // Shown. What joins or leaves the tree in mid-change is still shown once.
    const Meddling cases[] = {
        {"", [](auto&) {}, "Root.Shown Child.Shown Other.Shown"},
        {"Child.Shown", [](auto& root) { root.SetActive(false); },
         "Root.Shown Child.Shown Root.Hidden Child.Hidden"},
        {"Root.Shown", [&](auto& root) { child(root).SetActive(false); }, "Root.Shown Other.Shown"},
        {"Root.Shown", [&](auto& root) { child(root).Destroy(); }, "Root.Shown Child.Destroyed Other.Shown"},
        {"Child.Shown", [](auto& root) { root.Destroy(); },
         "Root.Shown Child.Shown Root.Hidden Child.Hidden Root.Destroyed Child.Destroyed Other.Destroyed"},
        {"Child.Shown", [](auto& root) { root.Find("Other")->SetParent(nullptr); },
         "Root.Shown Child.Shown Other.Shown"},
        {"Root.Shown", [&](auto& root) { root.Remove(*child(root).template Get<Recorder>()); },
         "Root.Shown Child.Shown Other.Shown"},  // It isn't Root's to remove.
        {"Root.Shown", [&](auto& root) { child(root).Remove(*child(root).template Get<Recorder>()); },
         "Root.Shown Child.Destroyed Other.Shown"},
        {"Root.Shown", [](auto& root) { Record("New", &root); },
         "Root.Shown New.Created New.Shown Child.Shown Other.Shown"},
    };
    for (const Meddling& meddling : cases) {
        SceneObject& root = SceneObject::Make("Root");
        // Hidden while it is built, so that the one call below shows the whole tree.
        root.SetActive(false);
        root.Add<Recorder>();
        Record("Child", &root);
        Record("Other", &root);
        Recorder::Said();
        inside = {{meddling.when, [&] { meddling.what(root); }}};
        root.SetActive(true);
        EXPECT_EQ(Recorder::Said(), meddling.said) << meddling.when;
        // The code refers to this round's root and must go before that root does.
        inside.clear();
        ObjectWorld::Instance().Clear();
    }
}

TEST_F(LifeTest, ATreeMayChangeWhileItIsCreated) {
    SceneObject& box = SceneObject::Make("Box");
    SceneObject& original = Record("A", &box);
    Record("B", &original);
    Record("C", &original);
    Recorder::Said();
    // The copy hides itself while it is created, so nothing below it hears Shown until it is shown
    // again.
    inside["A.Created"] = [] { SceneObject::FindActive("Copies/A")->SetActive(false); };
    // C is destroyed before its turn and hears nothing at all, not even Destroyed. The way leads
    // through Copies because the original has the same names, and through Child because the copy
    // is hidden by now.
    inside["B.Created"] = [] { SceneObject::FindActive("Copies")->Child(0).Find("C")->Destroy(); };
    SceneObject& copy = original.Clone(&SceneObject::Make("Copies"));
    EXPECT_EQ(Recorder::Said(), "A.Created B.Created");
    EXPECT_EQ(copy.ChildCount(), 1u);
    copy.SetActive(true);
    EXPECT_EQ(Recorder::Said(), "A.Shown B.Shown");
}

TEST_F(LifeTest, HooksOfADestroyedTreeMayStillUseAndChangeIt) {
    SceneObject& list = SceneObject::Make("List");
    SceneObject& item = Record("Item", &list);
    SceneObject& icon = Record("Icon", &item);
    SceneObject& kept = Record("Kept", &item);
    const Ref<Recorder> part = icon.Get<Recorder>();
    Recorder::Said();
    // Kept leaves in the middle of the hiding: it hears Hidden, then Shown under the list, and is
    // no longer destroyed with the item.
    inside["Item.Hidden"] = [&] { kept.SetParent(&list); };
    inside["Item.Destroyed"] = [&] {
        EXPECT_TRUE(part);       // Parents go first, and may let go of what lies below.
        list.DestroyChildren();  // The item has left already, so this ends.
        // Added to a destroyed object, it is created but never shown, and goes with the item. The
        // second Destroy after it changes nothing.
        Record("Added", &item);
        item.Destroy();
    };
    item.Destroy();
    EXPECT_EQ(Recorder::Said(),
              "Item.Hidden Kept.Hidden Kept.Shown Icon.Hidden Item.Destroyed Kept.Hidden Kept.Destroyed "
              "Added.Created "
              "Icon.Destroyed Added.Destroyed");
    EXPECT_FALSE(part);
    EXPECT_EQ(list.ChildCount(), 0u);
}

TEST_F(LifeTest, AnErrorInAHookIsLoggedAndTheGameGoesOn) {
    Record("Root").Get<Recorder>()->node = nullptr;
    Record("Next");
    // The reference is empty, so using it throws after "Root.Frame" has been noted.
    inside["Root.Frame"] = [] { SceneObject::FindActive("Root")->Get<Recorder>()->node->SetActive(true); };
    Recorder::Said();
    Frame();
    // The error costs neither Next its Frame nor Root its LateFrame.
    EXPECT_EQ(Recorder::Said(),
              "Root.Started Next.Started Root.Frame Next.Frame Root.LateFrame Next.LateFrame");
    EXPECT_EQ(Errors(), "Frame of Recorder on Root failed: the object is gone");
}

TEST_F(LifeTest, HidingEndsRoutinesButSwitchingOffDoesNot) {
    SceneObject& root = SceneObject::Make("Root");
    Recorder& child = *Record("Child", &root).Get<Recorder>();
    Recorder::Said();

    child.Start(SayLater("on"));
    // Switching off tells Hidden, but the object stays active and the routine says its word.
    child.SetEnabled(false);
    EXPECT_FALSE(child.IsRunning());
    Frame();
    EXPECT_EQ(Recorder::Said(), "Child.Hidden on");

    child.SetEnabled(true);
    // A routine begun while its object is being hidden doesn't run, or it would outlive the
    // hiding.
    inside["Child.Hidden"] = [&] { EXPECT_FALSE(child.Start(SayLater("hidden")).IsRunning()); };
    const RoutineHandle routine = child.Start(SayLater("ended"));
    root.SetActive(false);
    EXPECT_FALSE(routine.IsRunning());
    root.SetActive(true);
    EXPECT_TRUE(child.Start(SayLater("again")).IsRunning());
    Recorder::Said();
    Frame();
    // Neither "hidden" nor "ended" is ever said. Routines go on between Frame and LateFrame.
    EXPECT_EQ(Recorder::Said(), "Child.Started Child.Frame again Child.LateFrame");
}

TEST_F(LifeTest, DestroysAfterSomeTime) {
    const Ref<SceneObject> now = &SceneObject::Make("Now"), later = &SceneObject::Make("Later");
    now->DestroyAfter(0);
    later->DestroyAfter(0.25f);
    Frame();
    // Zero doesn't mean at once: the object outlasts this frame and goes in the next.
    EXPECT_TRUE(now);
    Frame(0.1);
    EXPECT_FALSE(now);
    Frame(0.1);
    EXPECT_TRUE(later);
    Frame(0.1);
    EXPECT_FALSE(later);
}

TEST_F(LifeTest, NoticesReachWhatRuns) {
    SceneObject& root = Record("Root");
    Record("Hidden", &root).SetActive(false);
    Record("Gone", &root);
    std::string told;
    // Hidden objects are passed over, and so is "Gone", which is destroyed while Root is being
    // told.
    ObjectWorld::Instance().Tell([&](Component& component) {
        told += component.Owner().name;
        root.Find("Gone")->Destroy();
    });
    EXPECT_EQ(told, "Root");
}

}  // namespace
