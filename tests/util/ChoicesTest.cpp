#include <gmock/gmock.h>

#include "activity/Activity.h"
#include "storage/resources/ResData.h"
#include "support/World.h"
#include "tilegame/progression/NextLevel.h"
#include "util/CommonUtils.h"
#include "util/QualitySubSystem.h"
#include "util/TavikUtils.h"
#include "util/Utils.h"
#include "util/formats/RandomSource.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Pair;

namespace {

// An event whose next level is this one, or the main stream's for 0.
class Event : public Activity {
public:
    Event(ActivityType type, int level) : Activity(type), level_(level) {}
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
    for (int i = 0; i < 20; ++i) {
        EXPECT_EQ(Utils::RandomByWeight({0, 5, 0}, random), 1);
        EXPECT_EQ(Utils::RandomByWeight(std::map<int, int>{{7, 0}, {9, 5}, {12, 0}}, random), 9);
        EXPECT_EQ(TavikUtils::RandomIndexByWeight({"0", "0", "7"}, random), 2);
    }
    EXPECT_EQ(Utils::RandomByWeight(std::map<int, int>{{7, 0}, {9, 0}}, random), 9);
    EXPECT_EQ(Utils::RandomByWeight(std::map<int, int>{}, random), 0);
    EXPECT_THROW(TavikUtils::RandomIndexByWeight({"1", "much"}, random), std::invalid_argument);
}

using RewardTextTest = WorldTest;

TEST_F(RewardTextTest, GivesAmounts) {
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

TEST_F(RewardTextTest, GivesRecordsOrNoneOfThem) {
    const auto rewards = CommonUtils::ConvertString2CommonResData("201:100#101:8,5", '#', ':');
    ASSERT_EQ(rewards.size(), 2u);
    EXPECT_EQ(rewards[0].num.max, 100);
    EXPECT_EQ(rewards[1].id, 101);
    EXPECT_EQ(rewards[1].num.min, 5);
    EXPECT_EQ(rewards[1].num.max, 8);

    EXPECT_THAT(CommonUtils::ConvertString2CommonResData(""), IsEmpty());
    for (const char* faulty : {"201,100#xyz,5", "201,100#101"}) {
        EXPECT_THAT(CommonUtils::ConvertString2CommonResData(faulty), IsEmpty());
        EXPECT_THAT(Errors(), HasSubstr(faulty));
    }
}

}  // namespace
