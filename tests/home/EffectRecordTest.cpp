/*
 * Checks that what was edited in an effect can be recorded and laid over a new copy. Variants
 * compares an original with the edited effect and fills the record, then Cover applies it to a
 * third one built the same way. Settings writes a whole emitter as JSON, so one comparison covers
 * its settings together.
 */
#include <gtest/gtest.h>

#include "engine/data/Json.h"
#include "engine/draw/Emitter.h"
#include "engine/objects/SceneObject.h"
#include "home/formats/HomeViewConfig.h"
#include "support/World.h"

namespace {

class EffectRecordTest : public WorldTest {
protected:
    // Stars above a lamp, with a glow that is hidden.
    static SceneObject& MakeEffect() {
        SceneObject& root = SceneObject::Make("Sparkle");
        SceneObject& stars = SceneObject::Make("Stars", &root);
        stars.Add<Emitter>();
        SceneObject::Make("Glow", &stars).SetActive(false);
        return root;
    }
    static std::string Settings(SceneObject& effect) {
        return Json::Write(effect.GetAt<Emitter>("Stars"), TypeOf<Emitter>());
    }
};

// Whoever edits an effect where it stands gets a record that makes the same of a new one.
TEST_F(EffectRecordTest, WhatWasEditedComesBack) {
    SceneObject& original = MakeEffect();
    SceneObject& edited = MakeEffect();
    edited.Find("Stars")->SetLocalPosition({12, 30, 0});
    edited.Find("Stars")->SetTurn(45);
    edited.Find("Stars/Glow")->SetActive(true);
    Emitter& stars = *edited.GetAt<Emitter>("Stars");
    stars.burst = 9;
    stars.life = 2;
    stars.lifeSpread = 0.5f;
    stars.radius = 110;
    stars.sizes = {10, 60, 0};
    stars.colours = {Colour::Hex(0xFF0000), Colour::Hex(0x0000FF)};

    AnimItemEffect record{.prefabName = "sparkle", .objectName = "Sparkle_1"};
    record.Variants(original, edited);
    SceneObject& renewed = MakeEffect();
    record.Cover(renewed);
    EXPECT_EQ(Settings(renewed), Settings(edited));
    // Place, turn and activity belong to the scene objects and not to the emitter, so comparing
    // Settings wouldn't notice if they were lost.
    EXPECT_EQ(renewed.Find("Stars")->LocalPosition(), Vec3(12, 30, 0));
    EXPECT_FLOAT_EQ(renewed.Find("Stars")->Turn(), 45);
    EXPECT_TRUE(renewed.Find("Stars/Glow")->IsActiveSelf());

    // Fills the same record again, now without a difference. One entry with empty settings shows
    // that the earlier variants were replaced and not added to.
    record.Variants(original, original);
    ASSERT_EQ(record.particleSystemVariants.size(), 1u);
    EXPECT_EQ(record.particleSystemVariants[0].json, "{}");
}

}  // namespace
