/*
 * Drives an Animator frame by frame and checks which events it calls and what its moves do to the
 * scene. Show hands the states to a hidden door and then activates it, which starts the animation.
 * Events reach the Diary on the same door, which appends to the shared text said, and Frames adds
 * a "|" per frame and returns that text. An expected "|01||2|" therefore reads as four frames,
 * with two events in the first and one in the third.
 */
#include "engine/time/Animator.h"

#include <gtest/gtest.h>

#include "engine/objects/SceneObject.h"
#include "engine/time/Clock.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UIRect.h"
#include "support/World.h"

namespace {

std::string said;

// Writes down what the states call, and may answer at once.
class Diary : public Component {
public:
    // Has to be set before an "Answer" event comes due, as calling an empty std::function throws.
    std::function<void()> answer;

    void Say(const std::string& word) { said += word; }
    void Answer() {
        said += "!";
        answer();
    }
    METHODS(Diary, Say, Answer)
};

class AnimatorTest : public WorldTest {
protected:
    // said outlives each test, so it is cleared here. The door is hidden so that Show can set the
    // states before anything starts.
    AnimatorTest() : door(SceneObject::Make("Door")), diary(door.Add<Diary>()) {
        said.clear();
        door.SetActive(false);
    }

    Animator& Show(NamedList<AnimatorState> states) {
        auto& animator = door.GetOrAdd<Animator>();
        animator.states = std::move(states);
        door.SetActive(true);
        return animator;
    }

    // Frames of these lengths, with "|" before each.
    std::string Frames(std::vector<double> lengths) {
        for (const double length : lengths) {
            Clock::Advance(length);
            said += "|";
            Animator::UpdateAll();
        }
        // Hands over the text and leaves said empty, so each call returns only what was said since
        // the last one.
        return std::exchange(said, {});
    }

