/*
 * Checks the seasons of the battle pass against a small table that is written here, with a clock
 * that the tests set as they like. PassTest loads the tables, gives the player two wins and starts
 * the winter pass; the tests then move the date with On, earn points with Win and look at the
 * saved records, the diamonds and the tiles. A second group spoils the table in one place at a
 * time and expects the right complaint. The last one kills the game while rewards are being taken
 * and compares what is marked as taken with what the player owns.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <chrono>

#include "activity/pass/BattlePassConfigManager.h"
#include "activity/pass/BattlePassSubSystem.h"
#include "ads/AdSubSystem.h"
#include "config/tables/MainDataConfigManager.h"
#include "config/tables/formats/TableReader.h"
#include "deco/inventory/InventorySubSystem.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "home/tables/HomeDataConfigManager.h"
#include "shop/Delivery.h"
#include "shop/IapDataConfigManager.h"
#include "storage/records/StorageM3Game.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/CoinModel.h"
#include "storage/resources/DiamondModel.h"
#include "storage/resources/UserData.h"
#include "support/Day.h"
#include "support/Global.h"
#include "support/Kills.h"
#include "support/PackedWorld.h"
#include "support/Saves.h"
#include "support/Store.h"
#include "tilegame/progression/InGameLevelSubSystem.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

using enum PassSide;
using enum PassReward;

// These are the ids of the rows in PassTable, and PassTable relies on their running from 1 to 4
// without a gap.
constexpr int spring = 1, summer = 2, autumn = 3, winter = 4;

// Each season begins after two wins and has three levels, 100 points apart. Free are 5 diamonds, 2 tiles and
// 5 diamonds, golden 7 diamonds each time. After that every 50 points bring 1 diamond, or 3.
std::string PassTable() {
    std::string passes, levels;
    // Each season ends where the next one begins. The fifth date is the end of winter, which lies
    // in the following year.
    const char* const begins[] = {"3-1", "6-1", "9-1", "12-1", "3-1"};
    for (int id = spring; id <= winter; ++id) {
        passes += fmt::format(R"({}{{"id": {}, "start_date": "{}", "end_date": "{}", "open_level": 2,
            "purchase_item": 1, "ui_time_color": "102030", "last_reward_free": 4, "last_reward_paid": 5,
            "last_reward_exp": 50, "exp_source": [1, 2]}})",
                              id == 1 ? "" : ",", id, begins[id - 1], begins[id]);
        // Level 0 needs no points, so its rewards are ready as soon as the season starts. Levels 1
        // and 2 need 100 each, which makes 200 for all of them.
        for (int level = 0; level < 3; ++level)
            levels += fmt::format(R"({}{{"battle_pass_id": {}, "level": {}, "free_bonus": [{}],
                "pay_bonus": [3], "exp_require": {}}})",
                                  levels.empty() ? "" : ",", id, level, level == 1 ? 2 : 1, level ? 100 : 0);
    }
    return R"({"battle_pass_control": [)" + passes + R"(], "battle_pass": [)" + levels + R"(],
        "global": [{"PopUpInterval": 3600}],
        "battle_pass_exp": [{"id": 1, "type": 1, "exp": 10}, {"id": 2, "type": 2, "exp": 5}],
        "bonus": [{"id": 1, "rewardid": 101, "num": 5}, {"id": 2, "rewardid": 100201, "num": 2},
                  {"id": 3, "rewardid": 101, "num": 7}, {"id": 4, "rewardid": 101, "num": 1},
                  {"id": 5, "rewardid": 101, "num": 3}]})";
}

// A player who has won two levels, in the winter of 2026.
class PassTest : public SaveTest {
protected:
    // The order matters. The texts must be in place before the tables are read, and the wins, the
    // date and the pass table before LevelPassed, which starts the pass. LevelPassed itself brings
    // no points: a season begins with 0, and only Win adds to them.
    PassTest() {
        Resources::SetFolder("build/pack.assets");  // For the pictures.
        files["Settings/AtlasConfigController"] = ReadWhole("build/pack/Settings/AtlasConfigController.json");
        files["Configs/Home/globaldata"] =
            R"({"global": [{"Tile_To_Gem": 4}], "boosts": [],
                "resource": [{"id": 101, "image": "UICommonAtlas#icon_small_currency_diamond"}]})";
        files["Configs/Home/homedata"] = R"({"world": [{"worldID": 1}], "room": [{"roomID": 1}],
            "tile": [{"id": 1}, {"id": 100201, "type": 2, "iconID": "tiles_100201"},
                                {"id": 100202, "type": 2, "iconID": "tiles_100202"}]})";
        files["Configs/Home/homedata_old"] = "{}";
        files["Configs/Home/battlepass"] = PassTable();
        files["Configs/Home/iapdata"] = R"({"all": [{"id": 1, "product_id": "gold", "price": 4.99}]})";
        MainDataConfigManager::Instance().InitConfigs();
        HomeDataConfigManager::Instance().InitConfigs();
        IapDataConfigManager::Instance().InitConfigs();
        Restart();
        Manager().GetStorage<StorageM3Game>()->PlayedLevelCount = 2;
        CoinModel::Instance().SetCoin(10000, false);
        DiamondModel::Instance().SetDiamondNumber(0);
        SetDate({2026, 12, 24});
        BattlePassConfigManager::Instance().InitConfigs();
        pass.LevelPassed();
    }

    // The passes that run and that ended last, as the home finds them on that day.
    std::pair<int, int> On(const DateTime& time) {
        // The update comes first, as it puts away a season that is over. Only then can the next
        // one be started, and only if none is running. An id of 0 in the result stands for no
        // pass.
        SetDate(time);
        pass.UpdateBattlePass();
        if (!pass.HasRunningBattlePass()) pass.TryActivateBattlePass();
        return {pass.CurBattlePassID(), pass.FinishedBattlePassID()};
    }
    Ref<StorageOneBattlePass> Record(int id) { return pass.GetBattlePassStorage(id); }
    // Looks up the pass that runs now, so the same call speaks of another record after the date
    // has moved on.
    int Points() { return Record(pass.CurBattlePassID())->Exp; }
    void Win(int levels) {
        while (levels-- > 0) pass.LevelVictroy();
    }
    static int Diamonds() { return DiamondModel::Instance().DiamondNumber(); }
    static const PurchaseItem& Gold() { return *IapDataConfigManager::Instance().GetPurchaseItem(1); }

    // Members are built in this order and before the body of the constructor, thus before any
    // table is read. The pass comes last and is the first to go.
    Global<InGameLevelSubSystem> levels;
    Global<UserData> purse;
    Global<InventorySubSystem> bag;
    Global<AdSubSystem> ads;
    Global<PurchaseSubSystem> shop;
    Global<BattlePassSubSystem> pass;
};

using Passes = std::pair<int, int>;

TEST_F(PassTest, EachSeasonGivesWayToTheNext) {
    // One minute before the end the text shows 01:00. At the very moment of the end winter still
    // runs, without a time, and one second later spring takes over.
    EXPECT_EQ(On({2027, 2, 28, 23, 59}), Passes(winter, 0));
    EXPECT_EQ(pass.GetCurBattlePassCountTimeText(), "01:00");
    EXPECT_EQ(On({2027, 3, 1}), Passes(winter, 0));
    EXPECT_EQ(pass.GetCurBattlePassCountTimeText(), "--:--");
    EXPECT_EQ(On({2027, 3, 1, 0, 0, 1}), Passes(spring, winter));
    // Only one finished pass is remembered. When summer begins, spring takes the place of winter
    // there.
    EXPECT_EQ(On({2027, 7, 1}), Passes(summer, spring));
    EXPECT_EQ(On({2027, 9, 2}), Passes(autumn, summer));
    EXPECT_EQ(pass.StateOf(summer, 0, Free), Ready);
    // Eleven wins make 110 points, enough for level 1 of autumn, which needs 100.
    Win(11);
    EXPECT_EQ(On({2027, 12, 2}), Passes(winter, autumn));
    EXPECT_EQ(pass.StateOf(autumn, 1, Free), Ready) << "it can still be fetched";
    EXPECT_EQ(Points(), 0);
    // These 50 points belong to the winter of 2027. They must not turn up in that of 2028.
    Win(5);
    EXPECT_EQ(On({2028, 12, 24}), Passes(winter, 0)) << "a year later this season takes the old one's place";
    EXPECT_EQ(Points(), 0);
}

TEST_F(PassTest, ASeasonGoesOnWhereItWasWhateverTheClockHasSaid) {
    // A step back into autumn and forward again, so that there is a finished pass beside the
    // running one, and both have to survive the clocks below.
    On({2026, 11, 30});
    On({2026, 12, 24});
    EXPECT_EQ(pass.FinishedBattlePassID(), autumn);
    // Twelve wins are 120 points. Together with the paid side and the one reward taken they are
    // what no clock may cost him.
    Win(12);
    Record(winter)->IsPaid = true;
    pass.TakeReward(winter, 0, Free);
    const std::pair<const char*, DateTime> clocks[] = {
        {"ahead by a season", {2027, 4, 1}},         {"ahead by two", {2027, 7, 1}},
        {"as after a flight", {2027, 3, 1, 1}},      {"behind, with a flat battery", {2000, 1, 1}},
        {"behind, in another season", {2010, 7, 1}}, {"ahead by a year", {2027, 12, 26}},
        {"ahead by nine months", {2027, 10, 1}},     {"ahead by two years", {2028, 12, 26}},
    };
    for (const auto& [clock, time] : clocks) {
        SCOPED_TRACE(clock);
        On(time);
        // The win is made under the wrong clock, so that something is written to whichever pass
        // runs there.
        Win(1);
        EXPECT_EQ(On({2026, 12, 25}), Passes(winter, autumn));
        // A win under a wrong clock may count for this winter or for another pass. Only a loss of
        // points is an error here.
        EXPECT_GE(Points(), 120);
        EXPECT_TRUE(Record(winter)->IsPaid);
        EXPECT_EQ(pass.StateOf(winter, 0, Free), PassReward::Taken);
    }
}

// Each year keeps what he has won in it.
TEST_F(PassTest, ManyWrongYearsInARowTakeNothing) {
    Win(12);
    Record(winter)->IsPaid = true;
    pass.TakeReward(winter, 0, Golden);
    // All these dates lie in a winter, so each time the same id runs in another year. The id alone
    // can't tell the records apart.
    for (const int year : {2027, 2028, 2040, 2020, 2029}) {
        On({year, 12, 26});
        Win(1);
        // What is kept for the other years has to outlive the save and the restart, not just the
        // change of date.
        Manager().SaveToLocal();
        Restart();
    }
    EXPECT_EQ(On({2026, 12, 25}).first, winter);
    // Exactly 120: the five wins above went to their own years.
    EXPECT_EQ(Points(), 120);
    EXPECT_TRUE(Record(winter)->IsPaid);
    EXPECT_EQ(pass.StateOf(winter, 0, Golden), PassReward::Taken);
    On({2027, 12, 2});
    // The 10 points are the one win of the first round, made in the winter of 2027. They were kept
    // while four other years came and went.
    EXPECT_EQ(Points(), 10);
}

TEST_F(PassTest, APassThatNoTableKnowsAnyMoreKeepsNobodyFromTheNext) {
    auto& saved = Manager().GetStorage<StorageMain>()->BattlePassData;
    // A record with an id that PassTable doesn't have, made the current one as if an older table
    // had started it.
    saved.BattlePassData.Add(9)->ID = 9;
    saved.CurBattlePassID = 9;
    // The unknown pass makes room for winter, but isn't offered as the finished one, and one
    // message is logged.
    EXPECT_EQ(On({2026, 12, 25}), Passes(winter, 0)) << "nothing of it can be shown";
    EXPECT_EQ(Errors(), "Can't find Battle Pass 9's control data");
}

TEST_F(PassTest, WinsAndSpentCoinsBringPoints) {
    Win(1);
    EXPECT_EQ(Points(), 10);
    const auto spend = [](int coins) {
        CoinModel::Instance().CostCoin(coins, BiEventRovanti::ITEM_CHANGE_REASON_BUILD);
    };
    // Each full hundred coins brings 5 points, and the rest is kept. 250 coins bring 10 and leave
    // 50; 49 more make 99 and bring nothing; the next one completes the hundred.
    spend(250);
    EXPECT_EQ(Points(), 20);
    spend(49);
    EXPECT_EQ(Points(), 20);
    spend(1);
    EXPECT_EQ(Points(), 25);
    pass.ExpSourceActivate(BattlePassExpType::EasterEggSmash, 5);
    EXPECT_EQ(Points(), 25) << "this season doesn't know of eggs";

    spend(5600);  // To 305, with 200 for all levels.
    // 5600 coins are 280 points, 305 with the 25 before. Of the 105 above the levels two rounds of
    // 50 are turned into last rewards, and 5 stay, which leaves 205.
    EXPECT_EQ(Points(), 205);
    EXPECT_EQ(Record(winter)->UnclaimedFinalReward, 2);
    // Each call fetches one round. The first is taken unpaid and gives 1 diamond, the second is
    // paid and gives 3 instead, and the third finds nothing left.
    EXPECT_EQ(pass.TakeFinalReward(winter).size(), 1u);
    EXPECT_EQ(Diamonds(), 1);
    Record(winter)->IsPaid = true;
    EXPECT_EQ(pass.TakeFinalReward(winter).size(), 1u);
    EXPECT_EQ(pass.TakeFinalReward(winter).size(), 0u);
    EXPECT_EQ(Diamonds(), 1 + 3);
}

TEST_F(PassTest, ARewardIsTakenOnce) {
    // The four states in play: ready to take, locked until the pass is paid, ahead as long as
    // points are missing, and taken.
    EXPECT_EQ(pass.StateOf(winter, 0, Free), Ready);
    EXPECT_EQ(pass.StateOf(winter, 0, Golden), Locked);
    EXPECT_EQ(pass.StateOf(winter, 1, Free), Ahead);
    // TakeReward returns what was given. An empty list means that it has refused and changed
    // nothing.
    const auto take = [&](int level, PassSide side) { return pass.TakeReward(winter, level, side).size(); };
    EXPECT_EQ(take(0, Free), 1u);
    EXPECT_EQ(take(0, Free), 0u) << "a second tap";
    EXPECT_EQ(take(0, Golden), 0u);
    EXPECT_EQ(take(1, Free), 0u);
    EXPECT_EQ(Diamonds(), 5);
    Record(winter)->IsPaid = true;
    EXPECT_EQ(take(0, Golden), 1u);
    EXPECT_EQ(Diamonds(), 12);

    // Winter is over now but is still the finished pass, so its rewards can be fetched. What was
    // taken before stays taken.
    On({2027, 3, 2});
    EXPECT_EQ(take(0, Golden), 0u);
    Record(winter)->Exp = 200;
    for (int level = 0; level < 3; ++level) take(level, Free), take(level, Golden);
    // Level 0 was taken already and adds nothing in the loop. In the end there are 5 diamonds each
    // from free levels 0 and 2 and 7 from each of three golden ones; free level 1 gave the two
    // tiles.
    EXPECT_EQ(Diamonds(), 2 * 5 + 3 * 7);
    EXPECT_EQ(bag.GetTileProgressText(100201), "2/20");
}

TEST_F(PassTest, TilesThatHaveNoRoomGoElsewhere) {
    // Ten wins are the 100 points of level 1, whose free reward is two tiles of set 100201.
    Win(10);
    const auto takeAgain = [&] {
        // Forgetting the taken levels lets the same reward be given again, each time to a fuller
        // bag.
        Record(winter)->ClaimedFreeLevels.Clear();
        return pass.TakeReward(winter, 1, Free).at(0).id;
    };
    // A set has 20 tiles. With 18 in the bag the two of the reward complete it, and the next two
    // must go to the other set.
    bag.AddTileByTileGroup(18, 100201, -1, BiEventRovanti::ITEM_CHANGE_REASON_BATTLE_PASS);
    EXPECT_EQ(takeAgain(), 100201);
    EXPECT_EQ(bag.CurTileID(), 100201) << "a set that is complete is used at once";
    EXPECT_EQ(takeAgain(), 100202);
    bag.AddTileByTileGroup(18, 100202, -1, BiEventRovanti::ITEM_CHANGE_REASON_BATTLE_PASS);
    EXPECT_EQ(takeAgain(), 101);
    // Both sets are full, so the two tiles become diamonds, 4 for each by Tile_To_Gem.
    EXPECT_EQ(Diamonds(), 8);
}

TEST_F(PassTest, ThePassThatWasBoughtIsOpenedWheneverThePaymentEnds) {
    // The text names the pass for which he pays at this moment. It is all that is left of the
    // purchase when the payment ends later.
    const auto payment = [&] { return pass.GoldenSideOf(pass.CurBattlePassID()).ToText(); };
    const auto arrive = [&](const std::string& text) { Delivery::Parse(text).Give(Gold()); };
    // Lists the ids in the order of the saved records, not by number. Winter, the first pass to be
    // started, therefore stands before spring and autumn.
    const auto paid = [&] {
        std::vector<int> passes;
        for (const auto& [id, record] : Manager().GetStorage<StorageMain>()->BattlePassData.BattlePassData)
            if (record->IsPaid) passes.push_back(id);
        return passes;
    };
    // Winter is bought, but the money arrives in spring and after a restart.
    const std::string bought = payment();
    On({2027, 3, 2});
    Manager().SaveToLocal();
    Restart();
    arrive(bought);
    EXPECT_THAT(paid(), ElementsAre(winter)) << "its season has ended, and can still be fetched from";
    // Now spring is bought. Two seasons later it is neither the running nor the finished pass, so
    // the payment opens autumn, which runs at that time.
    const std::string another = payment();
    On({2027, 7, 1});
    On({2027, 9, 2});
    arrive(another);
    EXPECT_THAT(paid(), ElementsAre(winter, autumn)) << "spring can't be shown any more";
    On({2027, 12, 2});
    // The winter of 2027 has a record of its own and isn't paid; what was paid for that of 2026
    // doesn't carry over.
    EXPECT_THAT(paid(), ElementsAre(autumn));
    EXPECT_EQ(Delivery::Of(Gold()).rule, "BattlePass") << "the shop has forgotten how it was sold";
    // A delivery made from the product alone names no certain pass and opens the running one,
    // winter.
    arrive(Delivery::Of(Gold()).ToText());
    EXPECT_THAT(paid(), ElementsAre(winter, autumn));

    On({2028, 3, 2});
    const std::string last = payment();
    // Two years ahead there is a spring too. The payment must still reach that of 2028, as the
    // return to the right date shows.
    On({2030, 3, 2});
    arrive(last);
    On({2028, 3, 3});
    EXPECT_THAT(paid(), ElementsAre(winter, spring, autumn)) << "it came while the clock was wrong";
}

TEST_F(PassTest, AGoldenSideIsThereForThoseWhoCanHaveIt) {
    EXPECT_FALSE(pass.HasGoldenSide(winter));
    {
        // The store exists only inside this block, so the last check is made without one.
        const Store store;
        EXPECT_TRUE(pass.HasGoldenSide(winter));
    }
    Record(winter)->IsPaid = true;
    EXPECT_TRUE(pass.HasGoldenSide(winter)) << "he has paid, and the store has gone";
}

TEST_F(PassTest, ItsButtonStaysAsLongAsThereIsSomethingToFetch) {
    On({2027, 3, 2});
    // Without a running pass only the finished winter can keep the button. Its free level 0 hasn't
    // been taken yet.
    Manager().GetStorage<StorageMain>()->BattlePassData.CurBattlePassID = 0;
    EXPECT_TRUE(pass.ShouldShowBattlePassBtn());
    Record(winter)->Exp = 200;
    for (int level = 0; level < 3; ++level) pass.TakeReward(winter, level, Free);
    EXPECT_FALSE(pass.ShouldShowBattlePassBtn());
    // All free rewards are gone, but paying makes the three golden ones ready.
    Record(winter)->IsPaid = true;
    EXPECT_TRUE(pass.ShouldShowBattlePassBtn());
}

TEST_F(PassTest, ItComesUpOnceInAWhileAlsoWithAClockThatWasAhead) {
    // A yes is remembered with its time and starts the hour of PopUpInterval; a no leaves it
    // alone, or 13:00 would come too soon after 12:59. A time before the remembered one counts as
    // a new beginning.
    const auto isTimeAt = [&](const DateTime& time) { return SetDate(time), pass.Time2PopUp(); };
    EXPECT_TRUE(isTimeAt({2026, 12, 24, 12}));
    EXPECT_FALSE(isTimeAt({2026, 12, 24, 12, 59}));
    EXPECT_TRUE(isTimeAt({2026, 12, 24, 13}));
    EXPECT_TRUE(isTimeAt({2026, 12, 24, 1}));
    EXPECT_FALSE(isTimeAt({2026, 12, 24, 1, 1}));
}

// ---- The table ----

TEST(BattlePassTableTest, RefusesWhatNobodyCouldPlay) {
    const auto faults = [](const std::string& from, const std::string& to) {
        std::string text = PassTable();
        // Only the first match is replaced, which is mostly in the spring pass. The quotes belong
        // to the text that is searched, so "level" doesn't hit "open_level".
        const std::size_t place = text.find(from);
        EXPECT_NE(place, text.npos) << from;
        text.replace(place, from.size(), to);
        const auto found = Tables::Faults<BattlePassTable>(
            text, [](std::string_view, const std::string& name) { return name != "99" && name != "100299"; });
        return found.empty() ? "" : found[0];
    };
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {R"("last_reward_exp": 50)", R"("last_reward_exp": 0)", "without end"},
        {R"("last_reward_free": 4)", R"("last_reward_free": 9)", "no row 9 in \"bonus\""},
        {R"("purchase_item": 1)", R"("purchase_item": 99)", "no repeatable product 99"},
        {R"("start_date": "3-1")", R"("start_date": "3-32")", "is no date"},
        {R"("start_date": "3-1")", R"("start_date": "2027-3-1")", "has no year"},
        {R"("ui_time_color": "102030")", R"("ui_time_color": "blue")", "no colour"},
        {R"("exp_source": [1, 2])", R"("exp_source": [7])", "exp_source"},
        {R"("level": 0)", R"("level": 1)", "the first one is level 0"},
        {R"("exp_require": 0)", R"("exp_require": 10)", "the first one is level 0"},
        {R"("level": 2)", R"("level": 1)", "behind a later one"},
        {R"("exp_require": 100)", R"("exp_require": 0)", "needs points"},
        {R"("free_bonus": [1])", R"("free_bonus": [])", "a reward is expected"},
        {R"("free_bonus": [1])", R"("free_bonus": [9])", "no row 9 in \"bonus\""},
        {R"("pay_bonus": [3])", R"("pay_bonus": [])", "one to three"},
        {R"("pay_bonus": [3])", R"("pay_bonus": [3, 3, 3, 3])", "one to three"},
        {R"("rewardid": 100201)", R"("rewardid": 100299)", "no present 100299"},
    };
    // Replacing 4 by 4 changes nothing. The table must be faultless by itself, or the cases below
    // would prove nothing.
    EXPECT_EQ(faults("4", "4"), "");
    for (const auto& [from, to, fault] : cases) EXPECT_THAT(faults(from, to), HasSubstr(fault)) << to;
}

// ---- A player who takes reward after reward, and whose game is killed in the middle of it ----

class PassKillTest : public PassTest, public testing::WithParamInterface<int> {
protected:
    // Works on an empty save as well as on one left by a killed game: two wins and LevelPassed see
    // to it that winter runs before its record is touched. It is paid before anything is taken, so
    // each last reward is worth 3 diamonds.
    void Begin() {
        Restart();
        Manager().GetStorage<StorageM3Game>()->PlayedLevelCount = 2;
        pass.LevelPassed();
        Record(winter)->IsPaid = true;
    }
    void TakeAll() {
        // Every run adds 10 points to the saved ones, so later runs reach levels 1 and 2 and then
        // the last reward.
        Win(1);
        for (int level = 0; level < 3; ++level) {
            pass.TakeReward(winter, level, Free);
            pass.TakeReward(winter, level, Golden);
        }
        pass.TakeFinalReward(winter);
    }
    // What is marked as taken is the player's, and nothing else.
    void Check() {
        Restart();
        ASSERT_TRUE(pass.HasRunningBattlePass());
        const auto record = Record(winter);
        // Adds up the diamonds that the marks account for: 7 for each golden level and 5 for each
        // free one but level 1, which gives tiles. With free levels 0 and 1 and golden level 0
        // marked that is 12.
        int taken = 7 * record->ClaimedPaidLevels.Count();
        for (const int level : record->ClaimedFreeLevels) taken += level == 1 ? 0 : 5;
        const int others = Diamonds() - taken;
        // What remains can only come from last rewards, 3 at a time. A mark without its diamonds
        // makes the rest too small, and a single 5 or 7 without its mark leaves a remainder of 2
        // or 1.
        EXPECT_EQ(others % 3, 0);
        EXPECT_GE(others, 0);
        EXPECT_EQ(bag.GetTileProgressText(100201), record->ClaimedFreeLevels.Contains(1) ? "2/20" : "0/20");
        // More than three marks would mean that a level was marked twice.
        for (auto* side : {&record->ClaimedFreeLevels, &record->ClaimedPaidLevels})
            EXPECT_LE(side->Count(), 3);
        if (record->ClaimedFreeLevels.Count() == 3)
            Preferences::DeleteAll();  // The next one has something to take again.
    }
};

TEST_P(PassKillTest, NoRewardIsTornApart) {
    KillGames(
        GetParam(), [this] { Begin(); }, [this] { TakeAll(); }, [this] { Check(); });
}
// The end of the range is left out, so the players are 0 to 3, and each number is handed to
// KillGames.
INSTANTIATE_TEST_SUITE_P(Players, PassKillTest, testing::Range(0, 4));

}  // namespace
