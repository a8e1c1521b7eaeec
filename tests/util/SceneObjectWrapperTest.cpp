#include "engine/ui/Button.h"
#include "support/World.h"
#include "util/UISceneObjectWrapper.h"

namespace {

class SceneObjectWrapperTest : public WorldTest {
protected:
    SceneObject& outer = SceneObject::Make("Outer");
    SceneObject& root = SceneObject::Make("Root", &outer);
    UISceneObjectWrapper wrapper{&root};
};

TEST_F(SceneObjectWrapperTest, SizesInTheWorldAllowForTheParents) {
    outer.SetScale({2, 4, 1});
    wrapper.SetScale({2, 2, 2}, Space::World);
    EXPECT_EQ(root.Scale(), Vec3(1, 0.5f, 2));
    EXPECT_EQ(wrapper.GetScale(Space::World), Vec3(2, 2, 2));
    wrapper.SetScale(0);
    wrapper.SetScale({1, 0, 1}, Space::Self);
    EXPECT_EQ(root.Scale(), Vec3(1, 0.5f, 2));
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
    EXPECT_EQ(wrapper.TryGetItem<Button>("Ok"), nullptr);
    EXPECT_EQ(wrapper.GetItem<Button>("Ok"), nullptr);
    EXPECT_EQ(Errors(), "GetItem failed, window controller name : Root,  key = Ok");
    EXPECT_EQ(wrapper.GetItem<Button>(), nullptr);
    EXPECT_NE(Errors().find("Component type:Button"), std::string::npos);

    root.Destroy();
    wrapper.SetActive(true);
    wrapper.SetPosition({1, 2}, Space::World);
    EXPECT_EQ(wrapper.GetPosition(Space::World), Vec3());
    EXPECT_EQ(wrapper.TryGetItem(""), nullptr);
}

}  // namespace
