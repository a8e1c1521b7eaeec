/*
 * Plays a fourteen-day event of daily levels against a saved game and a clock that the tests set.
 * The fixture fills the level and ad tables; the tests then use Visit to reach a day and Win to
 * pass a level, and read the saved records, the returned rewards and the purse. Visit counts from
 * the player's first day, the train from its own start: when it sets out on day 2, its index 3 is
 * day 5. The tests at the end check which table rows are refused.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "ads/AdDataConfigManager.h"
#include "config/tables/formats/TableReader.h"
#include "engine/time/Clock.h"
#include "storage/records/StorageM3Game.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/UserData.h"
#include "support/Day.h"
#include "support/Global.h"
#include "support/Saves.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "tilegame/progression/M3ConfigManager.h"
#include "tilegame/progression/formats/LevelTable.h"
#include "util/DateTime.h"

using testing::HasSubstr;

namespace {

// One entry for each day of the train, split by '#'. The first copy stands before the loop, which
// therefore starts at 1.
std::string Fourteen(const std::string& text) {
    std::string all = text;
    for (int day = 1; day < LevelTrainDataJson::Days; ++day) all += "#" + text;
    return all;
}

// A player with 50 wins on his third day, and a train that could set out: ten coins a day, a chest with a
// diamond after two days and another after three.
class TrainTest : public SaveTest {
protected:
    TrainTest() {
        ReadLevels(100);
        Start();
        auto& table = AdDataConfigManager::Instance().table;
        table.bonus = {{1, {int(ResourceId::Diamond)}, 1}};
        table.leveltrain = {Train(1, 2), Train(2, 30)};
        // The clock has to stand on day 0 before the first run is stamped from it, as opening days
        // are counted from that stamp.
        GoTo(0);
        Manager().GetStorage<StorageMain>()->LocalFirstRunTimeStamp = Clock::WallTime();
        Saved().PlayedLevelCount = 50;
        UserData::Instance().SetRes(ResourceId::Coin, 0);
        UserData::Instance().SetRes(ResourceId::Diamond, 10);
    }
    // The table belongs to a singleton and would keep these trains for the tests that follow.
    ~TrainTest() override { AdDataConfigManager::Instance().table = {}; }

    // A train of fourteen levels behind this number, and two others for days that are played once more.
    static void ReadLevels(int first) {
        // With first = 100 this makes levels 101 to 314. Row 1 of simple_levels runs from 101 to
        // 114, one for each day; rows 2 and 3 hold just 201 and 301.
        std::string levels;
        for (int level = first + 1; level <= first + 214; ++level)
            levels += fmt::format(R"({}{{"id": {}}})", levels.empty() ? "" : ",", level);
        files["Configs/Home/leveldata"] = fmt::format(
            R"({{"global": [{{}}], "level_config": [{}], "level_group": [{{"id": 1, "groupLevel": "{}"}}],
                 "level_count": [{{"levelCount": 1}}],
                 "simple_levels": [{{"id": 1, "groupLevel": "{}#{}"}}, {{"id": 2, "groupLevel": "{}"}},
                                   {{"id": 3, "groupLevel": "{}"}}]}})",
            levels, first + 1, first + 1, first + 14, first + 101, first + 201);
        EXPECT_TRUE(M3ConfigManager::Instance().InitConfigs());
    }

    // A chest entry is a number of won days, '#' and a row of the bonus table: "2#1" pays row 1,
    // one diamond, after two days.
    static LevelTrainDataJson Train(int id, int firstDay) {
        return {.id = id,
                .start_date = "2020-1-1",
                .end_date = "2099-1-1",
                .level_group = 1,
                .level_group_odd = 2,
                .level_group_even = 3,
                .bonus = Fourteen("201,10,"),
                .pay_refresh_limit = 1,
                .pay_refresh_price = 5,
                .open_level = 50,
                .open_day = firstDay,
                .chests = "2#1|3#1"};
    }

    // So many days after the player's first; the home is looked at there, and the train's window.
    static void GoTo(int day, int hour = 12) { SetDate(DateTime(2030, 3, 1, hour).AddDays(day)); }
    static void Visit(int day, int hour = 12) {
        GoTo(day, hour);
        Trains().CheckLevelTrain();
        Trains().UpdateLevelTrain();
    }
    // Wins what a day has to offer, as a level does.
    static bool Win(int day) {
        // Reads the level from the record, so it stays right after a refresh or with new level
        // numbers. False when the day has no record or its present was already given.
        const auto record = Saved().TrainDayData.Get(day);
        return record && Trains().TrainLevelPassed(day, record->Levels[0]).has_value();
    }
    static StorageM3Game& Saved() { return *Manager().GetStorage<StorageM3Game>(); }
    static InGameLevelSubSystem& Trains() { return InGameLevelSubSystem::Instance(); }
    static int Running() { return Saved().LevelTrainID; }
    static int Diamonds() { return UserData::Instance().GetRes(ResourceId::Diamond); }

private:
    Global<InGameLevelSubSystem> levels_;
    Global<UserData> purse_;
};

TEST_F(TrainTest, SetsOutWhenThePlayerIsReady) {
    Visit(1);
    EXPECT_EQ(Running(), 0) << "too early";
    Saved().PlayedLevelCount = 49;
    Visit(2);
    EXPECT_EQ(Running(), 0) << "too few wins";
    Saved().PlayedLevelCount = 50;
    Visit(2);
    EXPECT_EQ(Running(), 1);
    // A start on day 2 makes day 15 the fourteenth day and day 16 the first one after it.
    Visit(15);
    EXPECT_EQ(Running(), 1) << "its last day";
    Visit(16);
    EXPECT_EQ(Running(), 0);
    // Row 1 is still within its dates but has had its run, and row 2 opens on day 30.
    Visit(29);
    EXPECT_EQ(Running(), 0);
    Visit(30);
    EXPECT_EQ(Running(), 2);
}

TEST_F(TrainTest, BringsALevelADayAndKeepsTheMissedOnes) {
    Visit(2, 23);
    EXPECT_EQ(Saved().TrainDayData.Count(), 1);
    EXPECT_TRUE(Win(0));
    EXPECT_FALSE(Win(0)) << "its present comes once";
    // Only 49 hours after the first visit, yet three dates later: days go by the calendar, which
    // gives records 0 to 3.
    Visit(5, 0);
    EXPECT_EQ(Saved().TrainDayData.Count(), 4);
    EXPECT_TRUE(Win(1));
    EXPECT_EQ(Saved().TrainDayData.Get(3)->Levels[0], 104);
    // Day 3 has level 104, so a win of 105 is refused and logged as an error.
    EXPECT_FALSE(Trains().TrainLevelPassed(3, 105));
    Forgive(HasSubstr("Can't find 3 in train data"));
}

TEST_F(TrainTest, PriceAndNewLevelComeTogether) {
    Visit(2);
    EXPECT_FALSE(Trains().RefreshTrain(0, false)) << "it can still be played";
    Win(0);
    EXPECT_FALSE(Trains().RefreshTrain(0, true)) << "there are no videos";
    // One diamond short of the price: the refresh is refused and nothing is taken.
    UserData::Instance().SetRes(ResourceId::Diamond, 4);
    EXPECT_FALSE(Trains().RefreshTrain(0, false));
    EXPECT_EQ(Diamonds(), 4);
    UserData::Instance().SetRes(ResourceId::Diamond, 20);
    // The first tap takes 5 of the 20. The second finds a new level that has not been won yet, so
    // 15 remain.
    EXPECT_TRUE(Trains().RefreshTrain(0, false));
    EXPECT_FALSE(Trains().RefreshTrain(0, false)) << "a second tap";
    EXPECT_EQ(Diamonds(), 15);
    // Index 0 is the first day, an odd one, so its new level comes from level_group_odd.
    EXPECT_EQ(Saved().TrainDayData.Get(0)->Levels[0], 201);
    EXPECT_TRUE(Win(0));
    EXPECT_FALSE(Trains().RefreshTrain(0, false)) << "once a day";
}

TEST_F(TrainTest, AChestIsPaidOnce) {
    Visit(2);
    Visit(3);
    Win(0);
    EXPECT_TRUE(Trains().TakeTrainChest(2).empty());
    Win(1);
    EXPECT_EQ(Trains().TakeTrainChest(2).size(), 1u);
    EXPECT_TRUE(Trains().TakeTrainChest(2).empty());
    // 10 at the start and 1 from the chest: TakeTrainChest fills the purse itself.
    EXPECT_EQ(Diamonds(), 11);
}

TEST_F(TrainTest, WhoeverAsksForAllChestsHasToGiveThem) {
    Visit(2);
    Visit(3);
    for (const int day : {0, 1}) Win(day);
    // Unlike TakeTrainChest, this marks the chest as taken and returns its content without filling
    // the purse, so the diamonds stay at 10.
    EXPECT_EQ(Trains().CheckTrainRewards().size(), 1u);
    EXPECT_TRUE(Trains().CheckTrainRewards().empty());
    EXPECT_TRUE(Trains().TakeTrainChest(2).empty());
    EXPECT_EQ(Diamonds(), 10);
}

// A chest that he has forgotten, and a day that he has paid for and not played.
TEST_F(TrainTest, GivesWhatIsLeftWhenItComesHome) {
    Visit(2);
    Visit(3);
    for (const int day : {0, 1}) Win(day);
    ASSERT_TRUE(Trains().RefreshTrain(0, false));
    EXPECT_TRUE(Trains().GiveTrainLastReward().empty()) << "it is still on its way";
    EXPECT_FALSE(Trains().IsTrainHurry());
    // Its days ended with day 15, but the train is kept as long as it still owes something.
    Visit(20);
    EXPECT_EQ(Running(), 1);
    EXPECT_TRUE(Trains().IsTrainHurry());
    EXPECT_EQ(Trains().GiveTrainLastReward().size(), 2u);
    EXPECT_TRUE(Trains().GiveTrainLastReward().empty());
    EXPECT_EQ(Running(), 0);
    // 10, less 5 for the refresh, plus 1 from the chest. The ten coins are the present of day 0
    // alone, since Win returns presents without putting them into the purse.
    EXPECT_EQ(Diamonds(), 6);
    EXPECT_EQ(UserData::Instance().GetRes(ResourceId::Coin), 10);

    Visit(30);
    Visit(31);
    for (const int day : {0, 1}) EXPECT_TRUE(Win(day));
    EXPECT_EQ(Trains().TakeTrainChest(2).size(), 1u) << "the next one has chests of its own";
}

// Whatever the clock says in between: what he has earned stays, once.
TEST_F(TrainTest, OutlivesAWrongClock) {
    Visit(2);
    Visit(3);
    Win(0);
    // On day 60 row 2 could set out too and would overwrite the saved days. The second hour looks
    // again on the same date.
    for (const int hour : {12, 13}) {
        Visit(60, hour);
        EXPECT_EQ(Running(), 0) << "the next one leaves its days alone";
    }
    Visit(5);
    EXPECT_EQ(Running(), 1) << "it goes on";
    EXPECT_FALSE(Win(0));
    EXPECT_TRUE(Win(1));

    // A date before the start gives no day of the train, so the index stays at 3, reached on day
    // 5, and moves on by one with the next date.
    Visit(-300);
    EXPECT_EQ(Running(), 1);
    EXPECT_EQ(Trains().GetCurTrainDayIndex(), 3) << "the last day that he has reached";
    Visit(-299);
    EXPECT_EQ(Trains().GetCurTrainDayIndex(), 4);
}

// With an update its levels have got other numbers: a won day stays won, an open one can still be played.
TEST_F(TrainTest, GoesOnWhenItsLevelsHaveGone) {
    Visit(2);
    Visit(5);
    for (const int day : {0, 1}) Win(day);
    ASSERT_TRUE(Trains().RefreshTrain(0, false));
    // Levels 101 to 314 are replaced by 5001 to 5214, so the open records name levels that no
    // longer exist until the next visit.
    ReadLevels(5000);
    Visit(5);
    EXPECT_TRUE(Trains().IsTrainDayPlayedOut(1));
    EXPECT_FALSE(Trains().IsTrainDayPlayedOut(0)) << "he has paid for another level";
    for (const int day : {0, 2, 3}) {
        // Day 0 also gets its level from the ordinary row, 5001, although the paid one had come
        // from the odd row.
        EXPECT_EQ(Saved().TrainDayData.Get(day)->Levels[0], 5001 + day);
        EXPECT_TRUE(Win(day));
    }
    EXPECT_EQ(Trains().GetFinishedTrainDays(), 4);
}

TEST_F(TrainTest, EndsWithItsRowAndGoesOnWithIt) {
    auto& trains = AdDataConfigManager::Instance().table.leveltrain;
    Visit(2);
    const auto rows = std::exchange(trains, {});
    Visit(3);
    EXPECT_EQ(Running(), 0);
    trains = rows;
    Visit(4);
    EXPECT_EQ(Running(), 1);
}

TEST(AdTableTest, RefusesTrainsThatCantBePlayed) {
    const std::string good = R"("start_date": "2020-1-1", "end_date": "2099-1-1", "pay_refresh_limit": 1,
                                "pay_refresh_price": 5)";
    // Builds one row and returns its first fault, or an empty text. The argument more has to begin
    // with a comma, as it follows the last field of good.
    const auto faults = [&](const std::string& more, const std::string& bonus = Fourteen("201,10,"),
                            const std::string& chests = "4#1") {
        const auto found = Tables::Faults<AdTable>(
            R"({"bonus": [{"id": 1, "rewardid": 201, "num": 5}], "leveltrain": [{"id": 1, )" + good + more +
                R"(, "bonus": ")" + bonus + R"(", "chests": ")" + chests + R"("}]})",
            {});
        return found.empty() ? "" : found[0];
    };
    // The unchanged row must pass, or the faults below could have another cause.
    EXPECT_EQ(faults(""), "");
    EXPECT_THAT(faults(R"(, "level_per_day": 2)"), HasSubstr("a day has one level"));
    EXPECT_THAT(faults("", "201,10,"), HasSubstr("a present for each day"));
    EXPECT_THAT(faults("", Fourteen("101,5,")), HasSubstr("a present gives it back"));
    // A chest needs a day from 1 to 14 that no other chest has: 0 and 15 lie just outside, and the
    // last text uses day 4 twice.
    for (const char* chests : {"0#1", "15#1", "4#1|4#1"})
        EXPECT_THAT(faults("", Fourteen("201,10,"), chests), HasSubstr("a day of its own")) << chests;
    EXPECT_THAT(faults("", Fourteen("201,10,"), "4#2"), HasSubstr("no row 2 in \"bonus\""));
}

TEST(AdTableTest, NamesTrainsWithoutLevels) {
    // The callback answers whether a name exists, and here only the fourteenth level of way 1 does
    // not. Contains leaves room for other faults of so short a row.
    const auto faults = Tables::Faults<AdTable>(
        R"({"leveltrain": [{"id": 7, "level_group": 1, "start_date": "2020-1-1", "end_date": "2099-1-1"}]})",
        [](std::string_view, const std::string& name) { return name != "1/14"; });
    EXPECT_THAT(faults,
                testing::Contains("leveltrain, row 1 (id 7): level_group: there is no level of a way 1/14"));
}

}  // namespace
