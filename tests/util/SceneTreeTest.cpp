/*
 * Tests the helpers that search, move, copy and lay out scene objects. SceneTreeTest builds a
 * small house with lamps of the same name, so that the order and depth of a search show in which
 * lamp is found. LayOutTest places a picture in a room and compares its lower left corner,
 * measured from that of the room. Many helpers come in pairs that differ in one point, such as
 * whether a position counts from the parent or in the world, and the tests set them side by side.
 */
#include <gmock/gmock.h>

#include "assets/spare/myHelp.h"
#include "engine/ui/UIRect.h"
#include "support/World.h"
#include "util/SceneObjectFactory.h"
#include "util/spare/RectTransformExtension.h"
#include "util/spare/SceneComponentBridge.h"
#include "util/spare/SceneObjectExtensions.h"
#include "util/spare/SceneObjectVisitor.h"
#include "util/spare/TransformExtension.h"

using testing::ElementsAre;

namespace {

// A house with a lamp in its cellar and two more above, one of them hidden with its own.
class SceneTreeTest : public WorldTest {
protected:
    SceneObject& house = SceneObject::Make("House");
    SceneObject& cellar = SceneObject::Make("Cellar", &house);
    SceneObject& deepLamp = SceneObject::Make("Lamp", &cellar);
    SceneObject& lamp = SceneObject::Make("Lamp", &house);
    SceneObject& innerLamp = SceneObject::Make("Lamp", &lamp);
};

TEST_F(SceneTreeTest, AllBelowAnObjectAreFoundInTheirOrder) {
    lamp.SetActive(false);
    // The search goes down each branch before it turns to the next, so the lamp in the cellar
    // comes before the one right below the house. Hidden objects are found too.
    EXPECT_EQ(SceneObjectVisitor::FindChild(&house, "Lamp"), &deepLamp);
    EXPECT_EQ(SceneObjectVisitor::FindChild(&deepLamp, "Lamp"), nullptr) << "never itself";
    std::vector<SceneObject*> lamps;
    SceneObjectVisitor::FindChildren(&house, "Lamp", lamps);
    EXPECT_THAT(lamps, ElementsAre(&deepLamp, &lamp, &innerLamp));

    auto& rectangle = innerLamp.Add<UIRect>();
    EXPECT_EQ(SceneObjectVisitor::FindComponentInChildren<UIRect>(&house), &rectangle);
    EXPECT_EQ(SceneComponentVisitor::FindChild(rectangle, "Lamp"), nullptr);
    // Results are added to the list, not put in its place: the three lamps stay and the cellar
    // becomes the fourth entry. A null start adds none.
    SceneComponentVisitor::FindChildren(house.Add<UIRect>(), "Cellar", lamps);
    EXPECT_EQ(lamps.back(), &cellar);
    SceneObjectVisitor::FindChildren(nullptr, "Lamp", lamps);
    EXPECT_EQ(lamps.size(), 4u);

    EXPECT_EQ(myHelp::GetChildObjWithName(house, "Lamp"), &lamp) << "not deeper than its children";
    // The cellar counts; the lamp was hidden above.
    EXPECT_EQ(TransformExtension::GetActiveChildCount(house), 1);
    SceneObjectVisitor::RemoveAllChildren(house);
    // No frame has passed, so removed children must be out of reach at once.
    EXPECT_EQ(myHelp::GetChildObjWithName(house, "Lamp"), nullptr);
}

TEST_F(SceneTreeTest, ObjectsMoveToOtherParents) {
    house.SetPosition({10, 0});
    lamp.SetPosition({15, 5});
    SceneObject& garden = SceneObject::Make("Garden");
    garden.SetPosition({100, 0});
    SceneObject_Hierarchy::ChangeParent(&lamp, &garden, false);
    EXPECT_EQ(lamp.Position(), Vec3(15, 5)) << "it stays where it lies";
    lamp.SetTurn(30);
    // With true the object drops its own place and turn and takes those of the new parent: (10, 0)
    // and 0 degrees. With false, as above, it keeps its place in the world.
    SceneObject_Hierarchy::ChangeParent(&lamp, &house, true);
    EXPECT_EQ(lamp.Position(), Vec3(10, 0));
    EXPECT_EQ(lamp.Turn(), 0);
    // A given position counts from the new parent: (100, 0) + (1, 2) = (101, 2).
    SceneObject_Hierarchy::ChangeParent(&lamp, &garden, Vec3(1, 2));
    EXPECT_EQ(lamp.Position(), Vec3(101, 2));

    lamp.SetScale(3);
    // The first is the source and the second is changed. It takes over the parent as well, which
    // is why the cellar ends up in the garden.
    TransformUtil::CopyTransform(lamp, cellar);
    EXPECT_EQ(cellar.Path(), "Garden/Cellar");
    EXPECT_EQ(cellar.Position(), lamp.Position());
    EXPECT_EQ(cellar.Scale(), lamp.Scale());
    EXPECT_EQ(TransformUtil::ToRotation({0, 2}), 90);
    // A vector without length points nowhere, so there is no angle to return, not even 0.
    EXPECT_FALSE(TransformUtil::ToRotation({}));
}

TEST_F(SceneTreeTest, CopiesLieWhereTheyAreWanted) {
    house.SetPosition({10, 0});
    lamp.SetPosition({15, 5});
    // Without a parent given, the copy becomes a sibling of its source. With one, it still keeps
    // its place in the world: (15, 5), although the cellar lies at (10, 0).
    SceneObject& beside = *SceneObjectFactory::Clone(&lamp);
    EXPECT_EQ(beside.Parent(), &house);
    EXPECT_EQ(beside.Position(), Vec3(15, 5));
    EXPECT_EQ(SceneObjectFactory::Clone(&lamp, &cellar)->Position(), Vec3(15, 5));
    EXPECT_EQ(SceneObjectFactory::Clone(&house)->Parent(), nullptr);
    EXPECT_EQ(SceneObjectFactory::Clone(nullptr, &house), nullptr);

    // Unlike Clone, this leaves the copy without a parent, and the position counts in the world.
    const SceneObject* loose = SceneObject_Instantiate::Instantiate(&lamp, {1, 2}, 45);
    EXPECT_EQ(loose->Path(), "Lamp");
    EXPECT_EQ(loose->Position(), Vec3(1, 2));
    EXPECT_EQ(loose->Turn(), 45);
    EXPECT_EQ(SceneObject_Instantiate::Instantiate(nullptr, {}, 0), nullptr);

    // Here the position counts from the parent: the cellar moved to (10, 0) with the house, so (1,
    // 2) gives (11, 2).
    const SceneObject* placed = myHelp::CloneAndSetParent(&lamp, &cellar, {1, 2}, 90, {2, 2, 2});
    EXPECT_EQ(placed->Position(), Vec3(11, 2));
    EXPECT_EQ(placed->Scale(), Vec3(2, 2, 2));
    // A missing parent is reported and leaves no copy behind; the null sources above were passed
    // over in silence, as the single message shows.
    EXPECT_EQ(myHelp::CloneAndSetParent(&lamp, nullptr), nullptr);
    EXPECT_EQ(Errors(), "the clone would have no parent");
    EXPECT_EQ(myHelp::createSceneObject("Mat", cellar).Position(), Vec3(10, 0));
    myHelp::DelAllChild(cellar);
    EXPECT_EQ(cellar.ChildCount(), 0u);
}

TEST_F(SceneTreeTest, ASequenceEndsWithItsObject) {
    SceneObjExt::DOSequence(lamp).Wait(0.1f).Then([] { Recorder::Say("lamp"); });
    SceneObjExt::DOSequence(house).Wait(0.1f).Then([] { Recorder::Say("house"); });
    // The lamp goes before its 0.1 seconds are over. The frame of 0.2 is long enough for both
    // sequences, so its word is missing because its object is gone.
    lamp.Destroy();
    Frame(0.2);
    EXPECT_EQ(Recorder::Said(), "house");
}

TEST_F(SceneTreeTest, NoneHasNoComponents) {
    using Objects = SceneObject_Component;
    using Components = Component_Extension;
    // The first call has to create the rectangle; the later ones must find this same one instead
    // of adding a second.
    UIRect* made = Objects::GetOrCreateComponent<UIRect>(&lamp);
    ASSERT_TRUE(made);
    EXPECT_EQ(Objects::SafeGetComponent<UIRect>(&lamp), made);
    EXPECT_EQ(Components::GetOrCreateComponent<UIRect>(made), made);
    // GetComponent only looks and creates nothing, so the recorder is there only after
    // AddComponent.
    EXPECT_EQ(SceneComponent_SceneComponent::GetComponent<Recorder>(made), nullptr);
    EXPECT_EQ(SceneComponent_SceneComponent::AddComponent<Recorder>(made), lamp.Get<Recorder>());
    EXPECT_EQ(Objects::GetOrCreateComponent<UIRect>(nullptr), nullptr);
    EXPECT_EQ(Objects::SafeGetComponent<UIRect>(nullptr), nullptr);
    EXPECT_EQ(Components::GetOrCreateComponent<UIRect>(nullptr), nullptr);
    EXPECT_EQ(SceneComponent_SceneComponent::AddComponent<UIRect>(nullptr), nullptr);
}

// Angles as a map has them: z points north, x to the east.
TEST_F(SceneTreeTest, DirectionsOnTheGround) {
    // The height of 7 must not matter. Clockwise angles start in the north: south-east, (1, -1),
    // is 135. The others run the opposite way from the east and jump between south-east and
    // south-west: -45 for the one, but 225 for the other.
    const struct {
        Vec3 to;
        float clockwise, fromEast;
    } cases[] = {
        {{1, 7, 1}, 45, 45}, {{1, 7, -1}, 135, -45}, {{-1, 7, -1}, 225, 225}, {{-1, 7, 1}, 315, 135}};
    for (const auto& [to, clockwise, fromEast] : cases) {
        const Vec3 flat = myHelp::Vec2ToVec3(myHelp::Vec3ToVec2(to));
        // angleAB answers in radians, and the factor turns them into degrees.
        EXPECT_NEAR(myHelp::angleAB({}, flat) * 57.29578f, clockwise, 0.01) << to.x << " " << to.z;
        EXPECT_NEAR(myHelp::GetAngleY({}, to), clockwise, 0.01) << to.x << " " << to.z;
        EXPECT_NEAR(myHelp::GetAngle({}, to), fromEast, 0.01) << to.x << " " << to.z;
    }
}

// Makes way for a rectangle.
class Placeholder : public SceneComponentBridge {
public:
    // Called by the bridge when it is added to an object; what is added here takes its place.
    Component* AddTargetComponent() override { return &Owner().Add<UIRect>(); }
};

TEST_F(SceneTreeTest, APlaceholderMakesWayAndShowsNothingThatWasHidden) {
    // The exchange is complete when Add returns, without a frame in between: the rectangle is
    // there and the placeholder is gone.
    lamp.Add<Placeholder>();
    EXPECT_TRUE(lamp.Get<UIRect>());
    EXPECT_FALSE(lamp.Get<Placeholder>());
    EXPECT_TRUE(lamp.IsActive());
    cellar.SetActive(false);
    // On a hidden object the exchange happens too, and must not switch the object on.
    cellar.Add<Placeholder>();
    EXPECT_TRUE(cellar.Get<UIRect>());
    EXPECT_FALSE(cellar.IsActive());
}

// A picture of 100 to 50 in a room of 300 to 200.
class LayOutTest : public WorldTest {
protected:
    LayOutTest() {
        room.SetSize({300, 200});
        picture.SetSize({100, 50});
    }
    // Its lower left corner in the room.
    Vec2 Corner() const {
        const Rect area = picture.WorldArea(), around = room.WorldArea();
        return {area.x - around.x, area.y - around.y};
    }

