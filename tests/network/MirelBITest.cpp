/*
 * Sends game events, item changes, level results, decorations and errors through the reporting
 * calls and checks what then waits in the queue of BIManager. Events are read back as a receiver
 * would: first the serialized envelope, then the payload inside it. The queue belongs to a
 * singleton, so several tests note its length first and compare against that. Others cover the
 * list of recent item changes, the limit of the queue and the lookup of tracking rules.
 */
#include "network/MirelBI.h"

#include <functional>
#include <stdexcept>

#include "network/BIManager.h"
#include "network/LevelResultVO.h"
#include "protocol/bi.pb.h"
#include "protocol/rovanti_bi.pb.h"
#include "support/Saves.h"

namespace {

namespace Protocol = QuorraKit::Network::API::Protocol;

class MirelBITest : public SaveTest {
protected:
    // What the server will read of a waiting event.
    static std::string Told(std::size_t index) {
        // Parses twice, since the payload is itself a serialized message. A failed parse gives an
        // empty string, which matches none of the expected texts; an index past the end throws
        // from at().
        Protocol::BiEvent envelope;
        Protocol::BiEventRovanti report;
        const auto waiting = BIManager::Instance().WaitingEvents();
        if (!envelope.ParseFromString(waiting.at(index)->SerializeAsString())) return "";
        if (!report.ParseFromString(envelope.payload())) return "";
        return envelope.payload_type() + " " + report.ShortDebugString();
    }
    static std::size_t Waiting() { return BIManager::Instance().WaitingEvents().size(); }
};

TEST_F(MirelBITest, TellsTheServerWhatHappened) {
    // The numbers all differ, so that swapped fields show in the text. Some names change on the
    // way: GainCoin 9 is reported as total_coin, MoveSteps 13 as level_fail_step.
    const LevelResultVO result = {.LevelCount = 1,
                                  .LevelId = 2,
                                  .LayoutId = 3,
                                  .LevelDifficulty = 4,
                                  .LevelGroupId = 5,
                                  .LevelGroupType = 6,
                                  .RetryTime = 7,
                                  .LevelPlayTime = 8,
                                  .LevelResultStr = "pass",
                                  .GainCoin = 9,
                                  .BoostsRemoveCount = 10,
                                  .ShuffleCount = 11,
                                  .RespawnCount = 12,
                                  .MoveSteps = 13,
                                  .LevelType = 14,
                                  .LevelTypeParam = 15,
                                  .LevelTypeParam2 = 16};
    const struct {
        std::function<void()> happens;
        const char* told;
    } cases[] = {
        {[] { MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_STORY_END, "1010101", "skip", "c", "d"); },
         "game_event { game_event_type: GAME_EVENT_STORY_END data1: \"1010101\" data2: \"skip\" data3: \"c\" "
         "data4: \"d\" }"},
        {[] {
             // The count left, 5,000,000,000, doesn't fit into 32 bits and the change is negative,
             // so the case fails if one is narrowed or the other loses its sign.
             MirelBI::ItemChangeBI(201, 5'000'000'000, -30, BiEventRovanti::ITEM_CHANGE_REASON_BUILD, "a",
                                   "b", "c", "d");
         },
         "item_change { item: ITEM_COIN amount: -30 current: 5000000000 reason: ITEM_CHANGE_REASON_BUILD "
         "data1: \"a\" data2: \"b\" data3: \"c\" data4: \"d\" }"},
        {[&] { MirelBI::SendLevelInfo(result); },
         "level_info { level_count: 1 level_id: 2 layout_id: 3 level_difficulty: 4 level_group_id: 5 "
         "level_group_type: 6 retry_time: 7 level_play_time: 8 level_result: \"pass\" total_coin: 9 "
         "boosts_remove: 10 respawn_count: 12 level_fail_step: 13 level_type: 14 level_type_subparam: 15 "
         "level_type_subparam2: 16 shuffle_count: 11 }"},
        {[] { MirelBI::SendDecorBI(1, 2, 400189, "sofa", true); },
         "decoration { feature: \"purchase_style\" room_id: 1 room_enter_time: 2 room_item_id: 400189 "
         "item_style_id: \"sofa\" }"},
    };
    for (const auto& [happens, told] : cases) {
        happens();
        EXPECT_EQ(Told(Waiting() - 1), std::string("BiEventRovanti common { } ") + told);
    }
}

TEST_F(MirelBITest, TellsAFirstStepOnce) {
    Start();
    // Counted after Start, so that whatever Start itself reports stays out of the sum. Two steps
    // told twice must add two events, not four.
    const std::size_t before = Waiting();
    for (int time = 0; time < 2; ++time) {
        MirelBI::SendFunnelGameEvent(BiEventRovanti::GAME_EVENT_PRIVACY);
        MirelBI::SendFunnelGameEvent(BiEventRovanti::GAME_EVENT_ENTER_MAIN);
    }
    EXPECT_EQ(Waiting(), before + 2);
}

