/*
 * Plays levels whose seats hold planks or a treasure box, levels with a second board and levels
 * with a time limit. The fixture adds them as variants of the first level; the tests make triples,
 * replay or win, and compare short texts of what the seats show and what a win would bring. The
 * last test taps at random and counts the events that end a level.
 */
#include <gmock/gmock.h>

#include <random>

#include "core/events/EventDispatcher.h"
#include "engine/ui/Touch.h"
#include "support/Levels.h"
#include "tilegame/board/M3GameEvents.h"
#include "tilegame/board/M3ItemView.h"
#include "tilegame/progression/LevelDataModel.h"

using testing::_;
using testing::AllOf;
using testing::Each;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::Pair;

namespace {

// Levels that have more than tiles.
class SeatsTest : public LevelTest {
protected:
    SeatsTest() {
        // Levels 1 and 3 have planks, 2 has a treasure box, 3 leads through group 90 to a second
        // board, 4 asks for things the table lacks, and 5 has a time limit.
        AddLevels(LikeTheFirst(1, R"("blockBanner": "1,2")") + "," +
                      LikeTheFirst(2, R"("bannerTreasure": 2)") + "," +
                      LikeTheFirst(3, R"("firstStageLevelGroup": 90, "blockBanner": "3")") + "," +
                      LikeTheFirst(4, R"("blockBanner": "9", "bannerTreasure": 9)") + "," +
                      LikeTheFirst(5, R"("type": 1, "matchTime": 2, "blockBanner": "3")"),
                  R"({"id": 90, "groupType": "9501", "groupLevel": "10001"})");
    }

