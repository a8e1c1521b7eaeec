/*
 * Moves a thing through a chase in steps of uneven length and checks its place after each one and
 * that the end is told once.
 */
#include "tilegame/board/M3ChaseMission.h"

#include "support/World.h"

namespace {

class M3ChaseMissionTest : public WorldTest {};

TEST_F(M3ChaseMissionTest, ThingsRunToTheirCircleGoRoundAndComeBack) {
    SceneObject& thing = SceneObject::Make("Thing");
    thing.SetPosition({1, 0, 5});
    int ends = 0;
    M3ChaseMission mission(4, [&] { ++ends; });
    // A quarter turn each second.
    mission.AddChaser({thing, std::make_unique<M3ChasedXYCircle>(Vec2{0, 0}, 2, 0, 90), 1, 2, 1});
    // After 0.5 seconds it is halfway from (1, 0) to the circle's point (1.414, 1.414), hence
    // (1.207, 0.707). The step of 0.999 stops just before the way back begins at 3 seconds.
    const Vec3 places[] = {{1.207f, 0.707f, 5}, {2, 0, 5}, {0, -2, 5}, {-2, 0, 5}, {1, 0, 5}};
    const float steps[] = {0.5f, 0.5f, 1, 0.999f, 1.5f};
    for (int i = 0; i < 5; ++i) {
        EXPECT_FALSE(mission.Accomplished());
        mission.Update(steps[i]);
        EXPECT_LT((thing.Position() - places[i]).Length(), 0.01f) << i;
    }
    EXPECT_TRUE(mission.Accomplished());
    mission.Update(1);
    EXPECT_EQ(ends, 1);
}

}  // namespace
