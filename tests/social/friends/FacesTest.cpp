/*
 * Checks how friends' faces are fetched from the web and shown, against a small local server that
 * paints a picture for each request. One test looks at the drawn stage, where a row shows two
 * friends in quick succession; the other asks for faces by id and writes the answers down as text.
 * Both tell the pictures apart by colour.
 */
#include <unistd.h>

#include <utility>

#include "engine/draw/DrawnStage.h"
#include "engine/draw/Texture.h"
#include "engine/system/Http.h"
#include "engine/system/Program.h"
#include "engine/ui/Image.h"
#include "gameserver/LocalServer.h"
#include "social/friends/FriendHeadController.h"
#include "social/friends/spare/FacebookPicMgr.h"

namespace {

// A server with faces of one colour each.
class FacesTest : public DrawnStage {
protected:
    FacesTest() {
        Program::SetFolders(folder_, {});
        faces.Open();
    }
    // Http is closed while the local server still lives, since members are destroyed only after
    // this body, and before the folder is removed.
    ~FacesTest() override {
        Http::Close();
        std::filesystem::remove_all(folder_);
    }
    // The colour in the middle of the picture.
    std::string Seen() {
        Draw();
        return At(50, 50);
    }

    // Whatever the path, the answer is 8 by 8 pixels. Blue is full in all of them, so /red.png is
    // really ff00ff and any other 0000ff.
    LocalServer faces{0, [](const WebRequest& request) {
                          Pixels picture{8, 8, {}};
                          for (int i = 0; i < 64; ++i)
                              picture.rgba.insert(
                                  picture.rgba.end(),
                                  {std::uint8_t(request.path == "/red.png" ? 255 : 0), 0, 255, 255});
                          return request.Answer(200, picture.ToPng());
                      }};

private:
    const std::filesystem::path folder_ =
        std::filesystem::temp_directory_path() / ("faces" + std::to_string(getpid()));
};

// A row is used again for the next friend, before the first one's face is here.
TEST_F(FacesTest, AreRoundAndBelongToWhoeverIsShown) {
    SceneObject& head = Place("Head", {10, 10, 80, 80});
    Place("Image", {10, 10, 80, 80}, &head).Add<Image>();
    auto& face = head.Add<FriendHeadController>();
    face.Show(faces.Address("/red.png"));
    face.Show(faces.Address("/blue.png"));
    EXPECT_TRUE(Comes([this] { return Seen() == "0000ff"; }));
    // This point is inside the square but outside the circle: 38 off the centre in both directions
    // makes about 54, more than the radius of 40.
    EXPECT_EQ(At(12, 12), "000000");
    Settles();
    EXPECT_EQ(Seen(), "0000ff") << "the first face has come as well";
}

// Also those whom nobody has introduced to him.
TEST_F(FacesTest, EveryMemberHasOneByHisNumber) {
    files["Settings/ConfigurationController"] = R"({"fbAvatarUrl": ")" + faces.Address("/{0}.png") + "\"}";
    std::string told;
    const auto ask = [&](const std::string& id) {
        FacebookPicMgr::Instance().GetFacebookPic(id, [&](const auto& who, const auto& face) {
            told += who + (face && face->Read().rgba[0] == 255 ? " red; " : " none; ");
        });
    };
    // Neither id leads to a picture, and both are answered before GetFacebookPic returns: told is
    // read below without waiting.
    ask("");
    ask("0");
    EXPECT_EQ(std::exchange(told, {}), " none; 0 none; ");
    ask("red");
    EXPECT_TRUE(Comes([&] { return !told.empty(); }));
    ask("red");  // He is known now.
    EXPECT_EQ(told, "red red; red red; ");
}

}  // namespace
