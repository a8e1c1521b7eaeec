/*
 * Draws small scenes and checks what the picture helpers make of them: the room's picture,
 * photographs in several formats, files, copies and finger hits. Most tests place coloured
 * rectangles and then read pixels back, so the colours tell which object or source was really
 * drawn. The last two fit the frame rate and the drawn size to the device, and there the expected
 * values partly come from the machine that runs the test.
 */
#include "util/CameraManager.h"

#include <unistd.h>

#include <filesystem>

#include "engine/draw/DrawnStage.h"
#include "engine/draw/Texture.h"
#include "engine/system/Machine.h"
#include "engine/system/Program.h"
#include "engine/ui/Image.h"
#include "game/start/QualitySubSystem.h"
#include "game/start/spare/QualityMgr.h"
#include "network/TavikUtils.h"
#include "support/Global.h"
#include "util/CommonUtils.h"
#include "util/spare/CameraTextureVisitor.h"
#include "util/spare/ColorUtils.h"
#include "util/spare/GameplayInfoManager.h"
#include "util/spare/PhotoGrapher.h"
#include "util/spare/RenderTextureFactory.h"

namespace {

class CameraManagerTest : public DrawnStage {};

TEST_F(CameraManagerTest, TheRoomsPictureIsHalfAsLargeAndShowsNoWindows) {
    // Each camera sees one layer. The red window covers the whole stage but lies in UI, so if the
    // picture took in the second camera's view, it would be red instead of green.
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

// The window's picture as the bytes of a file, whose beginning says what it is.
TEST_F(CameraManagerTest, APhotographComesInEachForm) {
    Place("Wall", {0, 0, width, height}).Add<Image>().colour = Colour::Hex(0xff8000);
    using enum PhotoGraphBuilder::ImageFormat;
    PhotoGraphBuilder builder(nullptr, TGA);
    EXPECT_EQ(builder.CamCapture(), "") << "nobody looks";
    builder.SetCamera(camera);
    const std::string plain = builder.CamCapture();
    // An uncompressed picture: 18 bytes of header, then four for each pixel.
    ASSERT_EQ(plain.size(), 18u + width * height * 4);
    // These ten bytes are the last six of the header and the first pixel, whose ff8000 is stored
    // as blue, green, red and alpha. The length is given because the text contains zeros, at which
    // it would otherwise end.
    EXPECT_EQ(plain.substr(12, 10), std::string("\xC8\0\x64\0\x20\x28\0\x80\xFF\xFF", 10));
    for (const auto& [format, beginning] : {std::pair{PNG, "\x89PNG"}, {JPG, "\xFF\xD8\xFF"}}) {
        builder.SetImageFormat(format);
        const std::string file = builder.CamCapture();
        EXPECT_TRUE(file.starts_with(beginning));
        const auto picture = Texture::Decode(file);
        ASSERT_TRUE(picture);
        EXPECT_EQ(picture->Width(), width);
        // JPG loses a little, so green may differ slightly from the 0x80 of the wall.
        EXPECT_NEAR(picture->Read().rgba[1], 0x80, 3);
    }
    // Without a format a PhotoGrapher delivers JPG.
    EXPECT_TRUE(PhotoGrapher(camera).CamCapture().starts_with("\xFF\xD8\xFF"));
}

TEST_F(CameraManagerTest, APictureIsKeptInAFileAndShownFromThere) {
    // The process number keeps test runs at the same time out of each other's folder.
    const std::filesystem::path folder = testing::TempDir() + "pictures" + std::to_string(getpid());
    auto& wall = Place("Wall", {0, 0, width, height}).Add<Image>();
    wall.colour = Colour::Hex(0x00ff00);
    RenderTexture seen{.width = 20, .height = 10};
    EXPECT_FALSE(ColorUtils::SaveRenderTextureToPNG(seen, folder / "new", "room")) << "nothing is drawn yet";
    seen.Take(*camera);
    // The folder "new" isn't made by the test; saving has to create it.
    EXPECT_TRUE(ColorUtils::SaveRenderTextureToPNG(seen, folder / "new", "room"));
    // Takes the green away from the wall, so that the green found below can only come from the
    // loaded file.
    wall.colour = {};
    EXPECT_TRUE(ColorUtils::SetRawImageTexture2D(folder / "new/room.png", wall));
    Draw();
    EXPECT_EQ(At(width / 2, height / 2), "00ff00");
    EXPECT_FALSE(ColorUtils::SetImageTexture2D(folder / "lost.png", wall));
    remove_all(folder);
}

TEST_F(CameraManagerTest, ARewardHasItsPictureInTheCommonAtlas) {
    MakeAtlas(
        "UICommonAtlas", 4, [](int, int) { return Colour(); },
        R"("coin": {"page": 0, "rect": [0, 0, 4, 4], "size": [4, 4]})");
    files["Settings/AtlasConfigController"] = "{}";
    // The picture is asked for by its name alone, so it is the atlas entry "coin" that answers.
    EXPECT_TRUE(CommonUtils::GetRewardImage("coin"));
}

TEST_F(CameraManagerTest, ABlackPictureIsNoticed) {
    // True means that the picture is black, as it is while nothing has been placed. A dark red in
    // a quarter of the stage is enough to make it false.
    EXPECT_TRUE(QualitySubSystem::Check());
    Place("Lamp", {0, 0, width / 2, height / 2}).Add<Image>().colour = Colour::Hex(0x400000);
    EXPECT_FALSE(QualitySubSystem::Check());
    EXPECT_EQ(CameraManager::UICamera(), camera);
    EXPECT_FALSE(TavikUtils::isPadSize());
    // Both directions agree only if one dot is one pixel.
    EXPECT_EQ(CommonUtils::Px2Dp(48), CommonUtils::Dp2Px(48)) << "desktops have no finer screens";
}

TEST_F(CameraManagerTest, AFingerTellsWhatItBelongsTo) {
    Global<GameplayInfoManager> infos;
    SceneObject& chair = Place("Chair", {0, 0, 50, 50});
    // The finger hits the cushion, since the chair itself has no image, but only the chair is
    // registered. The answer must therefore be found by climbing from child to parent.
    SceneObject& cushion = Place("Cushion", {10, 10, 20, 20}, &chair);
    cushion.Add<Image>();
    cushion.layer = Layers::Number("UI");
    infos.Register(chair, {7, GameInfoType::MatNode});
    Draw();
    const auto ask = [&](Vec2 at, unsigned layers, int deep) {
        const auto info = infos.QueryByRaycast(at, layers, deep);
        return info ? info->id : 0;
    };
    // The depth counts the object that was hit: 2 reaches from the cushion to the chair, 1 ends at
    // the cushion. The mask has one bit per layer; 1 leaves out UI, where the cushion lies.
    EXPECT_EQ(ask({20, 20}, ~0u, 2), 7);
    EXPECT_EQ(ask({20, 20}, ~0u, 1), 0) << "not so far up";
    EXPECT_EQ(ask({20, 20}, 1, 2), 0) << "another layer";
    EXPECT_EQ(ask({90, 90}, ~0u, 2), 0);
}

TEST_F(CameraManagerTest, ACopyIsMadeOncePerRequest) {
    auto& visitor = camera->Owner().Add<CameraTextureVisitor>();
    visitor.RT = std::make_shared<RenderTexture>(RenderTexture{.width = 20, .height = 10});
    visitor.LateFrame();
    EXPECT_FALSE(visitor.RT->picture) << "nobody has asked";
    // The request holds for a single copy: LateFrame takes the picture and clears the flag again.
    visitor.SetCopyRTOnce(true);
    visitor.LateFrame();
    ASSERT_TRUE(visitor.RT->picture);
    EXPECT_EQ(visitor.RT->picture->Width(), 20);
    EXPECT_FALSE(visitor.CopyRTOnce());

    // Adding it again returns the one that is already there instead of a second.
    EXPECT_EQ(&PostProcessingUtils::AddPostProcessing<CameraTextureVisitor>(*camera), &visitor);
    PostProcessingUtils::RemovePostProcessing<CameraTextureVisitor>(*camera);
    EXPECT_FALSE(camera->Owner().Get<CameraTextureVisitor>());
}

// What this machine gets depends on how strong it is.
TEST_F(CameraManagerTest, AllWhoFitTheGameToTheDeviceAgree) {
    Global<RenderTextureFactory> pictures;
    Global<QualitySubSystem> quality;
    quality.ApplyLevel(QualitySubSystem::QualityLevel::High);
    EXPECT_EQ(Program::TargetFrameRate(), 40);
    EXPECT_EQ(pictures.AntiAliasing(), 1);

    // The test can't know how strong its machine is, so it works out the level as the game does
    // and derives the other expectations from it.
    const auto level = QualitySubSystem::LevelFor(Machine::ProcessorMegahertz(), Machine::MemoryMegabytes());
    const bool isWeak = level == QualitySubSystem::QualityLevel::Medium;
    SceneObject::Make("Scene").Add<QualityManager>();
    EXPECT_EQ(QualityManager::IsLowPowerDevice(), isWeak);
    EXPECT_EQ(Program::TargetFrameRate(), isWeak ? 30 : 60);
    SceneObject::Make("Scene").Add<QualityMgr>();
    // QualityManager has taken effect as soon as it is added; QualityMgr gets a frame of no length
    // before its flag is read.
    Program::Frame(0);
    EXPECT_EQ(QualityMgr::IsSDTexture, isWeak);
}

TEST_F(CameraManagerTest, AWeakDeviceDrawsLessInTheShapeOfItsScreen) {
    QualityMgr quality;
    quality.SetDesignContentScale(956, 538);
    EXPECT_EQ(quality.ScaleWidth(), 0) << "the screen is smaller already";
    quality.SetDesignContentScale(100, 20);
    // The height of 20 that was asked for becomes 50, because it follows from the width and the
    // shape of the screen. The width comes out one higher at first, and the same request gives
    // exactly 100 the second time, so the result also depends on the call before.
    EXPECT_EQ(quality.ScaleWidth(), 101);
    EXPECT_EQ(quality.ScaleHeight(), 50);
    quality.SetDesignContentScale(100, 20);
    EXPECT_EQ(quality.ScaleWidth(), 100);
}

}  // namespace
