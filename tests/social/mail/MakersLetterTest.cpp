/*
 * Checks a letter that the makers put on the server, from its entry in config/mails.json to the
 * place in a room that it opens. The fixture starts a second small server for pictures, begins
 * with no letters and brings the player home. The test then writes a letter, fetches the list,
 * looks at the window and claims the present.
 */
#include <fmt/format.h>

#include <algorithm>
#include <fstream>

#include "engine/data/Preferences.h"
#include "engine/draw/Label.h"
#include "engine/draw/Texture.h"
#include "engine/ui/Image.h"
#include "home/formats/RoomRows.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "home/rooms/Room.h"
#include "home/rooms/RoomManager.h"
#include "home/rooms/RoomNode.h"
#include "home/tables/HomeDataConfigManager.h"
#include "social/mail/MailModel.h"
#include "support/OnlineGame.h"
#include "ui/UIManager.h"

namespace {

// The makers have written to a player, who is at home. Their pictures lie on the web.
class MakersLetterTest : public OnlineGameTest {
protected:
    MakersLetterTest() {
        // The address is set before the player comes in. Names such as sun.png in a letter are
        // looked up below it.
        server->filesAddress = pictures_.Address("/");
        pictures_.Open();
        Write("{}");
        Preferences::Open(server->Folder() / "device");
        Preferences::SetInt("GDPR", 1);
        TapPlay();
        EXPECT_TRUE(Comes([] { return UIMainGroupController::Instance(); }));
        Play(2);
    }

    void Write(const std::string& letters) const {
        // Replaces the whole file. What is written here is found by the next RequestMailList,
        // without a new start of the server.
        std::ofstream(server->Folder() / "config/mails.json") << letters;
    }
    static UIWindow* Window() { return UIManager::Instance().GetOpenedWindowByPath(UINameConst::Mail); }
    static const SceneObject& Find(const std::string& path) {
        return *Window()->Owner().Find("Root/MailItem/" + path);
    }

private:
    // Any path gets the same picture of 4 by 2 pixels, 32 bytes in all. The test knows it by this
    // size.
    LocalServer pictures_{0, [](const WebRequest& request) {
                              const Pixels picture{4, 2, std::vector<std::uint8_t>(32, 200)};
                              return request.Answer(200, picture.ToPng());
                          }};
};

TEST_F(MakersLetterTest, CanOpenAPlaceInARoomAndShowsItsOwnPicture) {
    Room& room = *RoomManager::Instance().CurrentInRoom();
    const auto places = HomeDataConfigManager::Instance().GetRoomNodesByRes(room.ResId());
    // Only a place that is still locked can show that the letter opens it.
    const auto place = std::ranges::find_if(places, [&](const TableRoom_Node* node) {
        return room.Data().GetNodeStatus(node->id) == RoomNode::Status::Lock;
    });
    ASSERT_NE(place, places.end());
    const int id = (*place)->id;
    // The keys are places and the values their rooms; doubled braces are fmt's way to write a
    // single one. Place 5 is in a room that isn't open, to see what becomes of it beside a good
    // one.
    Write(fmt::format(
        R"({{"a": {{"title": "A corner", "picture": "sun.png", "places": {{"{}": {}, "5": 3}}}}}})", id,
        room.Id()));
    MailModel::Instance().RequestMailList();
    ASSERT_TRUE(Comes([] { return MailModel::Instance().HasUnReadMail(); }));
    UIManager::Instance().OpenWindow(UINameConst::Mail);
    // The picture comes from the web later than the window. At its native size the image measures
    // 4 by 2 as soon as the right one is there.
    EXPECT_TRUE(Comes([] {
        auto* picture = Find("LeftGroup/IconBg/Image").Get<Image>();
        picture->SetNativeSize();
        return picture->Bounds().Size() == Vec2{4, 2};
    }));
    const SceneObject& present = Find("RightGroup/RewardUI/RewardItem1");
    EXPECT_EQ(present.GetAt<Image>("PropsIcon")->sprite,
              RoomManager::Instance().GetNodeIcon4Chest(room.Id(), id));
    // A place isn't counted, so there is no number beside its icon.
    EXPECT_EQ(present.GetAt<Label>("PropsCount")->text, "");

    Window()->SimulateButtonClick("Root/MailItem/RightGroup/ButtonClaim");
    EXPECT_TRUE(Comes([] { return !Window(); }));
    EXPECT_EQ(room.Data().GetNodeStatus(id), RoomNode::Status::Unlock);
    // The place that can't be opened is reported and skipped; it stops neither the other one nor
    // the claim.
    EXPECT_EQ(Errors(), "place 5 is in room 3, which isn't open");
}

}  // namespace
