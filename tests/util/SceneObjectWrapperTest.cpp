/*
 * Tests the wrapper that gives a scene object sizes, turns and positions in the world or relative
 * to its parent. The fixture hangs "Root" below "Outer" and wraps the former, so that what the
 * parent adds can be told apart. Some tests destroy "Root" while the wrapper still refers to it,
 * and the calls must then do nothing or answer with plain values.
 */
#include <gmock/gmock.h>

#include "engine/ui/Button.h"
#include "support/World.h"
#include "util/UISceneObjectWrapper.h"
#include "util/Utils.h"

namespace {

class SceneObjectWrapperTest : public WorldTest {
protected:
    SceneObject& outer = SceneObject::Make("Outer");
    SceneObject& root = SceneObject::Make("Root", &outer);
    UISceneObjectWrapper wrapper{&root};
};

TEST_F(SceneObjectWrapperTest, SizesInTheWorldAllowForTheParents) {
    outer.SetScale({2, 4, 1});
    // The size in the world is divided by that of the parent, axis by axis: 2/2, 2/4 and 2/1 give
    // (1, 0.5, 2).
    wrapper.SetScale({2, 2, 2}, Space::World);
    EXPECT_EQ(root.Scale(), Vec3(1, 0.5f, 2));
    EXPECT_EQ(wrapper.GetScale(Space::World), Vec3(2, 2, 2));
    // A size with a zero in it is ignored, since it could not be divided back out; the earlier one
    // stays.
    wrapper.SetScale(0);
    wrapper.SetScale({1, 0, 1}, Space::Self);
    EXPECT_EQ(root.Scale(), Vec3(1, 0.5f, 2));
}

TEST_F(SceneObjectWrapperTest, ATurnedObjectTurnsDirectionsAndWhatHangsOnIt) {
    root.SetPosition({5, 5});
    wrapper.SetRotation(90, Space::World);
    const Vec3 up = wrapper.TransformVector({1, 0});
    EXPECT_NEAR(up.x, 0, 0.001);
    EXPECT_NEAR(up.y, 1, 0.001);
    EXPECT_NEAR(wrapper.InverseTransformVector(up).x, 1, 0.001);

    SceneObjectWrapper child(&SceneObject::Make("Child"));
    child.SetScale(2);
    // The place is meant in the turned frame of the parent: (1, 0) turned by 90 degrees is (0, 1),
    // and added to (5, 5) it gives (5, 6). The size has a zero, so the child keeps its 2.
    wrapper.AttachChild(child, {1, 0}, 0, {1, 0, 1});
    EXPECT_EQ(child.GetParent(), &root);
    EXPECT_NEAR(child.GetPosition(Space::World).y, 6, 0.001);
    EXPECT_EQ(child.GetScale(Space::Self), Vec3(2, 2, 2)) << "nothing is sized to nothing";
    SceneObjectWrapper::DetachChild(child);
    EXPECT_EQ(child.GetParent(), nullptr);
    EXPECT_NEAR(child.GetPosition(Space::World).y, 6, 0.001);

    EXPECT_NEAR(wrapper.GetRight().y, 1, 0.001);
    EXPECT_NEAR(wrapper.GetUp().x, -1, 0.001);
    // The turn of the parent adds to that in the world, 30 + 90 = 120, while the object's own
    // stays 90.
    outer.SetTurn(30);
    EXPECT_NEAR(wrapper.GetRotation(Space::World), 120, 0.001);
    EXPECT_NEAR(wrapper.GetRotation(Space::Self), 90, 0.001);

    // Turns snap to the nearest quarter and end up from 0 to 270. Halfway goes down, so 45 gives 0
    // and 225 gives 180. 316 rounds to 360, which is 0, and 700 is 340 after a full turn, so 0 as
    // well.
    const std::pair<float, float> quarters[] = {{45, 0},  {46, 90},   {225, 180},
                                                {316, 0}, {-90, 270}, {700, 0}};
    for (const auto& [turn, quarter] : quarters) {
        root.SetTurn(turn);
        Utils::AmendBuildingRotation(root);
        EXPECT_EQ(root.Turn(), quarter) << turn;
    }
}

TEST_F(SceneObjectWrapperTest, AMissingObjectAnswersWithThePlainestValues) {
    SceneObject::Make("Child", &root);
    wrapper.SetLayer(5);
    // The mark is the object's name followed by that of its parent, if it has one.
    EXPECT_EQ(wrapper.GetNameMark(), "RootOuter");
    EXPECT_EQ(wrapper.GetChildCount(), 1);
    EXPECT_EQ(wrapper.GetLayer(), 5);
    EXPECT_NE(wrapper.GetInstanceID(), SceneObjectWrapper(&outer).GetInstanceID());
    EXPECT_EQ(SceneObjectWrapper(&outer).GetNameMark(), "Outer");

    root.Destroy();
    wrapper.SetLayer(6);
    wrapper.SetRotation(90, Space::World);
    wrapper.SetParent(&outer, false);
    EXPECT_EQ(wrapper.GetNameMark(), "");
    EXPECT_EQ(wrapper.GetChildCount() + wrapper.GetLayer() + int(wrapper.GetInstanceID()), 0);
    EXPECT_EQ(wrapper.GetRotation(Space::World), 0);
    EXPECT_EQ(wrapper.GetRight(), Vec3());
    // The size is 1 and not 0, unlike the other answers of a missing object.
    EXPECT_EQ(wrapper.GetScale(Space::World), Vec3(1, 1, 1));
}

TEST_F(SceneObjectWrapperTest, AButtonDoesWhatItWasLastBoundTo) {
    auto& button = SceneObject::Make("Ok", &root).Add<Button>();
    std::string done;
    wrapper.BindButton("Ok", [&] { done += "first"; });
    wrapper.BindButton("Ok", [&] { done += "second"; });
    button.Tap();
    EXPECT_EQ(done, "second");
}

TEST_F(SceneObjectWrapperTest, OnlyGetItemReportsAMissingPart) {
    // TryGetItem stays silent about a missing part; GetItem returns the same null but logs the
    // key, or the component type when no key is given.
    EXPECT_EQ(wrapper.TryGetItem<Button>("Ok"), nullptr);
    EXPECT_EQ(wrapper.GetItem<Button>("Ok"), nullptr);
    EXPECT_EQ(Errors(), "GetItem failed, window controller name : Root,  key = Ok");
    EXPECT_EQ(wrapper.GetItem<Button>(), nullptr);
    Forgive(testing::HasSubstr("Component type:Button"));

    root.Destroy();
    wrapper.SetActive(true);
    wrapper.SetPosition({1, 2}, Space::World);
    EXPECT_EQ(wrapper.GetPosition(Space::World), Vec3());
    EXPECT_EQ(wrapper.TryGetItem(""), nullptr);
}

}  // namespace
