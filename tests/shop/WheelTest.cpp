/*
 * Checks the wheel of prizes: where it stops, what a turn costs, when its prize is paid and when
 * the player moves on to the next wheel. The tests write small tables, load them and turn through
 * AdSubSystem, which returns the field at once and keeps the prize waiting until TakeSpinPrize.
 * The state of the wheel is part of the save, so a restart between turn and prize can be tried as
 * well. The last tests give faulty tables to the check and look for its messages.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <utility>

#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "config/tables/MainDataConfigManager.h"
#include "config/tables/formats/TableReader.h"
#include "deco/inventory/InventorySubSystem.h"
#include "home/tables/HomeDataConfigManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/DiamondModel.h"
#include "storage/resources/UserData.h"
#include "support/Day.h"
#include "support/Global.h"
#include "support/Saves.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/formats/LevelTable.h"
#include "util/DateTime.h"
#include "util/formats/RandomSource.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Always draws the same share of what it is asked for.
class Given : public RandomSource {
public:
    explicit Given(double share) : share_(share) {}
    // A share of 0 gives the lowest draw and a share of 1 the highest, end - 1; fractions are cut
    // off. With an end of 101, a share of 0.51 draws 51.
    int Draw(int end) override { return int(share_ * (end - 1)); }

private:
    double share_;
};

TEST(SpinTest, StopsAsOftenAtAFieldAsItsChanceSays) {
    // Each case has the chances, the share drawn and the field expected, counted from zero.
    // Chances are weights and needn't add up to 1. With "0.5,0.25,0.25,0" a share of 0.6 lies
    // between the sums 0.5 and 0.75, so it is field 1. With "1,0,1,0" the first field reaches up
    // to one half: 0.5 is still field 0, while 0.51 passes over the empty field 1 to field 2.
    const std::tuple<const char*, double, int> cases[] = {
        {"0.5,0.25,0.25,0", 0.6, 1}, {"0,1,0,0", 0, 0}, {"0,1,0,0", 0.01, 1}, {"1,0,1,0", 0.5, 0},
        {"1,0,1,0", 0.51, 2},        {"3,3,3,0", 1, 2}, {"1,1,1,1", 1, 3},
    };
    for (const auto& [chances, share, field] : cases) {
        Given chance(share);
        const SpinDataJson spin{.rewardPool = "1,2,3,4", .rewardProb = chances};
        EXPECT_EQ(spin.GenRetByBase(chance), field) << chances << " " << share;
    }
}

// Wheel 1 has tiles of set 2 and 30 diamonds, and always stops at the diamonds; wheel 2 has set 3. A turn
// costs 20 of the player's 50 diamonds, and one in 20 hours is free.
class WheelTest : public SaveTest {
protected:
    WheelTest() { Begin(); }

    void Begin(const std::string& arranged = "", const std::string& strategy = "1,-1") {
        // The constructor calls this with the defaults, and a test may call it again to start over
        // with other tables. The files have to be written before the InitConfigs calls that read
        // them, and the purse is filled only after Start.
        files["Configs/Home/globaldata"] = R"({"global": [{}], "resource": [], "boosts": []})";
        files["Configs/Home/homedata_old"] = "{}";
        files["Configs/Home/homedata"] =
            R"({"world": [{"worldID": 1}], "room": [{"roomID": 1}],
                "tile": [{"id": 1, "type": 0}, {"id": 2, "type": 7}, {"id": 3, "type": 7}]})";
        files["Configs/Home/addata"] =
            R"({"common": [{"userGroup": 101, "platform": 200, "spinStrategy": ")" + strategy +
            R"(", "spinCounts": 1, "spinCD": 72000, "spinJackpotRange": "3"}],
                "global": [{"Spin_Once_Diamond": 20, "Spin_Fix_Count": 2}],
                "spin": [{"id": 1, "rewardPool": "1,2,3", "rewardProb": "0,0,1", "finishJumpSpin": 2,
                          "fixedResult": ")" +
            arranged + R"("},
                         {"id": 2, "rewardPool": "4,3,3", "rewardProb": "0,0,1"}],
                "spinreward": [{"id": 1, "reward_type": 1, "reward_id": 2, "num": 20, "fallback_reward": 101,
                                "fallback_num": 7},
                               {"id": 2, "reward_type": 2, "reward_id": 2, "num": 2},
                               {"id": 3, "reward_id": 101, "num": 30},
                               {"id": 4, "reward_type": 1, "reward_id": 3, "num": 20}]})";
        MainDataConfigManager::Instance().InitConfigs();
        HomeDataConfigManager::Instance().InitConfigs();
        AdDataConfigManager::Instance().InitConfigs();
        Start();
        DiamondModel::Instance().SetDiamondNumber(50);
    }

    static int Diamonds() { return DiamondModel::Instance().DiamondNumber(); }
    static StorageSpin& Kept() { return Manager().GetStorage<StorageMain>()->Spin; }
    // The fields where the next turns stop. Each prize is taken.
    static std::vector<int> Turn(int times) {
        std::vector<int> fields;
        while (times-- > 0) {
            // Refilling before each turn means that the price of 20 can be paid however many turns
            // are asked for. Diamonds() afterwards therefore tells of the last turn only.
            DiamondModel::Instance().SetDiamondNumber(50);
            fields.push_back(AdSubSystem::Instance().TurnSpin(AdSubSystem::SpinType::Diamonds));
            AdSubSystem::Instance().TakeSpinPrize();
        }
        return fields;
    }

    // Members are built before the constructor's body runs, so these exist by the time Begin loads
    // the tables and starts the game.
    Global<InGameLevelSubSystem> levels;
    Global<UserData> purse;
    Global<InventorySubSystem> bag;
    Global<AdSubSystem> ads;
};

TEST_F(WheelTest, AKillTakesNeitherThePriceAloneNorThePrizeTwice) {
    Restart();
    DiamondModel::Instance().SetDiamondNumber(50);
    EXPECT_EQ(ads.TurnSpin(AdSubSystem::SpinType::Diamonds), 2);
    // The price has gone, 50 - 20 = 30, but the 30 won are only waiting.
    EXPECT_EQ(Diamonds(), 30) << "the prize isn't told before the wheel stops";
    Manager().SaveToLocal();
    Restart();
    EXPECT_EQ(Diamonds(), 30);
    // The waiting prize was saved along with the price, so it can still be taken after the
    // restart, and then just once.
    EXPECT_EQ(ads.TakeSpinPrize()->num, 30);
    EXPECT_EQ(Diamonds(), 60);
    Manager().SaveToLocal();
    Restart();
    EXPECT_FALSE(ads.TakeSpinPrize());
    EXPECT_EQ(Diamonds(), 60);

    DiamondModel::Instance().SetDiamondNumber(19);
    // With 19 diamonds the price of 20 can't be paid: the result is -1, and neither purse, count
    // nor prize changes.
    EXPECT_EQ(ads.TurnSpin(AdSubSystem::SpinType::Diamonds), -1);
    EXPECT_EQ(Kept().SpinCount, 1);
    EXPECT_FALSE(ads.TakeSpinPrize());
    EXPECT_EQ(Diamonds(), 19);
}

TEST_F(WheelTest, TheJackpotComesInTimeAndThenDiamondsTakeItsPlace) {
    // The range is "3", so three usual turns pass and the fourth stops at the tiles in field 0.
    // That turn is the first of the next count, which is why the second jackpot comes after only
    // two more.
    EXPECT_THAT(Turn(4), ElementsAre(2, 2, 2, 0));
    EXPECT_TRUE(bag.IsTileDone(2));
    EXPECT_EQ(Kept().SpinCount4Jackpot, 1);
    EXPECT_THAT(Turn(3), ElementsAre(2, 2, 0));
    // Set 2 is complete by now, so the second jackpot pays its fallback of 7 diamonds: 50 - 20 + 7
    // = 37.
    EXPECT_EQ(Diamonds(), 37);

    EXPECT_EQ(ads.GetCurSpin()->id, 1) << "while he looks at it";
    // A finished set doesn't change the wheel by itself; the move to wheel 2 happens in this call.
    ads.RefreshSpinJumpDepth();
    EXPECT_EQ(ads.GetCurSpin()->id, 2);
}

// A server's table may have lost it.
TEST_F(WheelTest, WithoutTheNextWheelThePlayerKeepsHis) {
    Turn(4);
    // Wheel 2 is taken out after loading, because the check of the tables reports a link to a
    // missing wheel.
    AdDataConfigManager::Instance().table.spin.pop_back();
    ads.RefreshSpinJumpDepth();
    ASSERT_TRUE(ads.GetCurSpin());
    EXPECT_EQ(ads.GetCurSpin()->id, 1);
    EXPECT_EQ(Errors(), "Can't Get Spin 2");
}

// Nobody can have all diamonds, so nothing would ever lead on from there.
TEST_F(WheelTest, OnlyTilesCanBeAJackpotThatLeadsToTheNextWheel) {
    AdDataConfigManager::Instance().table.spinreward[0].reward_type = int(SpinRewardType::Resource);
    ads.RefreshSpinJumpDepth();
    EXPECT_EQ(ads.GetCurSpin()->id, 1);
    EXPECT_EQ(Errors(), "Unsupported finish spin reward 0 at spin 1");
}

TEST_F(WheelTest, ASecondTurnReplacesThePrizeThatWaits) {
    ads.TurnSpin(AdSubSystem::SpinType::Diamonds);
    EXPECT_EQ(ads.WaitingSpinPrize()->num, 30);
    // A turn of this type drops the prize that waits instead of paying it, costs no diamonds and
    // isn't counted. Hence 30 + 30 = 60 at the end and not 90.
    EXPECT_EQ(ads.TurnSpin(AdSubSystem::SpinType::Again), 2);
    EXPECT_EQ(Diamonds(), 30) << "it costs nothing but the video";
    EXPECT_EQ(Kept().SpinCount, 1);
    EXPECT_EQ(ads.TakeSpinPrize()->num, 30);
    EXPECT_EQ(Diamonds(), 60);
    EXPECT_FALSE(ads.WaitingSpinPrize());
}

TEST_F(WheelTest, APrizeThatHeHasntSeenComesBeforeTheNextTurn) {
    ads.TurnSpin(AdSubSystem::SpinType::Diamonds);
    EXPECT_EQ(Diamonds(), 30);
    // Unlike a turn again, a paid turn first hands over the waiting prize: 30 + 30 - 20 = 40.
    ads.TurnSpin(AdSubSystem::SpinType::Diamonds);
    EXPECT_EQ(Diamonds(), 40) << "30 won and 20 paid";
}

TEST_F(WheelTest, ArrangedTurnsComeFirstAndDontCount) {
    Begin("2,3");
    // The arranged "2,3" gives fields 1 and 2, and the third turn is drawn by chance. Only that
    // one is counted, so SpinCount is 1 after three turns.
    EXPECT_THAT(Turn(3), ElementsAre(1, 2, 2));
    EXPECT_EQ(bag.GetTileProgressText(2), "2/20");
    EXPECT_EQ(Kept().SpinCount, 1);
}

TEST_F(WheelTest, ATurnThatLeadsToTheNextWheelPaysFromItsOwn) {
    // Four turns belong to wheel 1, and wheel 2 follows. The fourth is also the jackpot, and its
    // prize is taken when the wheel may have changed already. It must be set 2 from wheel 1, not
    // set 3, which lies in the same field of wheel 2.
    Begin("", "1,4#2,-1");
    EXPECT_THAT(Turn(4), ElementsAre(2, 2, 2, 0));
    EXPECT_EQ(ads.GetCurSpin()->id, 2);
    EXPECT_TRUE(bag.IsTileDone(2));
    EXPECT_FALSE(bag.IsTileDone(3));
}

TEST_F(WheelTest, ATurnIsFreeAfterTwentyHoursOrWithAClockThatWasWrong) {
    // Asking has an effect: a free turn is used at once, and the wait of 20 hours starts from that
    // time. A refusal leaves the wait as it was.
    const auto isFreeAt = [&](const DateTime& time) {
        SetDate(time);
        const bool isFree = ads.GetSpinRVState() == AdSubSystem::SpinRVState::Ready;
        if (isFree) ads.TurnSpin(AdSubSystem::SpinType::Video);
        return isFree;
    };
    EXPECT_TRUE(isFreeAt({2030, 5, 1, 12}));
    EXPECT_EQ(Diamonds(), 50);
    // Since noon the day before 19 hours and 59 minutes have passed, and one minute later it is 20
    // hours.
    EXPECT_FALSE(isFreeAt({2030, 5, 2, 7, 59}));
    EXPECT_TRUE(isFreeAt({2030, 5, 2, 8}));
    // This is earlier than the last turn, which no right clock can show, so the turn is free
    // instead of locked for a month. The wait then runs from the new time, and an hour later there
    // is none.
    EXPECT_TRUE(isFreeAt({2030, 4, 1, 8}));
    EXPECT_FALSE(isFreeAt({2030, 4, 1, 9}));
}

TEST(AdTableTest, RefusesWheelsThatCantTurn) {
    // Puts the text into the row of wheel 1 and returns the first fault, or an empty text if there
    // is none. A case can close that row and open another, as the last one does to place its fault
    // in row 2.
    const auto faults = [](const std::string& spin) {
        const auto found = Tables::Faults<AdTable>(
            R"({"spinreward": [{"id": 1, "reward_id": 101, "num": 5}], "spin": [{"id": 1, )" + spin + "}]}",
            {});
        return found.empty() ? "" : found[0];
    };
    EXPECT_EQ(faults(R"("rewardPool": "1,1", "rewardProb": "0.5,0")"), "");
    const std::pair<const char*, const char*> cases[] = {
        {R"("rewardPool": "1,1,1,1,1,1,1", "rewardProb": "1,1,1,1,1,1,1")", "one to six fields"},
        {R"("rewardPool": "1,1", "rewardProb": "1")", "each field needs a chance"},
        {R"("rewardPool": "1", "rewardProb": "0")", "never stop"},
        {R"("rewardPool": "1", "rewardProb": "x")", "is no chance"},
        {R"("rewardPool": "1,2", "rewardProb": "1,1")", "no row 2 in \"spinreward\""},
        {R"("rewardPool": "1", "rewardProb": "1", "finishJumpSpin": 2)", "no row 2 in \"spin\""},
        {R"("rewardPool": "1", "rewardProb": "1", "finishJumpSpin": 1)", "in a circle"},
        {R"("rewardPool": "1", "rewardProb": "1", "finishJumpSpin": 2},
            {"id": 2, "rewardPool": "1", "rewardProb": "1", "finishJumpSpin": 3)",
         "spin, row 2 (id 2): finishJumpSpin: there is no row 3 in \"spin\""},  // The first one turns.
    };
    for (const auto& [spin, fault] : cases) EXPECT_THAT(faults(spin), HasSubstr(fault)) << spin;
}

TEST(AdTableTest, NobodyGetsRichAtAWheel) {
    // With a jackpot at every tenth turn, ten turns cost 200 diamonds. Nine prizes of 5 and the
    // jackpot's fallback of 50 give back 95, less than half; nine prizes of 6 give back 104, which
    // is too much.
    for (const int won : {5, 6}) {
        const auto faults = Tables::Faults<AdTable>(
            fmt::format(
                R"({{"common": [{{"spinJackpotRange": "10,20"}}], "global": [{{"Spin_Once_Diamond": 20}}],
                "spin": [{{"id": 1, "rewardPool": "1,2", "rewardProb": "0,1"}}],
                "spinreward": [{{"id": 1, "reward_type": 1, "reward_id": 100102, "num": 20, "fallback_reward": 101,
                                 "fallback_num": 50}}, {{"id": 2, "reward_id": 101, "num": {}}}]}})",
                won),
            [](std::string_view, const std::string&) { return true; });
        const std::string fault =
            "spin, row 1 (id 1): rewardPool: a turn gives back more than half of its price";
        // The comparison with a bool asks for exactly one such fault at 6 and for none at 5.
        EXPECT_EQ(std::ranges::count(faults, fault), won > 5) << won;
    }
}

}  // namespace
