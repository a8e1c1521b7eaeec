/*
 * Reports numbered events through BIManager, drives the game by frames and reads from the server's
 * own database what has arrived. An event waits in the queue, leaves in a CSendEvents upload once
 * the player has agreed, and lies in the preference local_bi as a backup meanwhile. The later
 * tests have no such server: they read the waiting events themselves, to see how sessions, pauses,
 * errors and other reports are worded. Time passes for the game only as fast as the tests' frames
 * and clock settings say, so hours take moments.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <cstdlib>
#include <thread>

#include "engine/data/Preferences.h"
#include "engine/system/Program.h"
#include "engine/time/Clock.h"
#include "network/BIManager.h"
#include "network/account/AccountManager.h"
#include "protocol/bi.pb.h"
#include "support/Game.h"
#include "support/Server.h"
#include "util/formats/Base64.h"

namespace {

using Program::Reachability;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

constexpr std::int64_t day = 86'400'000;

// A game that reports numbers, and what its server makes of them.
class EventUploadTest : public ServerTest {
protected:
    // BIManager isn't started for reporting here: each test does that itself, before or after the
    // player agrees.
    EventUploadTest() {
        Preferences::Open(folder / "device");
        Start();
    }

    static BIManager& Reports() { return BIManager::Instance(); }
    static void Report(int first, int last) {
        for (int number = first; number <= last; ++number)
            Reports().SendCommonGameEvent({}, {std::to_string(number)});
    }
    static void Agree() { Preferences::SetInt("GDPR", 1); }
    // So many seconds, with time for an answer after each.
    static void Pass(int seconds) {
        // The condition holds when it is asked for the 21st time, so Comes serves as a short pause
        // in real time, in which the server can answer.
        for (int i = 0; i < seconds; ++i) {
            Frame(1);
            Comes([frames = 0]() mutable { return ++frames > 20; });
        }
    }
    // Each look at the database also moves the game on by a second, since without frames no batch
    // would leave. More events than asked for may have come by then.
    bool Arrives(std::size_t count) {
        return Comes([&] {
            Frame(1);
            return Counted().size() >= count;
        });
    }
    // A column of the numbers that the server has counted, in their order.
    std::vector<std::int64_t> Counted(const std::string& column = "sequence") {
        // Events without params, such as the sessions that the game reports unasked, would spoil
        // the numbers and are left out. The rowid gives the order in which the server stored them.
        std::vector<std::int64_t> values;
        for (const auto& row :
             memory_.Run("SELECT " + column + " FROM events WHERE event LIKE '%params%' ORDER BY rowid"))
            values.push_back(row.Number(0));
        return values;
    }
    // Requests hands out what has come since it was last asked, so each call counts anew: one test
    // finds more than ten uploads and later exactly six.
    std::size_t Uploads() {
        const auto requests = server.Requests();
        return std::size_t(std::ranges::count(requests, "CSendEvents"));
    }

private:
    Database memory_{folder / "server/server.db"};
};

TEST_F(EventUploadTest, NothingLeavesBeforeThePlayerHasAgreed) {
    Reports().Start();
    Report(1, 3);
    // Far longer than the 18 seconds in which a batch leaves below. What was reported before the
    // consent is kept and goes out after it.
    Pass(40);
    EXPECT_THAT(server.Requests(), IsEmpty());
    Agree();
    EXPECT_TRUE(Arrives(3));
}

TEST_F(EventUploadTest, ALongQueueLeavesInBatches) {
    Agree();
    Reports().Start();
    Report(1, 4200);
    EXPECT_THAT(Reports().WaitingEvents(), SizeIs(4096)) << "only the newest are kept";
    // 18 seconds are enough for one batch of 128 but not for two, so the exact size shows that
    // batches keep their distance.
    for (const std::size_t count : {128, 256}) {
        Pass(18);
        EXPECT_TRUE(Comes([&] { return Counted().size() >= count; }));
        EXPECT_THAT(Counted(), SizeIs(count));
    }
    // 4096 - 256 = 3840 events still wait, so their backup must not have gone with the batches
    // that were counted.
    Preferences::Flush();
    EXPECT_TRUE(Preferences::Has("local_bi"));
}

TEST_F(EventUploadTest, OnlyARefusalUsesUpTheAttempts) {
    Agree();
    Reports().Start();
    Program::SetNetwork(Reachability::None);
    Report(1, 2);
    // Bare frames will do instead of Pass, as no answer can come without a network.
    for (int second = 0; second < 3600; ++second) Frame(1);
    Program::SetNetwork(Reachability::LocalNetwork);
    // Ten failed answers and the upload that gets through make at least eleven. A status of 503 is
    // no refusal, so the batch outlives more of them than the six refusals below.
    server.Misbehave({.status = 503}, 10);
    EXPECT_TRUE(Arrives(2)) << "an hour without a server has cost something";
    EXPECT_GT(Uploads(), 10u);

    // The sixth refusal gives the batch up: the queue is empty, and its backup goes too. Events 3
    // and 4 are lost, so the three that are counted in the end are 1, 2 and 5.
    server.Misbehave({.code = 18}, 6);
    Report(3, 4);
    EXPECT_TRUE(Comes([] {
        Frame(1);
        return Reports().WaitingEvents().empty();
    })) << "a refused batch stands in the way for ever";
    EXPECT_EQ(Uploads(), 6u);
    EXPECT_FALSE(Preferences::Has("local_bi"));
    Report(5, 5);
    EXPECT_TRUE(Arrives(3));
}

// Whoever signs in as somebody else leaves his past to the one that he was.
TEST_F(EventUploadTest, WhatWaitsStaysThatOfThePlayerWhoHasDoneIt) {
    Agree();
    Reports().Start();
    Common().PlayerId = 7;
    Report(1, 2);
    // This has to come before the new id is set, because the waiting events take the id of the
    // moment: 7 for the first two.
    AccountManager::Instance().PlayerChanging();
    Common().PlayerId = 8;
    Report(3, 3);
    EXPECT_TRUE(Arrives(3));
    EXPECT_THAT(Counted("player"), ElementsAre(7, 7, 8));
}

// So the makers compare what they try out. A game may add more.
TEST_F(EventUploadTest, EachEventSaysInWhichGroupsItsPlayerIs) {
    // Without the player's consent nothing leaves, so the event is still there for the backup.
    Reports().Start();
    Reports().SetUserGroupDic(BIManager::Texts{{"shop", "2"}});
    Reports().SetCommonExtraFiller([](BIManager::Texts& extras) { extras["weather"] = "rain"; });
    Reports().SetCommonExtraFiller({});  // An empty one takes nobody's place.
    Report(1, 1);
    // A change of player also writes the queue to local_bi, as a CSendEvents message in Base64.
    // The newest event is its last.
    AccountManager::Instance().PlayerChanging();
    QuorraKit::Network::API::Protocol::CSendEvents kept;
    ASSERT_TRUE(kept.ParseFromString(Base64::Decode(Preferences::GetText("local_bi"))));
    const auto& facts = kept.bi_events().rbegin()->common();
    EXPECT_EQ(facts.user_groups().at("shop"), "2");
    EXPECT_EQ(facts.common_extras().at("weather"), "rain");
}

TEST_F(EventUploadTest, EventsHaveTheServersTimeWhateverTheDevicesClockSays) {
    Agree();
    const std::int64_t now = std::int64_t(GameServer::Now());
    // One clock stands at the second day of 1970, the other 5000 days ahead. A day of tolerance
    // tells either from the server's time.
    for (const std::int64_t clock : {std::int64_t(day), now + 5000 * day}) {
        Clock::SetWallTime(clock);
        Reports().Start();
        Report(1, 1);
        const std::size_t before = Counted().size();
        EXPECT_TRUE(Arrives(before + 1));
        EXPECT_NEAR(double(Counted("created_at").back()), double(now), double(day));
        Pass(1);
    }
    // After some silent hours the last answer's time is no use any more.
    Program::SetNetwork(Reachability::None);
    // Three hours pass for the game but hardly a moment for the server. A time carried on from the
    // old answer would be off by 10'800'000 milliseconds, far beyond the 600'000 allowed below.
    Frame(3 * 3600);
    Program::SetNetwork(Reachability::LocalNetwork);
    Report(2, 2);
    EXPECT_TRUE(Arrives(3));
    EXPECT_NEAR(double(Counted("created_at").back()), double(now), 600'000);
}

// The game that anybody can build tells nobody anything.
using GameWithoutServerTest = GameTest;
TEST_F(GameWithoutServerTest, KeepsNoReports) {
    for (int i = 0; i < 3600; ++i) Frame(1);
    // Even a backup that is asked for outright must leave nothing behind.
    BIManager::Instance().LocalBackupImmediately();
    EXPECT_THAT(BIManager::Instance().WaitingEvents(), IsEmpty());
    EXPECT_FALSE(Preferences::Has("local_bi") || Preferences::Has("session_state"));
}

// ---- Sessions and errors ----

class CommonEventsTest : public SaveTest {
protected:
    // Sessions subtracts this same beginning, so its ends can be read as minutes of the test.
    CommonEventsTest() { Clock::SetWallTime(20'000 * day); }

    using Payload = QuorraKit::Network::API::Protocol::BiEventCommon;
    // What waits, from the first event on that hasn't been looked at yet.
    std::vector<Payload> Told() {
        // known_ is a place counted from the front of the queue, which holds only as long as no
        // event leaves it. Nothing is sent in these tests.
        std::vector<Payload> told;
        const auto waiting = BIManager::Instance().WaitingEvents();
        for (; known_ < waiting.size(); ++known_)
            told.emplace_back().ParseFromString(waiting[known_]->payload());
        return told;
    }
    // The ends of the sessions that were told, in minutes since the test began.
    std::vector<std::int64_t> Sessions() {
        std::vector<std::int64_t> ends;
        for (const Payload& event : Told())
            if (event.has_session_event())
                ends.push_back((std::int64_t(event.session_event().session_end_time()) - 20'000 * day) /
                               60'000);
        return ends;
    }
    // Steps of half a minute are far too short to count as a break.
    static void Pass(int minutes) {
        for (int i = 0; i < 2 * minutes; ++i) Frame(30);
    }

private:
    std::size_t known_ = 0;
};

// A break lies between 29 and 31 minutes. The session ends with the last frame before it, at 10 +
// 29 = 39, and the next begins at 70. The 362 minutes that follow exceed six hours once, which
// gives one more end.
TEST_F(CommonEventsTest, ASessionEndsWithABreakOrAfterSixHours) {
    Start();
    BIManager::Instance().Start();
    // An end time of 0 lies 20'000 days before the test's beginning, hence the negative minutes.
    EXPECT_THAT(Sessions(), ElementsAre(-20'000 * 24 * 60)) << "the first one begins and ends at 0";
    Pass(10);
    Frame(29 * 60);
    EXPECT_THAT(Sessions(), IsEmpty());
    Frame(31 * 60);
    EXPECT_THAT(Sessions(), ElementsAre(39));
    Pass(6 * 60 + 2);
    EXPECT_THAT(Sessions(), SizeIs(1));
    Clock::SetWallTime(20'000 * day);
    Pass(1);
    EXPECT_THAT(Sessions(), SizeIs(1)) << "the clock was set back";
}

// What the same frame notes of an event, such as the next session's beginning, isn't on the disk before it.
TEST_F(CommonEventsTest, ABackupHoldsNothingThatCameAfterIt) {
    Start();
    BIManager::Instance().Start();
    BIManager::Instance().LocalBackupImmediately();
    const std::string backup = Preferences::GetText("local_bi");
    BIManager::Instance().SendCommonGameEvent({}, {"later"});
    EXPECT_EQ(Preferences::GetText("local_bi"), backup);
    BIManager::Instance().LocalBackupImmediately();
    EXPECT_GT(Preferences::GetText("local_bi").size(), backup.size());
}

TEST_F(CommonEventsTest, APlayerWhoIsAwayLeavesAWord) {
    Start();
    BIManager::Instance().Start();
    // The session event from the start is passed over here.
    Told();
    Program::SetPaused(true);
    Program::SetPaused(false);
    // The second true changes nothing and is not told, so five calls leave four words.
    for (const bool focused : {false, true, true}) Program::SetFocused(focused);
    std::string words;
    // Events of another kind have no extras and add nothing.
    for (const Payload& event : Told())
        for (const auto& [what, is] : event.common_game_event().extras()) words += what + " " + is + ", ";
    EXPECT_EQ(words, "pause True, pause False, focus False, focus True, ");
}

// The names of places are those that the makers' tables know.
TEST_F(CommonEventsTest, WhatAnyGameCanTellArrivesAsItWasMeant) {
    auto& reports = BIManager::Instance();
    reports.SendCommonOpsEvent("easter", "1", Payload::COMMON_OPS_EVENT_ACTION_PLAY, {"a", "b"});
    // A place that the tables know is told by its name, any other by its bare number.
    for (const int place : {int(Payload::MONETIZATION_AD_EVENT_PLACEMENT_R_MAIN_SCENE), 9999})
        reports.SendCommonMonetizationAdEvent(0, place, 0, {"c"});
    reports.SendCommonMonetizationIAPEvent(Payload::COMMON_MONETIZATION_EVENT_IAP_PURCHASE_CLICK, "shop",
                                           Payload::COMMON_MONETIZATION_EVENT_REASON_IAP_CANCEL, "coins", "",
                                           {});
    reports.SendDebugEvent({{"mood", "good"}});
    std::vector<std::string> told;
    for (const Payload& event : Told()) told.push_back(event.ShortDebugString());
    // Arguments that are 0 or empty don't appear in the text.
    EXPECT_THAT(
        told,
        ElementsAre("common_ops_event { event_id: \"1\" event_type: \"easter\" event_action: "
                    "COMMON_OPS_EVENT_ACTION_PLAY params: \"a\" params: \"b\" }",
                    "common_monetization_ad_event { placement: \"MonetizationAdEventPlacementRMainScene\" "
                    "params: \"c\" }",
                    "common_monetization_ad_event { placement: \"9999\" params: \"c\" }",
                    "common_monetization_i_a_p_event { monetization_event_type: "
                    "COMMON_MONETIZATION_EVENT_IAP_PURCHASE_CLICK reason: "
                    "COMMON_MONETIZATION_EVENT_REASON_IAP_CANCEL placement: \"shop\" product_id: \"coins\" }",
                    "debug_event { infos { key: \"mood\" value: \"good\" } }"));
}

// The home folder becomes ~ wherever it stands, and an address loses its query up to the next
// blank or quote; a question mark before an address stays. Each byte that isn't valid UTF-8
// becomes one replacement character, so the broken end of two bytes gives two. A long text is cut
// between characters: of 999 + 2 bytes 999 stay, not half of the last letter.
TEST_F(CommonEventsTest, ErrorsSayWhatHappenedButNotToWhom) {
    const std::string home = std::getenv("HOME");
    const struct {
        std::string error, told;
    } cases[] = {
        {"no table", "no table"},
        {home + "/.local/x: can't be read, " + home, "~/.local/x: can't be read, ~"},
        {"https://a.b/c?token=5 is silent, 'http://d?e'", "https://a.b/c is silent, 'http://d'"},
        {"is it? http://a.b/c", "is it? http://a.b/c"},
        {"\xff\xc3\xa4\xe2\x82", "\xEF\xBF\xBD\xc3\xa4\xEF\xBF\xBD\xEF\xBF\xBD"},
        {std::string(999, 'a') + "\xc3\xa4", std::string(999, 'a')},
    };
    for (const auto& [error, told] : cases) {
        BIManager::Instance().SendException(std::runtime_error(error), "CLogin");
        const auto events = Told();
        ASSERT_THAT(events, SizeIs(1));
        EXPECT_EQ(events[0].error_event().errmsg(), told);
        EXPECT_EQ(events[0].error_event().errno_(), "std::runtime_error");
        EXPECT_EQ(events[0].error_event().protocol(), "CLogin");
    }
    BIManager::Instance().SendException(std::runtime_error("no"), "CSendEvents");
    EXPECT_THAT(Told(), IsEmpty()) << "an upload that fails would feed itself";
}

TEST_F(CommonEventsTest, TenErrorsInTenSecondsAreEnough) {
    const auto fail = [] {
        for (int i = 0; i < 12; ++i) BIManager::Instance().SendException(std::runtime_error("again"));
    };
    // The limit holds for all threads together: 12 errors from this one and 12 from the test's own
    // leave 10.
    std::thread(fail).join();
    fail();
    EXPECT_THAT(Told(), SizeIs(10));
    // Ten seconds later the count begins again, and ten more get through.
    Frame(10);
    fail();
    EXPECT_THAT(Told(), SizeIs(10));
}

}  // namespace