    // The room has to be declared before the picture, whose own initializer already uses it as
    // parent.
    UIRect& room = SceneObject::Make("Room").Add<UIRect>();
    UIRect& picture = SceneObject::Make("Picture", &room.Owner()).Add<UIRect>();
};

TEST_F(LayOutTest, APictureKeepsItsMargin) {
    // Heights count from below. LEFT_TOP with margins 10 and 20 gives x = 10 and y = 200 - 50 - 20
    // = 130; RIGHT_BOTTOM gives x = 300 - 100 - 10 = 190 and y = 20. Along an axis without an edge
    // the picture is centred and the margin ignored: (300 - 100) / 2 = 100 and (200 - 50) / 2 =
    // 75.
    const struct {
        AnchorType type;
        Vec2 corner;
    } cases[] = {{AnchorType::LEFT_TOP, {10, 130}},
                 {AnchorType::RIGHT_BOTTOM, {190, 20}},
                 {AnchorType::BOTTOM, {100, 20}},
                 {AnchorType::RIGHT, {190, 75}},
                 {AnchorType::MIDDLE, {100, 75}}};
    for (const auto& [type, corner] : cases) {
        RectTransformExtension::MoveOrigin(picture);
        RectTransformExtension::SetMargin(picture, type, {10, 20});
        EXPECT_EQ(Corner(), corner) << int(type);
        // Moved back first, so that the second way can't pass on the place the first one left.
        RectTransformExtension::MoveOrigin(picture);
        RectTransformExtension::SetAnchorWithMargin(picture, type, {10, 20});
        EXPECT_EQ(Corner(), corner) << int(type);
    }
    RectTransformExtension::SetAnchorWithMarginAndSize(picture, AnchorType::RIGHT_TOP, {10, 20}, {60, 30});
    room.SetSize({400, 300});
    // The distances to the right and upper edges hold: 400 - 60 - 10 = 330 and 300 - 30 - 20 =
    // 250.
    EXPECT_EQ(Corner(), Vec2(330, 250)) << "it stays in its corner when the room grows";
    EXPECT_EQ(picture.Size(), Vec2(60, 30));
    const UIRect::Shape before = picture.GetShape();
    RectTransformExtension::SetRectTransformAnchor(picture, AnchorType(10));
    // MIDDLE has no edge to keep a margin to, so this call changes nothing and the picture stays
    // in its corner.
    RectTransformExtension::SetAnchorWithMargin(picture, AnchorType::MIDDLE, {10, 20});
    EXPECT_EQ(picture.GetShape(), before);
}

TEST_F(LayOutTest, APictureFillsItsRoomAndAnotherOneTakesItsPlace) {
    RectTransformExtension::SetFullRect(picture);
    EXPECT_EQ(picture.Size(), room.Size());
    EXPECT_EQ(Corner(), Vec2());
    UIRect& other = SceneObject::Make("Other", &room.Owner()).Add<UIRect>();
    picture.Owner().SetLocalPosition({5, 6, 7});
    // The first rectangle is changed and the second is the model. The depth of 7 is copied along
    // with the place and the size.
    RectTransformExtension::CopyPositionFrom(other, picture);
    EXPECT_EQ(other.Owner().LocalPosition(), Vec3(5, 6, 7));
    EXPECT_EQ(other.Size(), picture.Size());
    RectTransformExtension::SetPivotAndAnchors(other, {0, 1});
    RectTransformExtension::ReSetSize(other, {30, 20});
    EXPECT_EQ(other.Pivot(), Vec2(0, 1));
    EXPECT_EQ(other.Size(), Vec2(30, 20));
}

}  // namespace
