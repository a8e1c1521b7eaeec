#include "social/MailModel.h"

#include "deco/inventory/InventorySubSystem.h"
#include "game/scenes/SceneFsm.h"
#include "home/formats/RoomRows.h"
#include "home/tables/HomeDataConfigManager.h"
#include "storage/resources/UserData.h"
#include "support/Game.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"

namespace {

class MailModelTest : public GameTest {
protected:
    MailModelTest() {
        EXPECT_TRUE(Comes([] { return SceneFsm::Instance().GetCurrSceneType() == SceneType::Login; }));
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
    EXPECT_EQ(owned(), before);

    int seen = 0;
    mails.TakeRoomLetters([&] { ++seen; });
    EXPECT_EQ(owned(), before + present.num);
    EXPECT_FALSE(mails.HasUnReadMail());
    EXPECT_EQ(InventorySubSystem::Instance().GetAllLetters(), std::vector{rows[0]});
    mails.TakeRoomLetters([&] { ++seen; });  // There is nothing more.
    EXPECT_EQ(seen, 1);
    EXPECT_EQ(owned(), before + present.num);
    Play(3);
    UIManager::Instance().CloseWindow(UINameConst::UIGetReward, true);
    Play(1);
}

}  // namespace
