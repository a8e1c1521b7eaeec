/*
 * Runs tweens with frames of a chosen length and compares the numbers they set and the words their
 * callbacks say. Frame moves the clock, writes a bar and updates the tweens, so the string shows
 * in which frame and in what order the callbacks came. Set and Say hand out functions that write
 * to the fixture's own value and text. The last test stands apart and samples the easing curves
 * directly.
 */
#include "engine/time/Tween.h"

#include <gtest/gtest.h>

#include <cmath>
#include <string>

#include "engine/objects/ObjectWorld.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Clock.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/UIRect.h"
#include "support/World.h"

namespace {

class TweenTest : public WorldTest {
protected:
    // Set and Say capture this, so running tweens have to end before the members go; this body
    // runs while they still exist.
    ~TweenTest() override {
        Tween::KillAll();
        Tween::UpdateAll();
    }

    void Frame(double seconds = 0.1) {
        Clock::Advance(seconds);
        said += "|";
        Tween::UpdateAll();
    }
    std::function<void()> Say(std::string word) {
        return [this, word] { said += word; };
    }
    std::function<void(float)> Set() {
        return [this](float number) { value = number; };
    }

    std::string said;
    float value = -1;
};

TEST_F(TweenTest, TakesItsTimeFromTheNextFrameOn) {
    // The delay uses up the first frame of 0.1, so the second shows a third of the way, 10 * 0.1 /
    // 0.3, and the fourth reaches the end.
    Tween tween = Tween::Number(0, 10, 0.3f, Set()).SetEase(Ease::Linear).SetDelay(0.1f);
    tween.OnStart(Say("s")).OnUpdate(Say("u")).OnComplete(Say("c")).OnKill(Say("k"));
    Tween::UpdateAll();
    EXPECT_EQ(value, -1);
    Frame();
    Frame();
    EXPECT_NEAR(value, 10 / 3.0f, 1e-3f);
    Frame();
    EXPECT_TRUE(tween.IsActive());
    Frame();
    EXPECT_EQ(value, 10);
    EXPECT_FALSE(tween.IsActive());
    EXPECT_EQ(said, "|su|u|u|uck");
}

TEST_F(TweenTest, RepeatsFromTheStartOrThereAndBack) {
    // With 0.25 seconds a round, the third frame stands at 0.3, which is 0.05 into the second
    // round: 2 from the start again, or 10 - 2 = 8 on the way back. A negative count goes on
    // without end.
    struct {
        int times;
        Repeat repeat;
        std::vector<float> values;
    } const cases[] = {
        {1, Repeat::Restart, {4, 8, 10, 10}},
        {2, Repeat::Restart, {4, 8, 2, 6, 10, 10}},
        {2, Repeat::BackAndForth, {4, 8, 8, 4, 0, 0}},
        {-1, Repeat::BackAndForth, {4, 8, 8, 4, 0, 4, 8, 8, 4, 0}},
    };
    for (const auto& test : cases) {
        Tween tween = Tween::Number(0, 10, 0.25f, Set()).SetEase(Ease::Linear);
        tween.SetRepeat(test.times, test.repeat);
        for (const float expected : test.values) {
            Frame();
            EXPECT_NEAR(value, expected, 0.01f) << test.times;
        }
        EXPECT_EQ(tween.IsActive(), test.times < 0);
        tween.Kill(true);
        EXPECT_FALSE(tween.IsActive());
    }
}

TEST_F(TweenTest, ASequenceLeavesNothingOutInALongFrame) {
    // A round lasts 0.05 seconds: 0 to 1 until 0.02 with "b" beside it, a pause until 0.03, then
    // "c" and 5 to 6.
    TweenSequence sequence;
    sequence.Append(Tween::Number(0, 1, 0.02f, Set()).OnComplete(Say("a")));
    sequence.Join(Tween::DelayedCall(0.01f, Say("b")));
    sequence.Wait(0.01f).Then(Say("c"));
    sequence.Append(Tween::Number(5, 6, 0.02f, Set()).OnStart(Say("d")).OnKill(Say("k")));
    sequence.SetRepeat(2).OnComplete(Say("end"));
    Frame(0.035);
    // "b" was due at 0.01, before "a" at 0.02, yet within one frame the order is that of adding.
    EXPECT_EQ(said, "|abcd");
    EXPECT_GT(value, 5);
    Frame(0.1);
    // "d" isn't said again in the second round, and "k" waits until the whole sequence is over.
    EXPECT_EQ(said, "|abcd|abcendk");
    EXPECT_EQ(value, 6);
}

TEST_F(TweenTest, ARepeatedSequenceBeginsFromItsFirstValues) {
    TweenSequence sequence;
    sequence.Append(Tween::Number(0, 1, 0.1f, Set()));
    float other = -1;
    sequence.Append(Tween::Number(0, 1, 0.1f, [&](float now) { other = now; }));
    sequence.SetRepeat(-1);
    Frame(0.1);
    Frame(0.1);
    EXPECT_EQ(other, 1);
    Frame(0.05);
    // The second part isn't due yet in this round, but it has been set back to its start.
    EXPECT_EQ(other, 0);
    EXPECT_NEAR(value, 0.75f, 1e-3f);
}

TEST_F(TweenTest, KillingEndsItHereOrAtItsEnd) {
    Tween::Number(0, 10, 1, Set()).OnComplete(Say("a"));
    Tween::DelayedCall(5, Say("b"));
    TweenSequence().Append(Tween::Number(0, 7, 1, Set())).Then(Say("c"));
    Tween::Number(0, 10, 1, Set()).SetRepeat(-1).OnComplete(Say("never")).OnKill(Say("k"));
    // An endless tween has no end to jump to: it is killed without completing and leaves the value
    // at the 7 of the sequence before it.
    Tween::KillAll(true);
    EXPECT_EQ(said, "abck");
    EXPECT_EQ(value, 7);

    said.clear();
    Tween::DelayedCall(0.1f, Say("never")).OnKill(Say("k"));
    Tween::KillAll();
    Frame(1);
    EXPECT_EQ(said, "k|");
}

TEST_F(TweenTest, CallbacksMayKillAndBeginOthers) {
    Tween second;
    Tween first = Tween::DelayedCall(0.1f, [&] {
        second.Kill();
        // Even without a delay it speaks in the next frame, not in the one that began it.
        Tween::DelayedCall(0, Say("new"));
    });
    second = Tween::DelayedCall(0.1f, Say("never"));
    // Killing it again from its own callback must do nothing, or the two would call each other
    // without end.
    first.OnKill([first]() mutable { first.Kill(true); });
    Frame();
    Frame();
    EXPECT_EQ(said, "||new");
}

TEST_F(TweenTest, EndsWithoutAWordWhenItsTargetIsGone) {
    auto target = std::make_unique<Object>();
    Tween tween = Tween::Number(0, 10, 0.1f, Set(), target.get()).OnComplete(Say("never"));
    Tween other = Tween::Number(0, 10, 0.1f, Set()).OnKill(Say("k"));
    tween.OnKill(Say("never"));
    target.reset();
    EXPECT_FALSE(tween.IsActive());
    // With its target gone, even a kill that asks for the end calls neither callback.
    tween.Kill(true);
    Frame();
    EXPECT_EQ(said, "|k");
}

TEST_F(TweenTest, WhatLiesInAPictureFadesAlong) {
    SceneObject& shade = SceneObject::Make("Shade");
    SceneObject& lamp = SceneObject::Make("Lamp", &shade);
    for (SceneObject* object : {&shade, &lamp}) {
        object->Add<UIRect>();
        object->Add<Image>();
        // The shade has a child, so its fade goes to a CanvasGroup, which the test didn't add, and
        // leaves its own colour alone. The lamp has none and fades in its Image.
        Tween::Fade(*object, 0.3f, 0.1f);
    }
    Frame(0.1);
    EXPECT_EQ(shade.Get<CanvasGroup>()->alpha, 0.3f);
    EXPECT_EQ(shade.Get<Image>()->colour.a, 1);
    EXPECT_EQ(lamp.Get<Image>()->colour.a, 0.3f);
}

TEST_F(TweenTest, MovesObjectsHiddenOnesToo) {
    SceneObject& room = SceneObject::Make("Room");
    SceneObject& lamp = SceneObject::Make("Lamp", &room);
    lamp.Add<UIRect>();
    auto& image = lamp.Add<Image>();
    room.SetPosition({10, 10});
    room.SetActive(false);
    Tween::Scale(lamp, {0.1f, 0.7f, 1}, 0.1f);
    Tween::Turn(lamp, 30, 0.1f);
    Tween::AnchoredX(lamp, 3, 0.1f);
    Tween::AnchoredY(lamp, 4, 0.1f);
    Tween::Colour(lamp, {0.1f, 0.2f, 0.3f, 0.4f}, 0.1f);
    Tween::MoveWorld(room, {1, 2, 3}, 0.1f);
    Tween::Fade(room, 0.3f, 0.1f);
    Frame(0.05);
    EXPECT_NEAR(lamp.Turn(), 22.5f, 1e-3f);
    Frame(0.05);
    EXPECT_EQ(lamp.Scale(), (Vec3{0.1f, 0.7f, 1}));
    EXPECT_EQ(lamp.Turn(), 30);
    EXPECT_EQ(lamp.Rectangle()->Anchored(), (Vec2{3, 4}));
    EXPECT_EQ(image.colour, (Colour{0.1f, 0.2f, 0.3f, 0.4f}));
    EXPECT_EQ(room.Position(), (Vec3{1, 2, 3}));
    EXPECT_EQ(room.Get<CanvasGroup>()->alpha, 0.3f);

    Tween::Scale(lamp, lamp.Scale(), 0.1f).OnComplete(Say("c"));
    Frame(0.05);
    EXPECT_EQ(said, "|||") << "nothing to change, but it takes its time";
    Tween::KillTarget(lamp, true);
    EXPECT_EQ(said, "|||c");
    Tween::Scale(lamp, {1, 1, 1}, 0.1f).OnComplete(Say("never")).OnKill(Say("never"));
    said.clear();
    // The lamp goes with its parent, and its tween ends without a word.
    room.Destroy();
    Frame();
    EXPECT_EQ(said, "|");
    ObjectWorld::Instance().Clear();
}

TEST_F(TweenTest, RealTimeGoesOnWhileTheGameStandsStill) {
    Tween::DelayedCall(0.1f, Say("game"));
    Tween::DelayedCall(0.1f, Say("real")).SetRealTime();
    Clock::SetSpeed(0);
    Frame();
    Clock::SetSpeed(1);
    Frame();
    EXPECT_EQ(said, "|real|game");
}

TEST(Eased, RunsSmoothlyFromStartToEnd) {
    for (const Ease ease : EaseValues) {
        EXPECT_EQ(Eased(ease, 0), 0);
        EXPECT_EQ(Eased(ease, 1), 1);
        // The elastic curve swings faster, so it may change more within 0.01.
        const float step = ease == Ease::OutElastic ? 0.16f : 0.06f;
        for (float time = 0; time < 1; time += 0.01f)
            EXPECT_LT(std::abs(Eased(ease, time + 0.01f) - Eased(ease, time)), step)
                << EaseNames[int(ease)] << " at " << time;
    }
    EXPECT_GT(Eased(Ease::OutBack, 0.7f), 1.05f);
    EXPECT_FLOAT_EQ(Eased(Ease::OutQuad, 0.5f), 0.75f);
}

}  // namespace
