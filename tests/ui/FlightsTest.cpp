#include "engine/draw/Label.h"
#include "support/World.h"
#include "ui/effects/spare/BezierUtils.h"
#include "ui/effects/spare/FlyEffectManager.h"
#include "ui/effects/spare/FlyTransformEffect.h"

namespace {

class FlightsTest : public WorldTest {
protected:
    static void Play(float seconds) {
        for (float time = 0; time < seconds; time += 0.05f) Frame(0.05);
    }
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
    Play(0.8f);
    EXPECT_EQ(Recorder::Said(), "there");
    EXPECT_EQ(sky.ChildCount(), 0);

    fly(3);
    Play(0.5f);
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
    numbers.PlayNumIncreaseAnim(&label, {201, 234, 1000}, [] { Recorder::Say("counted"); });
    Play(1.2f);
    EXPECT_EQ(label.text, "1,234");
    numbers.PlayNumReduceAnim(&label, {201, 34, 1234}, {});
    Play(1.2f);
    EXPECT_EQ(label.text, "1,200");
    EXPECT_EQ(numbers.PlayNumIncreaseAnim(nullptr, {201, 1, 0}, {}), 1);
    EXPECT_EQ(Recorder::Said(), "counted");
}

}  // namespace
