/*
 * Sends copies of objects, sprites and numbers on their way and checks where they are, when they
 * land and how often the callback comes. The first fixture tests the flights in a bare world, the
 * second tests EffectManager over the windows' root. In both, time moves only through Play, so a
 * check right after a start sees all copies still in place. Copies must be gone after landing, and
 * their callback must come even if the target is lost, but not after a flight was called off.
 */
#include "engine/draw/Label.h"
#include "engine/draw/Sprite.h"
#include "support/Global.h"
#include "support/Windows.h"
#include "ui/UIRoot.h"
#include "ui/effects/EffectManager.h"
#include "ui/effects/TransformFly.h"
#include "ui/effects/spare/BezierUtils.h"
#include "ui/effects/spare/FlyEffectManager.h"
#include "ui/effects/spare/FlyTransformEffect.h"

namespace {

class FlightsTest : public WorldTest {
protected:
    static void Play(float seconds) {
        // Adding up 0.05f isn't exact and may give one frame more or less, so the checks keep some
        // distance from the moments they test.
        for (float time = 0; time < seconds; time += 0.05f) Frame(0.05);
    }

private:
    Routines routines_;
};

TEST_F(FlightsTest, CopiesArriveWithAFlashAndAreToldOnce) {
    SceneObject& coin = SceneObject::Make("Coin");
    SceneObject& flash = SceneObject::Make("Flash");
    SceneObject& sky = SceneObject::Make("Sky");
    auto& flights = FlyEffectManager::Instance();
    const auto fly = [&](int count) {
        return flights.FlyTransform(
            {-3, 0, 0}, {3, 1, 0}, coin, &flash, &sky, [] { Recorder::Say("there"); }, count, 1,
            FlyEffectManager::Random);
    };
    EXPECT_FLOAT_EQ(fly(3), 1.45f);
    Play(1.4f);
    EXPECT_NEAR((sky.Children().front()->Position() - Vec3(3, 1, 0)).Length(), 0, 0.01f);
    // Leaves time for the flashes, which hang under the sky as well. Three copies give a single
    // call.
    Play(0.8f);
    EXPECT_EQ(Recorder::Said(), "there");
    EXPECT_EQ(sky.ChildCount(), 0);

    fly(3);
    Play(0.5f);
    // Called off in mid-flight: the copies go at once and the callback is dropped, even after two
    // more seconds.
    flights.DestroyFlyAnimation();
    EXPECT_EQ(sky.ChildCount(), 0);
    Play(2);
    EXPECT_EQ(Recorder::Said(), "");
}

TEST_F(FlightsTest, ABowEndsWhereItShould) {
    const Vec3 start, end{4, 0, 0};
    for (const auto& points : {BezierUtils::GetBeizerList(start, {2, 2, 0}, end, 4),
                               BezierUtils::GetBeizerList3(start, {1, 2, 0}, {3, 2, 0}, end, 4)}) {
        ASSERT_EQ(points.size(), 4);
        EXPECT_EQ(points.back(), end);
        // The start is not in the list, so four points stand at 1/4, 1/2, 3/4 and 1 of the way,
        // and points[1] is the middle. There x is 2 for both curves, and y is 1 for the first and
        // 1.5 for the second.
        EXPECT_NEAR(points[1].x, 2, 1e-5f);
        EXPECT_GT(points[1].y, 0.9f);
    }
    SceneObject& coin = SceneObject::Make("Coin");
    FlyTransformEffect::DoBezier(coin, start, end, 0.5f, [] { Recorder::Say("there"); });
    Play(0.7f);
    EXPECT_EQ(coin.Position(), end);
    EXPECT_EQ(Recorder::Said(), "there");
}

TEST_F(FlightsTest, NumbersCountToTheirLastOne) {
    auto& label = SceneObject::Make("Number").Add<Label>();
    auto& numbers = FlyEffectManager::Instance();
    // The third number is where the count begins, the second is the change: 1000 + 234 ends at
    // 1,234, and below 1234 - 34 ends at 1,200.
    numbers.PlayNumIncreaseAnim(&label, {201, 234, 1000}, [] { Recorder::Say("counted"); });
    Play(1.2f);
    EXPECT_EQ(label.text, "1,234");
    numbers.PlayNumReduceAnim(&label, {201, 34, 1234}, {});
    Play(1.2f);
    EXPECT_EQ(label.text, "1,200");
    // A missing label and an empty callback are both allowed.
    EXPECT_EQ(numbers.PlayNumIncreaseAnim(nullptr, {201, 1, 0}, {}), 1);
    EXPECT_EQ(Recorder::Said(), "counted");
}

TEST_F(FlightsTest, CopiesReachAPlaceOneAfterAnother) {
    SceneObject& coin = SceneObject::Make("Coin");
    SceneObject& spark = SceneObject::Make("Spark");
    SceneObject& sky = SceneObject::Make("Sky");
    // Here each copy reports its own number, and the returned time is when the last one has
    // landed.
    const float seconds = TransformFly::FlyToTargetPos(
        {-3, 0, 5}, {3, 1, 5}, coin, &spark, &sky, {.scaleAnimate = true, .scaleTo = 2},
        [](int number) { Recorder::Say(std::to_string(number)); });
    EXPECT_FLOAT_EQ(seconds, 1.45f);
    Play(0.95f);
    EXPECT_EQ(Recorder::Said(), "");
    const SceneObject& first = *sky.Children().front();
    // Shortly before landing the first copy is near its place, has almost grown to scaleTo and
    // carries its own spark.
    EXPECT_NEAR((first.Position() - Vec3(3, 1, 5)).Length(), 0, 0.5f);
    EXPECT_NEAR(first.Scale().x, 2, 0.1f);
    EXPECT_TRUE(first.Find("Spark"));
    Play(0.1f);
    EXPECT_EQ(Recorder::Said(), "0");
    Play(0.4f);
    EXPECT_EQ(Recorder::Said(), "1 2");
    EXPECT_EQ(sky.ChildCount(), 0);
}

// ---- Over all windows ----

class EffectsTest : public WindowsTest {
protected:
    // FlySprite hangs its coins here, while FlyPrefab hangs its copies under the target.
    static const SceneObject& Sky() { return *UIRoot::Instance().mRoot->Find("UIEffect"); }
    static EffectManager& Effects() { return EffectManager::Instance(); }

private:
    Routines routines_;
};

TEST_F(EffectsTest, TheMoreThereIsTheMoreFly) {
    const Sprite coin{.size = {10, 10}};
    const SceneObject& pattern = SceneObject::Make("Pattern");
    SceneObject& purse = SceneObject::Make("Purse");
    const struct {
        int amount;
        std::size_t coins, copies;
        float seconds;  // Until all the coins have landed, with some air.
    } cases[] = {
        {0, 2, 1, 1.03f}, {9, 2, 1, 1.03f}, {10, 4, 4, 1.18f}, {29, 8, 8, 1.84f}, {5000, 10, 10, 2.35f}};
    // The number of coins grows with the amount and stops at 10. Below an amount of 10 there are
    // two coins, but a single copy of a prefab.
    for (const auto& [amount, coins, copies, seconds] : cases) {
        SCOPED_TRACE(amount);
        const auto landed = [] { Recorder::Say("landed"); };
        EXPECT_FLOAT_EQ(Effects().FlySprite(&coin, {-3, 0}, {3, 1}, 1, amount, landed), seconds);
        Effects().FlyPrefab(pattern, {-3, 0, 0}, purse, 1, amount, landed);
        EXPECT_EQ(Sky().ChildCount(), coins);
        EXPECT_EQ(purse.ChildCount(), copies);
        Play(0.9f);
        EXPECT_EQ(Recorder::Said(), "");
        EXPECT_GT(Sky().Children().front()->Position().x, 1);
        // After 1.5 seconds all have landed, although FlySprite names up to 2.35. Each of the two
        // flights calls back once, however many copies it had.
        Play(0.6f);
        EXPECT_EQ(Recorder::Said(), "landed landed");
        EXPECT_EQ(Sky().ChildCount() + purse.ChildCount(), 0);
    }
}

TEST_F(EffectsTest, CopiesFollowTheirTargetAndGoWithIt) {
    SceneObject& purse = SceneObject::Make("Purse");
    const auto fly = [&purse] {
        Effects().FlyPrefab(SceneObject::Make("Coin"), {-3, 0, 0}, purse, 1, 1,
                            [] { Recorder::Say("landed"); });
        Play(0.5f);
    };
    fly();
    purse.SetPosition({5, 5, 0});
    // 0.98 of the flight's second: the copy must be close to where the purse is now, not where it
    // was at the start.
    Play(0.48f);
    EXPECT_LT((purse.Children().front()->Position() - purse.Position()).Length(), 1);
    Play(0.1f);
    fly();
    // Takes the copies along, as they are its children, yet the callback still has to come.
    purse.Destroy();
    Play(1);
    EXPECT_EQ(Recorder::Said(), "landed landed") << "nobody waits for ever";
}

}  // namespace
