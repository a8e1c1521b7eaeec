/*
 * Takes a picture of the mail window for each of four rooms that has letters, in a game that has
 * come home. LookAround sends the letters, opens the window, takes the picture and then claims
 * everything before it goes on to the next room.
 */
#include <gtest/gtest.h>

#include "home/tables/HomeDataConfigManager.h"
#include "social/mail/MailModel.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "support/Gallery.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

// A letter of each room. The first room's are three.
Routine LookAround() {
    // In the language before he has got them, too.
    StorageManager::Instance().GetStorage<StorageMain>()->InventoryData.ReceivedRoomLetter.Clear();
    for (const int room : {4001, 4002, 4003, 4004}) {
        const auto rows = HomeDataConfigManager::Instance().GetRoomNodesRewards(room);
        // Such a room has nothing to show, and rows.back() below needs at least one row.
        if (rows.empty()) continue;
        if (room == 4001)
            MailModel::Instance().SendRoomNodeRewardMail(rows);
        else
            MailModel::Instance().SendRoomNodeRewardMail({rows.back()});
        UIWindow* window = UIManager::Instance().OpenWindow(UINameConst::Mail);
        co_await RealSeconds(1);
        Gallery::Take("mail " + std::to_string(room));
        // Each tap claims the letter shown and brings up the next. None may be left, or the next
        // room's picture could show an old one.
        while (MailModel::Instance().HasUnReadMail()) {
            window->SimulateButtonClick("Root/MailItem/RightGroup/ButtonClaim");
            co_await RealSeconds(1);
        }
    }
}

TEST(MailPictures, AreTaken) { Gallery::Visit(Gallery::WayHome, LookAround); }

}  // namespace
