/*
 * Checks the small decisions and conversions of the game, mostly through tables of cases: which
 * level comes next, how well a device can draw, what a weighted draw picks, and what a reward text
 * means. Where chance is involved, a test either leaves only one possible result, repeats the draw
 * often enough, or deals the numbers itself through Dealt. Texts that can't be read are treated
 * differently from function to function, as throwing, as zero, as skipped or as an empty list, and
 * the tests fix which is which.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <functional>
#include <limits>
#include <set>

#include "activity/Activity.h"
#include "assets/spare/myHelp.h"
#include "game/start/QualitySubSystem.h"
#include "network/TavikUtils.h"
#include "storage/resources/ResData.h"
#include "support/World.h"
#include "tilegame/progression/NextLevel.h"
#include "util/CommonUtils.h"
#include "util/Utils.h"
#include "util/formats/RandomSource.h"
#include "util/spare/CollectionExtensions.h"

using testing::AnyOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Pair;
using testing::UnorderedElementsAre;

namespace {

// An event whose next level is this one, or the main stream's for 0.
class Event : public Activity {
public:
    Event(ActivityType type, int level) : Activity(type), level_(level) {}
    // Level 0 makes an event that takes part but doesn't want to bring a level.
    bool Change2ActivityLevel() const override { return level_ != 0; }
    int GetCurActivityLevelID() const override { return level_; }

private:
    int level_;
};

TEST(NextLevelTest, IsTheMainStreamsUnlessAnEventBringsItsOwn) {
    constexpr int main = 10500, loop = 10200;
    constexpr auto none = ActivityType::ActivityNone;
    Event quiet(ActivityType::SummerBeach, 0), beach(ActivityType::SummerBeach, 71),
        easter(ActivityType::Easter2022, 82);
    // An offer holds the main stream's level, the loop level for when all is passed, whether
    // events want the main stream, and the events. Events count only if withEvents is true. In the
    // last case quiet comes last but wants nothing, so beach decides with 71 and even the loop
    // level gives way. With quiet alone the flag decides between loop and main.
    const struct {
        const char* when;
        LevelOffer offer;
        bool withEvents;
        int level;
        ActivityType event;
    } cases[] = {
        {"on the way", {main}, false, main, none},
        {"all passed", {main, loop}, false, loop, none},
        {"all passed, events want the main stream", {main, loop, true, {&quiet}}, true, loop, none},
        {"all passed, events don't", {main, loop, false, {&quiet}}, true, main, none},
        {"an event's level isn't asked for", {main, {}, false, {&beach}}, false, main, none},
        {"the last event decides", {main, {}, false, {&beach, &easter}}, true, 82, ActivityType::Easter2022},
        {"only those that want to",
         {main, loop, true, {&beach, &quiet}},
         true,
         71,
         ActivityType::SummerBeach}};
    for (const auto& [when, offer, withEvents, level, event] : cases) {
        const NextLevel next = ChooseNextLevel(offer, withEvents);
        EXPECT_EQ(next.id, level) << when;
        EXPECT_EQ(next.event, event) << when;
    }
}

TEST(QualityTest, OnlyDevicesThatSayTheyAreWeakGetLess) {
    using enum QualitySubSystem::QualityLevel;
    // Less than 1250 megahertz or less than 1200 megabytes is weak, and one of them is enough. A 0
    // means that the device doesn't say, which isn't held against it.
    const struct {
        int megahertz, megabytes;
        QualitySubSystem::QualityLevel level;
    } cases[] = {{0, 0, MobileHigh},   {1249, 4096, Medium}, {1250, 0, MobileHigh},
                 {2000, 1199, Medium}, {0, 1199, Medium},    {2000, 1200, MobileHigh}};
    for (const auto& [megahertz, megabytes, level] : cases)
        EXPECT_EQ(QualitySubSystem::LevelFor(megahertz, megabytes), level) << megahertz << " " << megabytes;
}

TEST(WeightTest, WhatWeighsNothingIsNotDrawn) {
    RandomSource random;
    // Only one entry in each call has any weight, so the result is certain whatever is drawn.
    // Lists answer with an index, maps with a key.
    for (int i = 0; i < 20; ++i) {
        EXPECT_EQ(Utils::RandomByWeight({0, 5, 0}, random), 1);
        EXPECT_EQ(Utils::RandomByWeight(std::map<int, int>{{7, 0}, {9, 5}, {12, 0}}, random), 9);
        EXPECT_EQ(TavikUtils::RandomIndexByWeight({"0", "0", "7"}, random), 2);
    }
    // When nothing has weight the last key is returned, and 0 when there is no key at all.
    EXPECT_EQ(Utils::RandomByWeight(std::map<int, int>{{7, 0}, {9, 0}}, random), 9);
    EXPECT_EQ(Utils::RandomByWeight(std::map<int, int>{}, random), 0);
    EXPECT_THROW(TavikUtils::RandomIndexByWeight({"1", "much"}, random), std::invalid_argument);
}

TEST(WeightTest, DrawsOnlyWhatIsOffered) {
    RandomSource random;
    std::set<int> drawn, only;
    for (int i = 0; i < 200; ++i) {
        // The steps from 0 are 4 and 8, and the upper end counts too although no step meets it.
        // With a step of 0 only both ends remain. After 200 draws each of these values has almost
        // certainly come up.
        drawn.insert(TavikUtils::RandomCountByStep(0, 10, 4, random));
        only.insert(TavikUtils::RandomCountByStep(3, 7, 0, random));
        // The numbers are distinct and the upper bound is excluded, so three from -1 up to 2 must
        // be all of -1, 0 and 1.
        EXPECT_THAT(CommonUtils::GenerateRandom(3, -1, 2), UnorderedElementsAre(-1, 0, 1));
    }
    EXPECT_THAT(drawn, ElementsAre(0, 4, 8, 10));
    EXPECT_THAT(only, ElementsAre(3, 7));
    EXPECT_THAT(CommonUtils::GenerateRandom(0, 0, 3), IsEmpty());
    // Four distinct numbers out of three, one out of an empty range, and a negative count can't be
    // delivered. Asking an empty range for nothing, as above, is fine.
    for (const auto& [count, min, max] : {std::tuple{4, 0, 3}, {1, 5, 5}, {-1, 0, 3}})
        EXPECT_THROW(CommonUtils::GenerateRandom(count, min, max), std::out_of_range);
}

// Chance that comes as a test wants it.
struct Dealt {
    // Handed out from the front, one for each draw. There must be as many as the tested code
    // draws, since Draw doesn't expect an empty list.
    std::vector<int> draws;
    int Draw(int end) {
        const int drawn = draws.front();
        draws.erase(draws.begin());
        // A number that real chance couldn't have drawn would prove nothing, so it makes the test
        // fail.
        EXPECT_LT(drawn, end);
        return drawn;
    }
};

TEST(WeightTest, EachItemIsAsLikelyAsItsWeight) {
    // Together they weigh 5: the draws 0 to 2 belong to index 0, 3 and 4 to index 2, and none to
    // index 1. A sum of 0 lets the function add up the weights itself.
    const std::vector<int> weights = {3, 0, 2};
    const auto choose = [&](int draw, int sum) {
        Dealt source{{draw}};
        return IListExtensions::WeightedSelectionIndex(weights, sum, std::identity(), source);
    };
    for (const auto& [draw, index] : {std::pair{0, 0u}, {2, 0u}, {3, 2u}, {4, 2u}})
        EXPECT_EQ(choose(draw, 0), index) << draw;
    // With a claimed sum of 10 the draw 5 is possible, but it lies beyond the real weights, and
    // that throws instead of picking some item.
    EXPECT_THROW(choose(5, 10), std::invalid_argument);

    RandomSource random;
    const std::vector<float> shares = {0, 0.25f, 0};
    for (int i = 0; i < 20; ++i)
        EXPECT_EQ(IListExtensions::WeightedSelection(shares, 0.0f, std::identity(), random), 0.25f);
    const std::vector<int> nothing;
    EXPECT_THROW(IListExtensions::WeightedSelection(nothing, 0, std::identity(), random), std::logic_error);
    EXPECT_THROW(IListExtensions::Random(nothing, random), std::out_of_range);
}

TEST(OrderTest, ShufflingLosesNothing) {
    RandomSource random;
    std::vector<int> numbers = {1, 2, 3, 4, 5};
    std::set<std::vector<int>> orders;
    // Each round sends the list through all three ways of shuffling, two in place and one that
    // returns a new list. Five numbers have 120 orders, so 50 rounds that gave no more than 20
    // different ones would be suspicious.
    for (int i = 0; i < 50; ++i) {
        IListExtensions::Shuffle(numbers, random);
        Algorithm::ShuffleInPlace(numbers, random);
        numbers = CommonUtils::RandomSortList(numbers, random);
        EXPECT_THAT(numbers, UnorderedElementsAre(1, 2, 3, 4, 5));
        orders.insert(numbers);
    }
    EXPECT_GT(orders.size(), 20u);
    numbers = {1, 2, 3, 4, 5};
    // Only the positions from 3 up to but not including 5 may change.
    IListExtensions::Shuffle(numbers, random, 3, 5);
    EXPECT_THAT(numbers, ElementsAre(1, 2, 3, AnyOf(4, 5), AnyOf(4, 5)));
    // The first of equal items stays, in its old place.
    EXPECT_THAT(myHelp::ClearRepetition<int>({3, 1, 3, 2, 1}), ElementsAre(3, 1, 2));

    std::map<int, std::string> rooms = {{1, "attic"}, {2, "cellar"}, {3, "attic"}};
    // Of several keys with the same value the last one counts. RemoveByValue takes away only that
    // entry, so the attic under 1 is still there at the end.
    EXPECT_EQ(DictionaryExtensions::FindKeyByValue(rooms, "attic"), 3);
    EXPECT_TRUE(DictionaryExtensions::RemoveByValue(rooms, "attic"));
    EXPECT_FALSE(DictionaryExtensions::RemoveByValue(rooms, "garden"));
    // Keys that exist keep their value: 2 remains the cellar, and only 4 is added.
    CommonUtils::Merge(rooms, {{2, "garden"}, {4, "garden"}});
    EXPECT_THAT(rooms, ElementsAre(Pair(1, "attic"), Pair(2, "cellar"), Pair(4, "garden")));
}

using RewardTextTest = WorldTest;

TEST_F(RewardTextTest, GivesAmounts) {
    // Records are parted by #, and the last number of a record is its amount: "201,100,50" gives
    // 50. A record with a negative id or without an amount is skipped. An id that comes twice
    // keeps its first place but takes the later amount.
    const struct {
        const char* text;
        std::vector<std::pair<int, int>> amounts;
    } cases[] = {{"201,100", {{201, 100}}},
                 {"301, 2#201,100", {{301, 2}, {201, 100}}},
                 {"201,100,50#101,5#-1,7#202", {{201, 50}, {101, 5}}},
                 {"201,1#101,5#201,3", {{201, 3}, {101, 5}}}};
    for (const auto& [text, amounts] : cases)
        EXPECT_EQ(CommonUtils::RewardStringToData(text), amounts) << text;
    EXPECT_THAT(CommonUtils::RewardStringToData("201:5;101:6", ';', ':'),
                ElementsAre(Pair(201, 5), Pair(101, 6)));
    EXPECT_THROW(CommonUtils::RewardStringToData("201,many"), std::invalid_argument);
}

TEST_F(RewardTextTest, AWrongNumberIsNothing) {
    files["Settings/ConfigurationController"] = "{}";
    // An empty text is 0 without an error; the error below comes from the "x" alone.
    EXPECT_EQ(CommonUtils::StringToInt(""), 0);
    EXPECT_THAT(CommonUtils::StringToIntList("4,x,-1"), ElementsAre(4, 0, -1));
    EXPECT_EQ(Errors(), "not a number: \"x\"");
    EXPECT_EQ(CommonUtils::StringToInt("12a"), 0);
    Forgive(HasSubstr("12a"));

    // A table is good for a while after it was fetched, unless somebody has written nonsense.
    const auto isGood = [](std::int64_t second) {
        return CommonUtils::IsLocalConfigValid(fmt::to_string(second));
    };
    // The stored second must still lie ahead; the present one is already too late. The smallest
    // and the largest number make sure that the comparison doesn't overflow.
    EXPECT_TRUE(isGood(Utils::TotalSeconds() + 1));
    EXPECT_FALSE(isGood(Utils::TotalSeconds()));
    EXPECT_FALSE(isGood(std::numeric_limits<std::int64_t>::min()));
    EXPECT_TRUE(isGood(std::numeric_limits<std::int64_t>::max()));
    EXPECT_FALSE(CommonUtils::IsLocalConfigValid("yesterday"));
}

TEST_F(RewardTextTest, GivesRecordsOrNoneOfThem) {
    const auto rewards = CommonUtils::ConvertString2CommonResData("201:100#101:8,5", '#', ':');
    ASSERT_EQ(rewards.size(), 2u);
    EXPECT_EQ(rewards[0].num.max, 100);
    EXPECT_EQ(rewards[1].id, 101);
    // The two bounds may come in any order: "8,5" reaches from 5 to 8.
    EXPECT_EQ(rewards[1].num.min, 5);
    EXPECT_EQ(rewards[1].num.max, 8);

    EXPECT_THAT(CommonUtils::ConvertString2CommonResData(""), IsEmpty());
    // One faulty record costs the whole list, and the error quotes the whole text. Unlike in
    // RewardStringToData, an id without a number is a fault here.
    for (const char* faulty : {"201,100#xyz,5", "201,100#101"}) {
        EXPECT_THAT(CommonUtils::ConvertString2CommonResData(faulty), IsEmpty());
        Forgive(HasSubstr(faulty));
    }
}

}  // namespace
