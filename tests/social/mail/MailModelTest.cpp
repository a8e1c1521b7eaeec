/*
 * Checks the life of a letter without its window: MailModel makes letters from the rewards of a
 * room, hands out a present when one is claimed, and moves the letter from the mail list to the
 * inventory. The test also reads the events waiting in BIManager, to see that each claim was
 * reported.
 */
#include "social/mail/MailModel.h"

#include <gtest/gtest.h>

#include <set>

#include "deco/inventory/InventorySubSystem.h"
#include "home/formats/RoomRows.h"
#include "home/tables/HomeDataConfigManager.h"
#include "network/BIManager.h"
#include "protocol/bi.pb.h"
#include "protocol/rovanti_bi.pb.h"
#include "scenes/SceneFsm.h"
#include "social/mail/MailData.h"
#include "storage/resources/UserData.h"
#include "support/Game.h"
#include "support/Saves.h"

namespace {

class MailModelTest : public GameTest {
protected:
    static void SetUpTestSuite() { NameServer(); }
    MailModelTest() {
        EXPECT_TRUE(Comes([] { return SceneFsm::Instance().GetCurrSceneType() == SceneType::Login; }));
    }

    // The letters that the makers have heard of, by what they have brought.
    static std::set<std::string> Reported() {
        // A set, so a letter with several presents is counted once.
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

TEST_F(MailModelTest, ALettersPresentComesOnceAndTheLetterIsKept) {
    const auto rows = HomeDataConfigManager::Instance().GetRoomNodesRewards(4001);
    ASSERT_GE(rows.size(), 2u);
    const RoomNodeReward present = rows[0]->rewards.at(0);
    const auto owned = [&] { return UserData::Instance().GetRes(ResourceId(present.res_id)); };
    const int before = owned();
    auto& mails = MailModel::Instance();
    mails.SendRoomNodeRewardMail({rows[0], rows[1]});
    // A copy of the list, so the first letter can be claimed again below after the model has
    // dropped it.
    const auto letters = mails.MailList();
    ASSERT_EQ(letters.size(), 2u);
    EXPECT_TRUE(mails.HasRewardMail());
    EXPECT_FALSE(letters[0]->HasLink());
    // Sending alone gives nothing; the present comes with the claim.
    EXPECT_EQ(owned(), before);

    // The same letter is claimed twice. The first call ends in the success callback, the second in
    // the other one, and the amount is added once. Both answers are there when ClaimMail returns,
    // as nothing waits for them.
    int taken = 0, refused = 0;
    for (int taps = 0; taps < 2; ++taps)
        mails.ClaimMail(
            letters[0], [&] { ++taken; }, [&] { ++refused; });
    EXPECT_EQ(taken, 1);
    EXPECT_EQ(refused, 1);
    EXPECT_EQ(owned(), before + present.num);
    EXPECT_EQ(mails.MailList().size(), 1u);
    EXPECT_EQ(InventorySubSystem::Instance().GetAllLetters(), std::vector{rows[0]});

    // Both callbacks may be empty. With this the list has nothing unread, and the reports carry
    // the ids of both rows.
    mails.ClaimMail(letters[1], {}, {});
    EXPECT_FALSE(mails.HasUnReadMail());
    EXPECT_EQ(Reported(), (std::set{std::to_string(rows[0]->id), std::to_string(rows[1]->id)}));
}

}  // namespace
