/*
 * Checks what changes with the size of the window: which layout is chosen, how much a camera sees,
 * how lengths and positions convert, and what is switched off out of sight. Where the size matters
 * it is set through the renderer first, and what depends on it is read or built afterwards.
 */
#include <gtest/gtest.h>

#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/objects/Template.h"
#include "engine/ui/UIRect.h"
#include "home/view/spare/RoomView.h"
#include "support/World.h"
#include "ui/Global.h"
#include "ui/widgets/spare/DisplayMetricsUtil.h"
#include "util/CommonUtils.h"

namespace {

// What depends on the shape of the player's window, or on what of the world it shows.
class ScreenShapeTest : public WorldTest {
protected:
    // The size outlives a test, so the usual one is put back for those that follow.
    ~ScreenShapeTest() override { Resize(1365, 768); }
    static void Resize(int width, int height) { Renderer::Choose(Renderer::Target::Nothing, width, height); }
};

TEST_F(ScreenShapeTest, EachShapeHasItsOwn) {
    files["Scene"] = R"({"children": [
        {"name": "Camera", "Camera": {"size": 10}, "AdaptiveScreen": {"sceneCameras": "Camera"}},
        {"name": "Wide"}, {"name": "Pad"}]})";
    // At the same width the camera's size grows with the height: 10.002 x 2400 / 1920 is about
    // 12.503. IsPad doesn't settle the layout alone, as the first row is a pad and still gets
    // Wide.
    const struct {
        int width, height;
        bool isPad, isWide;
        const char* fitting;
        float sees;
    } cases[] = {
        {1365, 768, true, false, "Wide", 10},       {1024, 768, true, true, "Pad", 10},
        {1536, 2048, true, true, "Pad", 10},        {1600, 2560, true, true, "Pad", 10},
        {1080, 1920, false, true, "Wide", 10.002f}, {1080, 2400, false, true, "Wide", 12.503f},
    };
    for (const auto& [width, height, isPad, isWide, fitting, sees] : cases) {
        SCOPED_TRACE(testing::Message() << width << " x " << height);
        Resize(width, height);
        EXPECT_EQ(CommonUtils::IsPad(), isPad);
        EXPECT_EQ(CommonUtils::IsWideScreenDevice(), isWide);
        SceneObject& scene = *Templates::Create("Scene");
        EXPECT_EQ(Global::GetParObjByPlatform(scene, "Pad", "Wide")->name, fitting);
        EXPECT_NE(scene.Find("Pad")->IsActive(), scene.Find("Wide")->IsActive());
        Frame(0.1);
        EXPECT_NEAR(scene.GetAt<Camera>("Camera")->size, sees, 0.001f);
        scene.Destroy();
    }
}

TEST_F(ScreenShapeTest, LengthsGoThereAndBack) {
    // The way back gives one less than the pixels, but not below 0: 100 turns into 99, 1 into 0,
    // and 0 stays.
    const struct {
        float units;
        int pixels, back;
    } cases[] = {{0, 0, 0}, {100, 100, 99}, {99.6f, 100, 99}, {1, 1, 0}};
    for (const auto& [units, pixels, back] : cases) {
        EXPECT_EQ(DisplayMetricsUtil::DpToPixel(units), pixels);
        EXPECT_EQ(DisplayMetricsUtil::PixelToDp(float(pixels)), back);
    }
}

TEST_F(ScreenShapeTest, ARoomMayLeaveThePartBelowItToOthers) {
    Resize(1000, 500);
    RoomView& view = RoomView::Instance();
    EXPECT_EQ(view.GetNormalizedPosition(1000, 500), Vec2(1, 1));
    EXPECT_EQ(view.GetNormalizedViewportRect().Size(), Vec2(1, 1));
    // The room now has the upper 400 of 500 pixels. So height 300 lies at (300 - 100) / 400 = 0.5,
    // and height 100 at 0.
    view.RoomViewHeight = 0.8f;
    EXPECT_EQ(view.GetNormalizedPosition(500, 300), Vec2(0.5f, 0.5f));
    EXPECT_EQ(view.GetNormalizedPosition(0, 100), Vec2(0, 0));
    EXPECT_NEAR(view.GetNormalizedViewportRect().y, 0.2f, 1e-5f);
    EXPECT_EQ(view.GetBluePrintNormalizedViewportRect().Size(), Vec2(1, 1)) << "plans take all of it";
    // The view is shared, so later tests would get the smaller room.
    view.RoomViewHeight = 1;
}

TEST_F(ScreenShapeTest, WhatIsCostlyIsThereOnlyWhileItIsSeen) {
    Resize(1000, 500);
    files["Scene"] = R"({"children": [{"name": "Camera", "Camera": {"size": 10}},
        {"name": "Thing", "size": [100, 100], "UIRenderVisible": {}, "children": [{"name": "RenderNode"}]}]})";
    const SceneObject& scene = *Templates::Create("Scene");
    SceneObject& thing = *scene.Find("Thing");
    const auto isThere = [&](Vec3 place) {
        thing.SetPosition(place);
        Frame(0.1);
        return thing.Find("RenderNode")->IsActive();
    };
    EXPECT_TRUE(isThere({}));
    EXPECT_FALSE(isThere({500, 0, 0}));
    thing.Call("ForceActive");
    EXPECT_TRUE(isThere({500, 0, 0}));
    // 50 frames of 0.1 make 5 seconds, by which time the forcing has ended and the place decides
    // again.
    for (int i = 0; i < 50; ++i) Frame(0.1);
    EXPECT_FALSE(isThere({500, 0, 0})) << "only for some seconds";
    EXPECT_TRUE(isThere({}));
}

}  // namespace
