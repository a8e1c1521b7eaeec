#include "util/CameraManager.h"

#include "engine/draw/DrawnStage.h"
#include "engine/draw/Texture.h"
#include "engine/ui/Image.h"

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

}  // namespace
