#include "util/CameraManager.h"

#include "engine/draw/DrawnStage.h"
#include "engine/draw/Texture.h"
#include "engine/ui/Image.h"
#include "util/spare/CameraTextureVisitor.h"
#include "util/spare/QualityMgr.h"
#include "util/spare/RenderTextureFactory.h"

namespace {

class CameraManagerTest : public DrawnStage {};

TEST_F(CameraManagerTest, TheRoomsPictureIsHalfAsLargeAndShowsNoWindows) {
    camera->sees = {"Default"};
    auto& windows = SceneObject::Make("Windows").Add<Camera>();
    windows.sees = {"UI"};
    windows.depth = 1;
    Place("Room", {0, 0, width, height}).Add<Image>().colour = Colour::Hex(0x00ff00);
    SceneObject& window = Place("Window", {0, 0, width, height});
    window.Add<Image>().colour = Colour::Hex(0xff0000);
    window.layer = Layers::Number("UI");

    CameraManager::SaveRoom2Tex();
    ASSERT_TRUE(CameraManager::BGTexture);
    const Pixels room = CameraManager::BGTexture->Read();
    EXPECT_EQ(room.width, width / 2);
    EXPECT_EQ(room.height, height / 2);
    EXPECT_EQ(room.rgba[0], 0);
    EXPECT_EQ(room.rgba[1], 255);
}

TEST_F(CameraManagerTest, ACopyIsMadeOncePerRequest) {
    auto& visitor = camera->Owner().Add<CameraTextureVisitor>();
    visitor.RT = std::make_shared<RenderTexture>(RenderTexture{.width = 20, .height = 10});
    visitor.LateFrame();
    EXPECT_FALSE(visitor.RT->picture) << "nobody has asked";
    visitor.SetCopyRTOnce(true);
    visitor.LateFrame();
    ASSERT_TRUE(visitor.RT->picture);
    EXPECT_EQ(visitor.RT->picture->Width(), 20);
    EXPECT_FALSE(visitor.CopyRTOnce());
}

TEST_F(CameraManagerTest, AWeakDeviceDrawsLessInTheShapeOfItsScreen) {
    QualityMgr quality;
    quality.SetDesignContentScale(956, 538);
    EXPECT_EQ(quality.ScaleWidth(), 0) << "the screen is smaller already";
    quality.SetDesignContentScale(100, 20);
    EXPECT_EQ(quality.ScaleWidth(), 101);
    EXPECT_EQ(quality.ScaleHeight(), 50);
    quality.SetDesignContentScale(100, 20);
    EXPECT_EQ(quality.ScaleWidth(), 100);
}

}  // namespace