    SceneObject& door;
    Diary& diary;
};

// Names no node, so the move applies to the animator's own object.
AnimatorMove Scale(std::vector<AnimatorKey> keys) {
    return {.what = Property::scale, .keys = std::move(keys), .ease = Ease::Linear};
}

TEST_F(AnimatorTest, TheStartStateBeginsAnewAtEachShowing) {
    Animator& animator = Show({{"Idle", {.length = 2, .loop = true}},
                               {"Appear",
                                {.length = 0.2f,
                                 .start = true,
                                 .moves = {Scale({{0, 0.5f}, {0.2f, 1}})},
                                 .events = {{0, "Say", "a"}, {0.2f, "Say", "b"}}}},
                               {"Leave", {.length = 0.1f, .moves = {Scale({{0, 1}, {0.1f, 0}})}}}});
    for (int showing = 0; showing < 2; ++showing) {
        EXPECT_EQ(animator.Current(), "Appear");
        EXPECT_EQ(animator.Length(), 0.2f);
        EXPECT_EQ(door.Scale().x, 0.5f) << "before its first frame";
        // The clock hasn't moved since the showing, so not even the event at 0 is called yet: the
        // text expected next begins with "|".
        Animator::UpdateAll();
        EXPECT_EQ(Frames({0.1, 0.1, 0.1}), "|a|b|");
        EXPECT_EQ(animator.Done(), 1);

        EXPECT_TRUE(animator.Play("Leave"));
        Frames({0.1});
        EXPECT_EQ(door.Scale().x, 0);
        door.SetActive(false);
        EXPECT_EQ(door.Scale().x, 1) << "put back for the next showing";
        door.SetActive(true);
    }
    // A name that isn't among the states is refused, and the current state stays.
    EXPECT_FALSE(animator.Play("Melt"));
    EXPECT_EQ(animator.Current(), "Appear");
}

TEST_F(AnimatorTest, LongFramesCallEveryEventOnceAndInOrder) {
    const std::vector<AnimatorEvent> events = {{0, "Say", "0"}, {0.02f, "Say", "1"}, {0.04f, "Say", "2"}};
    struct {
        AnimatorState state;
        std::vector<double> frames;
        std::string said;
        float done;
    } const cases[] = {
        {{.length = 0.04f, .events = events}, {0.1, 0.1}, "|012|", 1},
        {{.length = 0.04f, .events = events}, {0.02, 0.01, 0.01, 0.01}, "|01||2|", 1},
        {{.length = 0.04f, .loop = true, .events = events}, {0.1, 0.02}, "|01201201|2", 3},
        {{.length = 0.04f, .next = "Next", .events = events}, {0.05, 0.05}, "|012n|m", 1},
        {{.length = 0, .events = {{0, "Say", "0"}}}, {0.01, 0.01}, "|0|", 1},
    };
    for (const auto& test : cases) {
        const AnimatorState next{.length = 0.05f, .events = {{0.01f, "Say", "n"}, {0.05f, "Say", "m"}}};
        // Neither state is marked as the start, so the first in the list begins.
        Animator& animator = Show({{"First", test.state}, {"Next", next}});
        EXPECT_EQ(Frames(test.frames), test.said);
        EXPECT_NEAR(animator.Done(), test.done, 1e-3f) << test.said;
        door.SetActive(false);
    }
}

TEST_F(AnimatorTest, AnEventMayPlayHideAndDestroy) {
    const AnimatorState state{.length = 1,
                              .moves = {Scale({{0, 2}})},
                              .events = {{0.01f, "Answer"}, {0.02f, "Say", "never"}, {1, "Say", "end"}}};
    Animator& animator = Show({{"First", state}, {"Other", {.length = 1, .events = {{0, "Say", "o"}}}}});
    // Both "Answer" and "never" fall due in the first frame. Once the answer has switched states,
    // the rest of the old state's events must be dropped.
    diary.answer = [&] { animator.Play("Other"); };
    EXPECT_EQ(Frames({0.1, 0.1}), "|!|o") << "Play itself calls nothing";

    // Starts halfway through a length of 1, so five frames of 0.1 just reach the event at the end.
    animator.Play("First", 0.5f);
    EXPECT_EQ(Frames({0.1, 0.1, 0.1, 0.1, 0.1}), "|||||end") << "what lies before is left out";

    animator.Play("First");
    diary.answer = [&] { door.SetActive(false); };
    EXPECT_EQ(Frames({0.1, 0.1}), "|!|");
    // Showing the door again starts "First" from its beginning, which brings the "Answer" event
    // round once more.
    door.SetActive(true);
    diary.answer = [&] { door.Destroy(); };
    EXPECT_EQ(Frames({0.1, 0.1}), "|!|");
}

// The node "Gone" doesn't exist, and its move must be passed over without disturbing the others.
TEST_F(AnimatorTest, MovesFollowTheirKeysAndFadeWholeBranches) {
    SceneObject& wing = SceneObject::Make("Wing", &door);
    SceneObject& knob = SceneObject::Make("Knob", &wing);
    wing.Add<UIRect>().SetSize({5, 9});
    Show({{"Open",
           {.length = 0.1f,
            .moves = {{.node = "Wing", .what = Property::alpha, .keys = {{0, 0}, {0.1f, 1}}},
                      {.node = "Wing", .what = Property::width, .keys = {{0, 5}, {0.1f, 8}}},
                      {.node = "Wing/Knob", .what = Property::active, .keys = {{0, 1}, {0.05f, 0}}},
                      {.node = "Gone", .what = Property::x, .keys = {{0, 1}}},
                      {.what = Property::x, .keys = {{0.02f, 1}, {0.04f, 3}}, .ease = Ease::Linear}}}},
          {"Wave", {.moves = {{.node = "Wing", .what = Property::alpha, .keys = {{0, 0.5f}}}}}}});
    EXPECT_EQ(wing.Get<CanvasGroup>()->alpha, 0);
    EXPECT_TRUE(knob.IsActive());
    // Before its first key at 0.02 a move already holds that key's value.
    EXPECT_EQ(door.LocalPosition().x, 1);
    Frames({0.03});
    // 0.03 lies halfway between the keys at 0.02 and 0.04, so x is halfway from 1 to 3.
    EXPECT_NEAR(door.LocalPosition().x, 2, 1e-3f);
    Frames({0.1});
    EXPECT_EQ(wing.Get<CanvasGroup>()->alpha, 1);
    // Only the width is moved; the height of 9 stays.
    EXPECT_EQ(wing.Rectangle()->Size(), (Vec2{8, 9}));
    EXPECT_FALSE(knob.IsActive());
    EXPECT_EQ(door.LocalPosition().x, 3);
    door.SetLocalPosition({7, 0});
    Frames({0.1});
    EXPECT_EQ(door.LocalPosition().x, 7) << "what has ended leaves it to others";

    door.Get<Animator>()->Play("Wave");
    EXPECT_EQ(wing.Get<CanvasGroup>()->alpha, 0.5f);
    EXPECT_TRUE(knob.IsActive()) << "this state doesn't move it";
    // x returns to its value from before the animation, not to the 7 set by hand in between.
    EXPECT_EQ(door.LocalPosition().x, 0);
}

TEST_F(AnimatorTest, ACalmOneInRealTimeGoesOnWhileTheGameStandsStill) {
    Show({{"Breathe", {.length = 2, .loop = true, .movesPerSecond = 5, .moves = {Scale({{0, 1}, {2, 3}})}}}})
        .realTime = true;
    Clock::SetSpeed(0);
    Frames(std::vector(10, 0.1));
    // The clock is shared with the tests that follow, so its speed is put back.
    Clock::SetSpeed(1);
    // After one second of two, the scale is halfway from 1 to 3. At five moves a second it may lag
    // by a step of 0.2 seconds, which is 0.2 in scale.
    EXPECT_NEAR(door.Scale().x, 2, 0.2);
}

}  // namespace