TEST_F(MirelBITest, KeepsQuietAboutAResourceThatTheServerDoesNotFollow) {
    const std::size_t before = Waiting();
    // An id without a counterpart is logged and adds nothing to the queue; asked for its name, the
    // lookup gives an empty string and doesn't throw.
    MirelBI::ItemChangeBI(1, 4, -1, BiEventRovanti::ITEM_CHANGE_REASON_LEVEL_BOOST_USE);
    EXPECT_EQ(Errors(), "Unknown itemchange bi item 1");
    EXPECT_EQ(Waiting(), before);
    EXPECT_EQ(MirelBI::ItemID2BIString(1), "");
    EXPECT_EQ(Errors(), "Unknown itemchange bi item 1");
    for (const auto& [id, name] :
         {std::pair(2, "ITEM_REMOVE"), {302, "ITEM_ENERGY_INFINITE"}, {1002, "ITEM_TILE"}})
        EXPECT_EQ(MirelBI::ItemID2BIString(id), name);
}

// Whoever wonders where the coins went sees the last hundred changes.
TEST_F(MirelBITest, RemembersWhereTheCoinsWent) {
    // The coins left run from 999 down to 899, which makes 101 entries. The list holds 100, so 999
    // has gone and 998 leads.
    for (int coins = 1; coins <= 101; ++coins)
        MirelBI::ItemChangeBI(201, 1000 - coins, -1, BiEventRovanti::ITEM_CHANGE_REASON_BUILD, "sofa");
    const auto& changes = MirelBI::LastItemChanges();
    EXPECT_EQ(changes.size(), 100u);
    EXPECT_EQ(changes.front().left, 998);
    EXPECT_EQ(changes.back().left, 899);
    EXPECT_EQ(changes.back().item + changes.back().reason + changes.back().data, "CoinBuildsofa");
}

TEST_F(MirelBITest, TellsOfAnErrorWithWhatHasLedToIt) {
    const std::size_t before = Waiting();
    try {
        try {
            throw std::out_of_range("the cause");
        } catch (...) {
            // Attaches the cause to the error, so the outer catch receives both in one exception.
            // One call of SendException then has to queue two events, the outer error first.
            std::throw_with_nested(std::runtime_error("the error"));
        }
    } catch (const std::exception& error) {
        BIManager::Instance().SendException(error, "CListMail");
        // Under this protocol nothing is queued; otherwise a failing upload would feed the queue
        // that it is meant to empty.
        BIManager::Instance().SendException(error, "CSendEvents");
    }
    ASSERT_EQ(Waiting(), before + 2) << "an upload doesn't report itself";
    for (const char* message : {"the error", "the cause"}) {
        Protocol::BiEventCommon report;
        // The fifth letter tells the messages apart: 'e' gives offset 0, 'c' gives offset 1. The
        // payload is a BiEventCommon here, which Told doesn't read.
        const auto& event = *BIManager::Instance().WaitingEvents().at(before + (message[4] == 'c'));
        ASSERT_TRUE(report.ParseFromString(event.payload()));
        EXPECT_EQ(report.error_event().errmsg(), message);
        EXPECT_EQ(report.error_event().protocol(), "CListMail");
    }
}

TEST_F(MirelBITest, KeepsTheNewestEventsWhenNobodyFetchesThem) {
    // Sends 4097 events, one more than the queue holds. Number 0 is dropped, so index 0 reads 1
    // and index 4095 reads 4096.
    for (int number = 0; number <= 4096; ++number)
        MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_STORY, std::to_string(number));
    const std::string story =
        "BiEventRovanti common { } game_event { game_event_type: GAME_EVENT_STORY data1: ";
    EXPECT_EQ(Waiting(), 4096u);
    EXPECT_EQ(Told(0), story + "\"1\" }");
    EXPECT_EQ(Told(4095), story + "\"4096\" }");
}

TEST(BIManagerTest, FindsTheRuleOfAMilestoneHoweverItIsSpelt) {
    // Both spellings must lead to the same entry, hence the comparison of pointers. A name without
    // a rule gives null.
    const auto* rule = BIManager::GetThirdPartyTrackingConfig("GAME_EVENT_PASS_LV10");
    ASSERT_TRUE(rule);
    EXPECT_EQ(BIManager::GetThirdPartyTrackingConfig("GameEventPassLv10"), rule);
    EXPECT_FALSE(BIManager::GetThirdPartyTrackingConfig("GAME_EVENT_APP_PAUSE"));
}

}  // namespace