    // What the player sees in the first seats: "planks_1 planks_2".
    static std::string Planks() {
        std::string seen;
        for (const M3ItemView* view : Board().Owner().GetAll<M3ItemView>()) {
            // A broken plank may remain as an object, so a view counts as seen just when it is
            // active and its icon isn't fully transparent.
            const bool isShown = view->Owner().IsActive() && view->m_ItemIcon->colour.a > 0;
            if (view->m_ItemIcon->sprite.atlas != "UITileAtlas" || !isShown) continue;
            seen += (seen.empty() ? "" : " ") + view->m_ItemIcon->sprite.name;
        }
        return seen;
    }
    // "201:15 101:1", what a win would bring now.
    static std::string Treasures() {
        std::string all;
        for (ResData& reward : Board().GetAllTreasures())
            all +=
                (all.empty() ? "" : " ") + std::to_string(reward.id) + ":" + std::to_string(reward.num.Num());
        return all;
    }
};

TEST_F(SeatsTest, PlanksBreakOneByOneAndANewTryBringsThemBack) {
    Enter(1);
    // The second round starts from a replay and must find the planks whole again.
    for (const int round : {1, 2}) {
        ASSERT_TRUE(Comes(IsPlaying)) << round;
        EXPECT_EQ(Planks(), "planks_1 planks_2");
        // A triple takes one step off one plank: first planks_2 becomes planks_1, then one of the
        // two is gone.
        for (const char* left : {"planks_1 planks_1", "planks_1"}) {
            ASSERT_TRUE(TapThreeAlike());
            Play(1);
            EXPECT_EQ(Planks(), left);
        }
        Tell(M3GameEvent::M3_REPLAY_CURR_LEVEL);
        Play(0.05f);
    }
}

// However fast the triples come, one reward after the other leaves the box, and all of them count at once.
TEST_F(SeatsTest, TheTreasureBoxGivesOneRewardAfterTheOther) {
    Enter(2);
    ASSERT_TRUE(Comes(IsPlaying));
    EXPECT_EQ(Treasures(), "");
    for (const int i : {1, 2}) {
        ASSERT_TRUE(TapThreeAlike()) << i;
        // The second triple comes 0.6 seconds after the first, and both rewards must be counted by
        // then.
        Play(0.6f);
    }
    EXPECT_EQ(Treasures(), "101:1 201:5");

    // It may be taken away in the middle, and the next one begins anew.
    Tell(M3GameEvent::M3_REPLAY_CURR_LEVEL);
    ASSERT_TRUE(Comes(IsPlaying));
    // Two seconds are enough to show a reward that was still on its way out of the old box; it
    // must not arrive in the new try.
    Play(2);
    EXPECT_EQ(Treasures(), "");
    ASSERT_TRUE(TapThreeAlike());
    Play(0.4f);
    // The new box starts with its first reward again, not with the one that would have come third.
    EXPECT_EQ(Treasures(), "201:5");
}

TEST_F(SeatsTest, OnlyTheSecondBoardWinsAndPlanksKeepTheirHits) {
    Enter(3);
    ASSERT_TRUE(Comes(IsPlaying));
    ASSERT_TRUE(Win(10001));
    // Both waits are needed: play stops when the first board is won, and starting again means that
    // the second one is there.
    ASSERT_TRUE(Comes([] { return !IsPlaying(); }));
    ASSERT_TRUE(Comes(IsPlaying));
    EXPECT_FALSE(LevelDataModel::Instance().IsOver());
    const std::string planks = Planks();
    // The planks have been hit on the first board and must not be whole on the second, unlike
    // after the replay at the end.
    EXPECT_NE(planks, "planks_3");

    ASSERT_TRUE(Win(10001));
    Play(1);
    EXPECT_TRUE(LevelDataModel::Instance().IsOver());
    EXPECT_EQ(LevelDataModel::Instance().LevelResult().MoveSteps, 14);

    Tell(M3GameEvent::M3_REPLAY_CURR_LEVEL);
    ASSERT_TRUE(Comes(IsPlaying));
    EXPECT_EQ(Planks(), "planks_3");
}

TEST_F(SeatsTest, WhatTheTableLacksIsLeftOut) {
    Enter(4);
    ASSERT_TRUE(Comes(IsPlaying));
    // The level begins all the same, with nothing in its row.
    EXPECT_TRUE(Board().CollectionBanner().Items().empty());
    Forgive(HasSubstr("Can't find an item for the seats with param 9"));
}

// However fast and thoughtless somebody taps. When the time is up, a tile on its way may still fill the row.
TEST_F(SeatsTest, FastTapsLeadToAnEndOnEveryKindOfLevel) {
    std::minstd_rand random;
    int boards = 0;
    // Levels 3 and 5 come several times, because chance decides whether the first board is won and
    // a second one is reached.
    for (const int level : {1, 2, 3, 5, 3, 5, 3}) {
        SCOPED_TRACE(level);
        Enter(level);
        ASSERT_TRUE(Comes(IsPlaying));
        // Counts the ends of this one visit by their event. The handlers refer to this map and are
        // bound to the board, which goes before the map does.
        std::map<std::string, int> ends;
        for (const char* end : {M3GameEvent::M3_GAME_VICTORY, M3GameEvent::M3_GAME_FAILED_CAN_RESURRECT,
                                M3GameEvent::M3_TIME_UP})
            EventDispatcher::Instance().AddEvent(
                end, Bound(&Board(), [&ends, end](const BaseEvent&) { ++ends[end]; }));
        // A higher number at the end shows that another board has followed.
        const int first = Board().Board().Number();
        for (int frame = 0; ends.empty() && frame < 3000; ++frame) {
            const auto& open = Board().Board().TopItems();
            const int tile = open.empty() ? 0 : open[random() % open.size()]->id;
            Touch::Release((frame + 1) % 3);
            if (const auto place = Board().PlaceToTouch(tile)) Touch::Press(frame % 3, *place);
            Play(1 / 60.0f);
        }
        // Two more seconds bring out an end that is told twice or a late one.
        Play(2);
        // At least one kind of end has come, and no kind twice. Time running out and a full row
        // may both be told.
        EXPECT_THAT(ends, AllOf(Not(IsEmpty()), Each(Pair(_, 1))));
        boards += Board().Board().Number() > first;
        ComeHome();
    }
    EXPECT_GT(boards, 0) << "no second board was reached";
}

}  // namespace
