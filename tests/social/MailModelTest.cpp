/*
 * Letters with the rewards of room nodes are sent and taken here, and the tests compare what the
 * player owns before and after. SendRoomNodeRewardMail hands the rows to the mail model, and
 * TakeRoomLetters pays them out and files them in the inventory. What was reported is read from
 * the events that still wait in BIManager, so no server has to receive them.
 */
#include "social/MailModel.h"

#include <set>

#include "deco/inventory/InventorySubSystem.h"
#include "game/scenes/SceneFsm.h"
#include "home/formats/RoomRows.h"
#include "home/tables/HomeDataConfigManager.h"
#include "network/BIManager.h"
#include "protocol/bi.pb.h"
#include "protocol/rovanti_bi.pb.h"
#include "storage/resources/UserData.h"
#include "support/Game.h"
#include "support/Saves.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

class MailModelTest : public GameTest {
protected:
    static void SetUpTestSuite() { NameServer(); }
    MailModelTest() {
        // The body of a test begins when the title is the current scene.
        EXPECT_TRUE(Comes([] { return SceneFsm::Instance().GetCurrSceneType() == SceneType::Login; }));
    }

    // The letters that the makers have heard of, by what they have brought.
    static std::set<std::string> Reported() {
        // A set holds no doubles, so a letter that was reported twice looks like one that was
        // reported once.
        std::set<std::string> letters;
        for (const auto& waiting : BIManager::Instance().WaitingEvents()) {
            QuorraKit::Network::API::Protocol::BiEventRovanti report;
            report.ParseFromString(waiting->payload());
            if (report.item_change().reason() == report.ITEM_CHANGE_REASON_MAIL_GAME)
                letters.insert(report.item_change().data1());
        }
        return letters;
    }
};

TEST_F(MailModelTest, AMailsPresentsComeOnceAndWithTheMail) {
    const auto rows = HomeDataConfigManager::Instance().GetRoomNodesRewards(4001);
    ASSERT_GE(rows.size(), 2u);
    const RoomNodeReward present = rows[0]->rewards.at(0);
    const auto owned = [&] { return UserData::Instance().GetRes(ResourceId(present.res_id)); };
    const int before = owned();
    auto& mails = MailModel::Instance();
    mails.SendRoomNodeRewardMail({rows[0]});
    EXPECT_TRUE(mails.HasUnReadMail());
    // The letter is there, but its present isn't paid before the letter is taken.
    EXPECT_EQ(owned(), before);

    int seen = 0;
    mails.TakeRoomLetters([&] { ++seen; });
    EXPECT_EQ(owned(), before + present.num);
    EXPECT_FALSE(mails.HasUnReadMail());
    EXPECT_EQ(InventorySubSystem::Instance().GetAllLetters(), std::vector{rows[0]});
    // With no letter left, the callback isn't run either, so seen stays at 1.
    mails.TakeRoomLetters([&] { ++seen; });  // There is nothing more.
    EXPECT_EQ(seen, 1);
    EXPECT_EQ(owned(), before + present.num);
    Play(3);
    UIManager::Instance().CloseWindow(UINameConst::UIGetReward, true);
    Play(1);
}

TEST_F(MailModelTest, EachLetterIsReportedWithWhatItBrought) {
    const auto rows = HomeDataConfigManager::Instance().GetRoomNodesRewards(4001);
    auto& mails = MailModel::Instance();
    mails.SendRoomNodeRewardMail({rows.at(0), rows.at(1)});
    mails.TakeRoomLetters();
    EXPECT_EQ(Reported(), (std::set{std::to_string(rows[0]->id), std::to_string(rows[1]->id)}));
}

}  // namespace
