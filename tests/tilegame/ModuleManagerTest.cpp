/*
 * Checks that modules are registered once, ticked in the order of registration and switched off
 * once. Two small modules write what happens to them into one text, which is compared at the end.
 */
#include "tilegame/ModuleManager.h"

#include <gtest/gtest.h>

#include <string>

namespace {

std::string said;

class Wheel : public ModuleBase {
    void Update(float elapsed) override { said += elapsed > 0 ? "turns " : "stands "; }
    void OnEnable() override { said += "on "; }
    void OnDisable() override { said += "off "; }
};
class Bell : public ModuleBase {
    void Update(float) override { said += "rings "; }
};

TEST(ModuleManagerTest, TicksEachOfThemOnceInTheirOrder) {
    ModuleManager modules;
    EXPECT_FALSE(modules.FindModule<Wheel>());
    Wheel& wheel = modules.RegisterModule<Wheel>();
    modules.RegisterModule<Bell>();
    // Registering again gives the same object, without a second "on" in the text.
    EXPECT_EQ(&modules.RegisterModule<Wheel>(), &wheel);
    modules.Update(1);
    for (int times = 0; times < 2; ++times) modules.Clean();
    EXPECT_FALSE(wheel.IsEnabled());
    // After Clean both are still ticked, the disabled wheel included: "stands rings" follows the
    // single "off".
    modules.Update(0);
    EXPECT_EQ(said, "on turns rings off stands rings ");
}

}  // namespace
