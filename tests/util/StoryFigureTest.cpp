#include "engine/draw/Figure.h"
#include "support/World.h"
#include "util/CommonUtils.h"

namespace {

class StoryFigureTest : public WorldTest {
protected:
    StoryFigureTest() { templates["Prefabs/StorySpine/Nora"] = R"({"Figure": {}})"; }

    SceneObject& window = Record("Window");
    Component& host = *window.Get<Recorder>();
};

TEST_F(StoryFigureTest, BeginsWhenTheFrameEnds) {
    const Figure* figure = CommonUtils::LoadSpineData("Nora", "wave", window, true, host);
    ASSERT_TRUE(figure);
    EXPECT_EQ(figure->Owner().Path(), "Window/Nora");
    EXPECT_EQ(figure->Owner().Scale().x, -1);
    EXPECT_FALSE(figure->On(1));
    Frame();
    ASSERT_TRUE(figure->On(1));
    EXPECT_EQ(figure->On(1)->animation, "wave");
    EXPECT_TRUE(figure->On(1)->loops);
}

TEST_F(StoryFigureTest, InAHiddenWindowItBeginsWhenThatIsShown) {
    window.SetActive(false);
    const Figure* figure = CommonUtils::LoadSpineData("Nora", "wave", window, false, host);
    window.SetActive(true);
    ASSERT_TRUE(figure && figure->On(0));
    EXPECT_EQ(figure->On(0)->animation, "wave");
}

TEST_F(StoryFigureTest, MissingOnesAreNoErrorYet) {
    EXPECT_FALSE(CommonUtils::LoadSpineData("Nobody", "wave", window, false, host));
    EXPECT_EQ(window.ChildCount(), 0u);
}

}  // namespace
