/*
 * Loads a Unit from a template held in memory and follows it through its bones and renderers to
 * its disposal. Load calls back before it returns if the template exists, so results are checked
 * without running a frame.
 */
#include "assets/spare/Unit.h"

#include <gmock/gmock.h>

#include "engine/draw/Material.h"
#include "engine/ui/Image.h"
#include "support/Global.h"
#include "support/World.h"
#include "util/spare/GameplayInfoManager.h"

namespace {

class UnitTest : public WorldTest {
protected:
    // Two of the tests expect unit(1), so numbering must not carry over from one to the other.
    Global<GameplayInfoManager> infos;
};

TEST_F(UnitTest, IsKnownByItsPartsUntilItGoes) {
    files["Lamp"] = R"({"Image": {}, "children": [{"name": "Bulb", "children": [{"name": "Wire"}]}]})";
    Unit unit;
    unit.Load("Lamp", [](SceneObject& lamp) { Recorder::Say(lamp.Parent()->name); });
    EXPECT_TRUE(unit.IsLoaded());
    EXPECT_EQ(Recorder::Said(), "unit(1):" + unit.Path());

    // A Ref turns false once its object is gone, which shows later that Dispose took the instance
    // along.
    const Ref<SceneObject> wire = unit.GetBone("Wire");
    ASSERT_TRUE(wire);
    // Wire is two steps below Lamp, which itself hangs under the unit's object; a reach of 3 finds
    // the unit.
    const auto info = infos.QueryByTransform(wire.Get(), 3);
    EXPECT_EQ(info ? info->id : 0, unit.GetID());
    EXPECT_FALSE(infos.QueryByTransform(wire.Get(), 2)) << "not so far up";
    Image& image = *wire->GetUpwards<Image>();
    unit.Renderers.SetVisible(false);
    EXPECT_FALSE(image.IsEnabled());
    unit.Renderers.SetMaterial("RoundHole");
    unit.Renderers.SetMaterialProperty("_Center", {0.25f, 0.5f, 0.75f, 1});
    const Material& material = *image.Owner().Get<Material>();
    EXPECT_EQ(material.look, "RoundHole");
    EXPECT_EQ(material.Get("_Center"), (Material::Value{0.25f, 0.5f, 0.75f, 1}));
    unit.Renderers.ResetMaterial();
    EXPECT_EQ(material.look, "");

    unit.Dispose();
    EXPECT_FALSE(wire);
    EXPECT_EQ(unit.Status(), Unit::LoadStatus::NotLoad);
    EXPECT_TRUE(unit.IsDispose());
}

TEST_F(UnitTest, OneWithoutATemplateWaitsForEver) {
    Unit unit;
    unit.Load("Nothing", [](SceneObject&) { Recorder::Say("loaded"); });
    // A failed load neither calls back nor leaves this state; the lookup and the unit report an
    // error apiece.
    EXPECT_EQ(unit.Status(), Unit::LoadStatus::Loading);
    EXPECT_EQ(Errors(), "there is no template Nothing\nunit(1) load resource failed,  path = Nothing");
    EXPECT_EQ(Recorder::Said(), "");
}

TEST_F(UnitTest, OfTwoBonesWithOneNameTheFirstStays) {
    SceneObject &first = SceneObject::Make("Arm"), &second = SceneObject::Make("Arm");
    const Skeleton bones({&first, &second});
    EXPECT_EQ(Errors(), "Skeleton Add Bone, a bone has already been collected with same name : Arm");
    EXPECT_EQ(bones.GetBone("Arm"), &first);
    EXPECT_EQ(bones.GetBone("Leg"), nullptr);
}

}  // namespace
