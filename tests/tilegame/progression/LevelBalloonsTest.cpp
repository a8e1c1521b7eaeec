/*
 * Checks when a balloon with an offer appears during a level: a gift by chance after a triple, or
 * a refund once enough has been paid. The calls share the saved game, the luck and the clock,
 * which the cases move by hand. Begin starts a level and its counts anew, while what was bought
 * stays in the saved game and counts for the day.
 */
#include "tilegame/progression/LevelBalloons.h"

#include <gmock/gmock.h>

#include "config/tables/MainDataConfigManager.h"
#include "engine/time/Clock.h"
#include "storage/records/StorageM3Game.h"
#include "support/Day.h"
#include "support/Saves.h"
#include "util/formats/RandomSource.h"

namespace {

// Chance as a test wants it: a draw below 50, or above.
class Luck : public RandomSource {
public:
    bool isGood = true;
    int draws = 0;
    int Draw(int end) override { return ++draws, isGood ? 0 : end - 1; }
};

class LevelBalloonsTest : public SaveTest {
protected:
    LevelBalloonsTest() {
        SetDate({2030, 3, 14, 12});
        Start();
        Begin();
    }
    void Begin() { balloons.Begin({&gift, &refund}, {.balloonInterval = 30, .balloonMaxCount = 2}); }

    InGameBalloon* TripleGone() { return balloons.TripleGone({saved, luck, isParcelOpen}); }
    InGameBalloon* Revive(int cost) {
        return balloons.Paid(cost, BalloonScoreObject::Revive, {saved, luck, isParcelOpen});
    }
    static void Wait(double seconds) { Clock::Advance(seconds); }

    BalloonDataJson gift{.id = 1, .chance = 50, .time = 75, .startTime = 10, .endTime = 500, .maxCount = 2};
    BalloonDataJson refund{
        .id = 2, .type = 1, .chance = 50, .score = 30, .time = 60, .endTime = 9999, .maxCount = 9};
    StorageM3Game saved;
    Luck luck;
    bool isParcelOpen = false;
    LevelBalloons balloons;
};

TEST_F(LevelBalloonsTest, ATripleMayBringOneNowAndThen) {
    EXPECT_FALSE(TripleGone()) << "too early";
    // Before the start time of 10 seconds chance isn't even asked, so no draw is spent.
    EXPECT_EQ(luck.draws, 0);
    Wait(10);
    luck.isGood = false;
    EXPECT_FALSE(TripleGone());
    luck.isGood = true;
    ASSERT_TRUE(TripleGone());
    EXPECT_EQ(balloons.Current()->ID(), 1);
    EXPECT_EQ(balloons.Current()->GetLeftTimeString(), "01:15");
    EXPECT_FALSE(TripleGone()) << "one at a time";

    Wait(76);
    EXPECT_TRUE(balloons.Current()->IsTimeup());
    balloons.OutOfTime();
    Wait(29);
    EXPECT_FALSE(TripleGone()) << "a pause between two";
    Wait(1);
    isParcelOpen = true;
    EXPECT_FALSE(TripleGone());
    isParcelOpen = false;
    EXPECT_TRUE(TripleGone());
    balloons.OutOfTime();
    Wait(30);
    // Neither balloon was bought, so this is the level's own limit of two and not the limit for
    // the day.
    EXPECT_FALSE(TripleGone()) << "twice in a level";
}

TEST_F(LevelBalloonsTest, WhatTheLevelHasCostIsOfferedBack) {
    luck.isGood = false;
    EXPECT_FALSE(Revive(20));
    // 20 is below the score of 30, and with the second revive 40 passes it. The luck is still bad
    // here, so only the rule for the first one can bring it.
    ASSERT_TRUE(Revive(20)) << "the first one ever comes for certain";
    balloons.Bought(saved);
    Wait(60);
    luck.isGood = true;
    EXPECT_FALSE(Revive(20)) << "it takes new costs";
    ASSERT_TRUE(Revive(20));
    EXPECT_EQ(saved.BalloonGotNumber, 1);
    files["Configs/Home/globaldata"] = R"({"global": [{"ReviveCost": 20}], "resource": [], "boosts": []})";
    MainDataConfigManager::Instance().InitConfigs();
    // Four revives of 20 were paid, but the first two were settled by the balloon that was bought,
    // which leaves 40.
    EXPECT_EQ(balloons.Current()->GetRewards().at(0).num.Num(), 40) << "the others have been paid back";
}

TEST_F(LevelBalloonsTest, ParcelsOfADayAreLimitedUntilThreeInTheMorning) {
    Wait(10);
    for (int i : {1, 2}) {
        ASSERT_TRUE(TripleGone()) << i;
        balloons.Bought(saved);
        Wait(30);
    }
    // A new level clears the level's count. The two parcels bought on this day still use up the
    // gift's maximum of 2.
    Begin();
    Wait(10);
    EXPECT_FALSE(TripleGone());
    SetDate({2030, 3, 15, 2, 59});
    EXPECT_FALSE(TripleGone());
    SetDate({2030, 3, 15, 3});
    EXPECT_TRUE(TripleGone());
    // The new day has also set the saved count back to 0.
    EXPECT_EQ(saved.BalloonGotNumber, 0);
}

}  // namespace
