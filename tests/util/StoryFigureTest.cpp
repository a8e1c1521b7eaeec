/*
 * Tests how CommonUtils loads a figure from its template into a window and puts it in a pose. The
 * fixture supplies one figure with two poses of different lengths, and PoseOf reads the current
 * one from the Animator next to the Figure.
 */
#include "engine/draw/Figure.h"
#include "engine/time/Animator.h"
#include "support/World.h"
#include "util/CommonUtils.h"

namespace {

class StoryFigureTest : public WorldTest {
protected:
    StoryFigureTest() {
        files["Prefabs/StorySpine/Nora"] =
            R"({"states": {"idle": {"length": 1}, "wave": {"length": 2}}, "Figure": {}})";
    }
    static std::string PoseOf(const Figure* figure) {
        return figure ? figure->Owner().Get<Animator>()->Current() : "nobody";
    }

    SceneObject& window = SceneObject::Make("Window");
};

TEST_F(StoryFigureTest, StandsInItsPoseFromTheFirstFrameOn) {
    // No frame runs before the check, so the pose must be set while loading. The last argument
    // mirrors the figure, which shows as a width of -1.
    const Figure* figure = CommonUtils::LoadSpineData("Nora", "wave", window, true);
    EXPECT_EQ(PoseOf(figure), "wave");
    EXPECT_EQ(figure->Owner().Path(), "Window/Nora");
    EXPECT_EQ(figure->Owner().Scale().x, -1);
}

TEST_F(StoryFigureTest, KeepsItsPoseWhileItIsHidden) {
    // The figure is loaded while its window is hidden; neither that nor hiding it later may put it
    // back to "idle".
    window.SetActive(false);
    Figure* figure = CommonUtils::LoadSpineData("Nora", "wave", window, false);
    window.SetActive(true);
    EXPECT_EQ(PoseOf(figure), "wave");
    window.SetActive(false);
    window.SetActive(true);
    EXPECT_EQ(PoseOf(figure), "wave");
    CommonUtils::ResetSpineAnim(&figure->Owner(), 0.5f);
    // Half a second into "wave", which lasts 2, is a quarter of it.
    EXPECT_FLOAT_EQ(figure->Owner().Get<Animator>()->Done(), 0.25f);
}

TEST_F(StoryFigureTest, WhoeverIsMissingIsReported) {
    EXPECT_FALSE(CommonUtils::LoadSpineData("Nobody", "wave", window, false));
    EXPECT_EQ(window.ChildCount(), 0u);
    EXPECT_EQ(Errors(), "there is no template Prefabs/StorySpine/Nobody");
    // An unknown pose is reported with the path of the figure, so the figure was already placed in
    // the window by then.
    CommonUtils::LoadSpineData("Nora", "fly", window, false);
    EXPECT_EQ(Errors(), "Window/Nora doesn't know the pose \"fly\"");
}

}  // namespace
