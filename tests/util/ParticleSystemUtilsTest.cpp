/*
 * Checks that effects start and stop alone or together with those below them in the scene.
 */
#include "util/spare/ParticleSystemUtils.h"

#include "support/World.h"

namespace {

using ParticleSystemUtilsTest = WorldTest;

TEST_F(ParticleSystemUtilsTest, EffectsStartAndStopAloneOrWithAllBelowThem) {
    SceneObject &fire = SceneObject::Make("Fire"), &smoke = SceneObject::Make("Smoke", &fire);
    Emitter &flames = fire.Add<Emitter>(), &clouds = smoke.Add<Emitter>(),
            &rain = SceneObject::Make("Rain").Add<Emitter>();
    const auto alive = [&] { return std::vector{flames.IsAlive(), clouds.IsAlive(), rain.IsAlive()}; };

    // The clouds aren't named here; they stop because Smoke hangs below Fire and the flag includes
    // children. Rain stands apart and has to be named itself.
    ParticleSystemUtils::Stop({&flames, &rain}, true);
    EXPECT_EQ(alive(), (std::vector{false, false, false}));
    ParticleSystemUtils::Play(&flames, false);
    EXPECT_EQ(alive(), (std::vector{true, false, false}));
    ParticleSystemUtils::Play({&flames, &rain}, true);
    EXPECT_EQ(alive(), (std::vector{true, true, true}));
    // A missing emitter is passed over without an error.
    ParticleSystemUtils::Stop(nullptr, true);
}

}  // namespace
