/*
 * Sends a thing along ways that are changed, hidden or sped up midway, and checks where it ends
 * and which callback answers, read from the words the Recorder has heard.
 */
#include "tilegame/board/M3ItemMovable.h"

#include "support/World.h"

namespace {

// Something without a tile slides at the speed of the row.
class M3ItemMovableTest : public WorldTest {
protected:
    M3ItemMovableTest() { thing.SetSpeed(100, 10); }
    void GoTo(Vec3 target, const char* word = nullptr) {
        if (word)
            thing.MoveTo(target, [word] { Recorder::Say(word); });
        else
            thing.MoveTo(target);
    }
    static void Play(int frames) {
        for (int i = 0; i < frames; ++i) Frame(0.02);
    }

    SceneObject& object = SceneObject::Make("Thing");
    M3ItemMovable& thing = object.Add<M3ItemMovable>();
};

// The goal is replaced but the first callback is kept, so "second" is not said.
TEST_F(M3ItemMovableTest, AChangedWayEndsAtTheNewGoalAndTellsOnce) {
    GoTo({1, 0, 0}, "first");
    Play(2);
    GoTo({0, 1, 0}, "second");
    Play(20);
    EXPECT_EQ(object.Position(), Vec3(0, 1, 0));
    EXPECT_EQ(Recorder::Said(), "first");
}

// A tile that is just being aligned may be sent back to the board, and somebody waits for it there.
TEST_F(M3ItemMovableTest, AWayNobodyWaitsForTakesTheNextOnesAnswer) {
    GoTo({1, 0, 0});
    Play(2);
    GoTo({0, 1, 0}, "there");
    Play(20);
    EXPECT_EQ(Recorder::Said(), "there");
}

// Hiding drops the old way together with its callback; otherwise "old" would answer for the new
// way.
TEST_F(M3ItemMovableTest, HiddenInMidFlightItForgetsItsWay) {
    GoTo({1, 0, 0}, "old");
    Play(2);
    object.SetActive(false);
    Play(2);
    object.SetActive(true);
    GoTo({0, 0, 0}, "new");
    Play(20);
    EXPECT_EQ(object.Position(), Vec3(0, 0, 0));
    EXPECT_EQ(Recorder::Said(), "new");
}

TEST_F(M3ItemMovableTest, TwiceTheSpeedIsHalfTheTime) {
    // Counts frames until the word is heard. The limit of 1000 turns a missing answer into a
    // failed comparison, as 1000 isn't near 500.
    const auto frames = [this] {
        object.SetPosition({0, 0, 0});
        GoTo({10, 0, 0}, "there");
        int count = 0;
        while (Recorder::Said().empty() && count < 1000) Play(1), ++count;
        return count;
    };
    const int before = frames();
    thing.SpeedChange(1);
    // A way of 40 frames should now take about 20; one frame either way allows for rounding.
    EXPECT_NEAR(frames(), before / 2, 1);
}

}  // namespace
