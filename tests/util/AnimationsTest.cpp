/*
 * Checks the helpers that wait for an animation or a growing object and then call back. Time moves
 * only through Play(), in steps of a tenth of a second, and the callbacks leave their words in
 * Recorder. The expectations follow from the chest's template: "open" lasts one second with an
 * event in its middle, "shine" lasts three.
 */
#include "engine/objects/Template.h"
#include "engine/time/Animator.h"
#include "network/TavikUtils.h"
#include "scenes/TovelingDataUtils.h"
#include "support/Global.h"
#include "support/World.h"
#include "util/CommonUtils.h"
#include "util/spare/AnimationEventReceiver.h"

namespace {

// A chest that opens in a second, says so in the middle, and then shines.
class AnimationsTest : public WorldTest {
protected:
    AnimationsTest() {
        files["Chest"] = R"({"AnimationEventReceiver": {}, "states": {
            "open": {"length": 1, "events": [{"at": 0.5, "call": "OnAnimationEvent", "text": "Lid"}]},
            "shine": {"length": 3}}})";
    }
    static Animator& MakeChest() { return *Templates::Create("Chest")->Get<Animator>(); }
    // Adding up tenths isn't exact, so the tests look well before and after a deadline: for a
    // length of 1 they check after 9 steps and again after 12.
    static void Play(int tenths) {
        for (int i = 0; i < tenths; ++i) Frame(0.1);
    }
    static std::function<void()> Saying(const std::string& word) {
        return [word] { Recorder::Say(word); };
    }

private:
    Routines routines_;
};

TEST_F(AnimationsTest, OneListenerHearsAWordFromEverywhere) {
    // The second listener for a word replaces the first, so "nobody" isn't heard. It hears both
    // chests, hence "open open".
    AnimationEventReceiver::AddCallback("Lid", Saying("nobody"));
    AnimationEventReceiver::AddCallback("Lid", Saying("open"));
    for (int i = 0; i < 2; ++i) MakeChest().Play("open");
    Play(6);
    EXPECT_EQ(Recorder::Said(), "open open");
    AnimationEventReceiver::RemoveCallback("Lid");
    // Removing a listener that is already gone does no harm.
    AnimationEventReceiver::RemoveCallback("Lid");
    MakeChest().Play("open");
    Play(6);
    EXPECT_EQ(Recorder::Said(), "");
}

TEST_F(AnimationsTest, WhatGrowsToItsSizeTellsWhenItIsThere) {
    // Both functions must behave alike: silent after 0.4 seconds, grown and reported after 0.6.
    for (const auto wait : {&CommonUtils::TransformDelayWork, &TovelingDataUtils::TransformDelayWork}) {
        SceneObject& lamp = SceneObject::Make("Lamp");
        lamp.SetScale({});
        wait(lamp, 0.5f, Saying("grown"));
        // A missing callback is allowed. This one runs out after 0.1 seconds, well within the
        // first Play.
        wait(SceneObject::Make("Mat"), 0.1f, nullptr);
        Play(4);
        EXPECT_EQ(Recorder::Said(), "");
        Play(2);
        EXPECT_EQ(Recorder::Said(), "grown");
        EXPECT_EQ(lamp.Scale(), Vec3(1, 1, 1));
    }
}

TEST_F(AnimationsTest, OneStateFollowsAnother) {
    Component& host = SceneObject::Make("Host").Add<Animator>();
    Animator &whole = MakeChest(), &shorter = MakeChest();
    // Without a time the change waits for the whole length of "open", one second; with 0.5 it
    // comes after half of it. So after 0.7 seconds only the shorter one has moved on to "shine". A
    // null animator neither fails nor calls back.
    host.Start(CommonUtils::PlayAnimation(&whole, "open", "shine", Saying("whole")));
    host.Start(CommonUtils::PlayAnimation(&shorter, "open", "shine", Saying("shorter"), 0.5f));
    host.Start(CommonUtils::PlayAnimation(nullptr, "open", "shine", Saying("nothing")));
    Play(7);
    EXPECT_EQ(Recorder::Said(), "shorter");
    EXPECT_EQ(whole.Current() + " " + shorter.Current(), "open shine");
    Play(5);
    EXPECT_EQ(Recorder::Said(), "whole");
    EXPECT_EQ(whole.Current(), "shine");
}

TEST_F(AnimationsTest, AStateIsOverAfterItsLength) {
    Animator& chest = MakeChest();
    TavikUtils::PlayAnim(chest, "open", Saying("opened"));
    Play(9);
    EXPECT_EQ(Recorder::Said(), "");
    Play(3);
    EXPECT_EQ(Recorder::Said(), "opened");

    // Names are case-sensitive. An unknown state or a null animator gives the fallback of 0.5
    // seconds, whereas GetClipInfo below answers with nullptr.
    EXPECT_EQ(TavikUtils::GetAnimTime(&chest, "Shine"), 0.5f) << "nobody knows that one";
    EXPECT_EQ(TavikUtils::GetAnimTime(nullptr, "shine"), 0.5f);
    EXPECT_EQ(AnimatorUtils::GetClipInfo(chest, "shine")->length, 3);
    EXPECT_EQ(AnimatorUtils::GetClipInfo(chest, "Shine"), nullptr);
}

}  // namespace
