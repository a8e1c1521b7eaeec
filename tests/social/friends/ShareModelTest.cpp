/*
 * Checks what the game hands on when a player shares something: links with their words, pictures
 * that are uploaded first, and pictures kept on the device. The network of the fixture writes each
 * line meant for the messenger into heard_. Told then waits for the notice, closes it and gives
 * that line back, so each share is followed by one call of Told.
 */
#include "social/friends/ShareModel.h"

#include <gmock/gmock.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "assets/FilePathTools.h"
#include "engine/draw/Texture.h"
#include "social/friends/spare/ShareUtils.h"
#include "support/OnlineGame.h"
#include "support/OwnNetwork.h"
#include "ui/UIManager.h"
#include "ui/popups/NoticeController.h"

namespace {

using testing::AllOf;
using testing::HasSubstr;

// Somebody who tells others of the game. The messenger hears it first, and has no time; so he can paste it.
class ShareModelTest : public OnlineGameTest {
protected:
    // What the messenger was given last. A notice has said where the words are now.
    std::string Told() {
        EXPECT_TRUE(Comes([] { return NoticeController::IsOpen(); }));
        UIManager::Instance().CloseWindow(UINameConst::UINotice, true);
        Play(0.5f);
        // Emptied as it is read, so that the next share can't pass with the words of this one. An
        // empty result means that the messenger was given nothing.
        return std::exchange(heard_, {});
    }
    static ShareModel& Share() { return ShareModel::Instance(); }

private:
    // Declared before network_ and so destroyed after it, as the network's callback writes here.
    std::string heard_;
    OwnNetwork network_{[this](const std::string& line) { heard_ = line; }};
};

TEST_F(ShareModelTest, EachLinkSaysWhatItIsAbout) {
    Share().MessagerInvite();
    EXPECT_THAT(Told(), HasSubstr("/landing_page/invite?locale=en&invite_code=0"));
    // In the link the name has to be escaped, or its & would begin a new parameter. The words
    // beside it stay as they are.
    Share().ShareAchievement("Tea & cake");
    EXPECT_THAT(Told(),
                AllOf(HasSubstr("/achivements?locale=en&name=Tea%20%26%20cake"), HasSubstr("Tea & cake")));
    Share().ShareGalleryCard(7);
    EXPECT_THAT(Told(), HasSubstr("/gallery_share?locale=en&id=7"));
    Share().ShareRestaurant(3);
    EXPECT_THAT(Told(), HasSubstr("/share?locale=en&map=map3"));
}

TEST_F(ShareModelTest, APictureGoesToTheServerFirst) {
    TapPlay();  // Only players may leave something there.
    ASSERT_TRUE(Comes(IsAtHome)) << Place();
    // 8 by 8 pixels of four bytes make the 256.
    const std::string jpeg = Pixels{8, 8, std::vector<std::uint8_t>(256, 200)}.ToJpeg(90);
    Share().UploadImageAndShare(jpeg, "gallery_share", "Sofa", "My sofa");
    EXPECT_THAT(Told(), AllOf(HasSubstr("&name=Sofa&imgUrl="), HasSubstr("uploads"), HasSubstr("My sofa")));
    // Without the server the upload fails. The notice still comes, but no link goes out.
    server.reset();
    Share().UploadImageAndShare(jpeg, "gallery_share", "Sofa", "My sofa");
    EXPECT_EQ(Told(), "") << "there is nothing to look at";
    EXPECT_THROW(Share().UploadImageAndShare("", "gallery_share", "Sofa", ""), std::invalid_argument);
}

// With the game's name in its lower right corner, in a folder of his.
TEST_F(ShareModelTest, APictureIsKeptAndSigned) {
    ShareUtils::ShareImg({400, 300, std::vector<std::uint8_t>(400 * 300 * 4, 200)}, "My sofa");
    EXPECT_EQ(Told(), "");
    // The files run together into one stream, so this reads a picture only while the folder holds
    // a single one.
    std::stringstream file;
    for (const auto& entry :
         std::filesystem::directory_iterator(FilePathTools::persistentDataPath_Platform() + "/Share"))
        file << std::ifstream(entry.path()).rdbuf();
    const auto picture = Texture::Decode(file.str());
    ASSERT_TRUE(picture);
    const Pixels pixels = picture->Read();
    // Looks for a red value more than 30 away from the plain 200 in a field of 100 by 40; smaller
    // changes don't count as a sign. The corner at 290, 250 reaches to 389, 289, within the 400 by
    // 300.
    const auto isSigned = [&](int left, int top) {
        for (int y = top; y < top + 40; ++y)
            for (int x = left; x < left + 100; ++x)
                if (std::abs(pixels.rgba[std::size_t(y * 400 + x) * 4] - 200) > 30) return true;
        return false;
    };
    EXPECT_TRUE(isSigned(290, 250));
    EXPECT_FALSE(isSigned(0, 0) || isSigned(290, 0) || isSigned(0, 250));
}

}  // namespace
