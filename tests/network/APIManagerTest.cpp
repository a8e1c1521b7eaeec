/*
 * Checks how requests get to a server and how answers, failures and the server's time come back.
 * The fixture sends them through APIManager to a test server that can be told to misbehave, and
 * notes what the callbacks report as short strings for the tests to compare. The tests run the
 * frames themselves, so they can change something between a request and its answer. Login status,
 * token, clock and frame rate are shared state and don't belong to a single request, so a test has
 * to set what it needs before it asks.
 */
#include "network/APIManager.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <atomic>

#include "engine/time/Clock.h"
#include "network/TavikUtils.h"
#include "network/account/AccountManager.h"
#include "protocol/account.pb.h"
#include "protocol/error_code.pb.h"
#include "protocol/others.pb.h"
#include "protocol/profile.pb.h"
#include "support/Server.h"

namespace {

using namespace QuorraKit::Network::API::Protocol;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Ask just sends and leaves the waiting to the test, which can change the login or the token
// meanwhile. AnswerTo does the whole round and wants exactly one callback, outside the call to
// Send.
class APIManagerTest : public ServerTest {
protected:
    static APIManager& Manager() { return APIManager::Instance(); }
    static AccountManager& Account() { return AccountManager::Instance(); }

    // What is heard of a request: "SConfig" of a success, "5 no network" of a failure; with "!" behind it
    // when the server has sent a message as well.
    template <class Request = CGetConfig, class Answer = SGetConfig>
    void Ask(const Request& request = {}) {
        const auto answered = [this](const Answer& answer) {
            heard.push_back(answer.GetDescriptor()->name());
        };
        const auto failed = [this](ErrorCode code, const std::string& reason, const Answer* answer) {
            heard.push_back(fmt::format("{} {}{}", int(code), reason, answer ? "!" : ""));
        };
        Manager().Send<Request, Answer>(request, answered, failed);
    }
    // The one answer to a request.
    template <class Request = CGetConfig, class Answer = SGetConfig>
    std::string AnswerTo(const Request& request = {}, int seconds = 10) {
        heard.clear();
        Ask<Request, Answer>(request);
        // The callback must wait for a later frame, even for a failure that is known at once, such
        // as a missing network.
        EXPECT_THAT(heard, IsEmpty()) << "it came inside the call";
        Comes([this] { return !heard.empty(); }, seconds);
        // Five more frames, so that a second callback for the same request would be noticed.
        for (int i = 0; i < 5; ++i) Frame();
        EXPECT_EQ(heard.size(), 1u);
        // front() of an empty vector is undefined. A missing answer becomes "", which equals none
        // of the expected texts.
        return heard.empty() ? "" : heard.front();
    }

    // In the order in which the callbacks ran. They hold the fixture's address, so they must not
    // run once it is gone.
    std::vector<std::string> heard;
};

TEST_F(APIManagerTest, FindsTheAnswersTypeByTheRequestsName) {
    // As a plain Message the request doesn't tell the compiler its type, so the way from
    // CGetConfig to SGetConfig has to be found at run time.
    const google::protobuf::Message& request = CGetConfig::default_instance();
    Manager().Send(request, [this](const google::protobuf::Message& answer) {
        heard.push_back(answer.GetDescriptor()->name());
    });
    EXPECT_TRUE(Comes([this] { return !heard.empty(); }));
    EXPECT_THAT(heard, ElementsAre("SGetConfig"));
}

TEST_F(APIManagerTest, EachFaultOfTheServerHasItsAnswer) {
    using Fault = GameServer::Fault;
    // Code -1 and fields the client doesn't know still count as success. Codes 50 and 1234 are
    // failures that pass the message on, hence the "!", and a code without a name is called
    // Unknow. If no message has come or it can't be read, the callback gets a null pointer and the
    // mark is missing.
    const std::tuple<const char*, Fault, const char*> cases[] = {
        {"none", {}, "SGetConfig"},
        {"a newer server", {.newFields = "\x1a\x03new"}, "SGetConfig"},
        {"a negative code", {.code = -1}, "SGetConfig"},
        {"refusal", {.code = 50}, "50 PROFILE_VERSION_CONFLICTION_ERROR!"},
        {"an unknown code", {.code = 1234}, "1234 Unknow!"},
        {"no code", {.hasNoCode = true}, "1 Unknow!"},
        {"error page", {.status = 500}, "6 500"},
        {"not changed", {.status = 304}, "1 Unknow!"},
        {"no answer", {.isLost = true}, "1 Empty reply from server"},
        {"no message", {.message = "\x0a\xff"}, "1 this is no answer to CGetConfig"},
        {"no text", {.message = "\x42\x03\x0a\x01\xff"}, "1 this is no answer to CGetConfig"},
        {"silence", {.delay = LocalServer::forEver}, "7 http request timeout"},
    };
    for (const auto& [name, fault, answer] : cases) {
        SCOPED_TRACE(name);
        server.Misbehave(fault);
        // Up to 20 seconds instead of 10, because a silent server is noticed by the client's own
        // timeout alone.
        EXPECT_EQ(AnswerTo({}, 20), answer);
    }
    CGetConfig request;
    request.set_route("minSupportAppVer");
    // An answer made with another secret must end like an unreadable one: code 1 and no message.
    server.Misbehave({.hasOtherSecret = true});
    EXPECT_EQ(AnswerTo(request), "1 this is no answer to CGetConfig");
}

TEST_F(APIManagerTest, WithoutANetworkNothingIsSent) {
    Program::SetNetwork(Program::Reachability::None);
    EXPECT_EQ(AnswerTo(), "5 no network");
    EXPECT_THAT(server.Requests(), IsEmpty());
}

TEST_F(APIManagerTest, WhatCannotBeAskedIsRefusedAtOnce) {
    // Uses Ask, because these two refusals come inside the call, which AnswerTo doesn't allow. The
    // wrong pair of types also leaves an entry among the errors; the request without a mapping
    // leaves none.
    Ask<CGetConfig, SHeartBeat>();
    Ask<CListProfiles, SListProfiles>();
    EXPECT_THAT(heard, ElementsAre("2 request and response type not match",
                                   "4 api mapping dosen't contain the CListProfiles"));
    EXPECT_EQ(Errors(), "request type CGetConfig response type SHeartBeat not match");
}

// ---- Who needs a login ----

TEST_F(APIManagerTest, ARequestWaitsForALoginThatIsUnderWay) {
    const auto ask = [this] { return AnswerTo<CHeartBeat, SHeartBeat>(); };
    // No login is under way, so there is nothing to wait for, and the request fails without
    // reaching the server.
    EXPECT_EQ(ask(), "16 not login");
    EXPECT_THAT(server.Requests(), IsEmpty());

    heard.clear();
    Account().loginStatus = LoginStatus::LOGIN_LOCKING;
    Ask<CHeartBeat, SHeartBeat>();
    for (int i = 0; i < 10; ++i) Frame();
    EXPECT_THAT(heard, IsEmpty());
    // The ten frames have brought neither answer nor failure. Now the token is set before the
    // status, so that LOGIN doesn't hold without a token to send.
    Account().token = server.LogIn(7);
    Account().loginStatus = LoginStatus::LOGIN;
    EXPECT_TRUE(Comes([this] { return !heard.empty(); }));
    EXPECT_THAT(heard, ElementsAre("SHeartBeat"));

    Restart();
    Account().Login([](bool) {});
    // ASSERT and not EXPECT: without a login, the expired token in the next step would prove
    // nothing.
    ASSERT_TRUE(Comes([] { return Account().HasLogin(); }));
    Account().OnTokenExpire();
    EXPECT_EQ(ask(), "SHeartBeat") << "the login is renewed first";

    heard.clear();
    Account().loginStatus = LoginStatus::LOGIN_LOCKING;
    Ask<CHeartBeat, SHeartBeat>();
    // One frame lets the request begin to wait before the login fails.
    Frame();
    Account().loginStatus = LoginStatus::LOGOUT;
    EXPECT_TRUE(Comes([this] { return !heard.empty(); }));
    EXPECT_THAT(heard, ElementsAre("16 not login")) << "it waits for a login that has failed";

    heard.clear();
    Restart();
    Common().PlayerId = 7;
    Account().loginStatus = LoginStatus::LOGIN_LOCKING;
    Ask<CHeartBeat, SHeartBeat>();
    Frame();
    // The request was made for player 7, and the login that releases it belongs to 8. It must be
    // refused and not sent in the other's name.
    Common().PlayerId = 8;
    Account().loginStatus = LoginStatus::LOGIN;
    EXPECT_TRUE(Comes([this] { return !heard.empty(); }));
    EXPECT_THAT(heard, ElementsAre("16 another player has logged in"));
}

TEST_F(APIManagerTest, TheWaitForALoginCountsFrames) {
    Program::SetTargetFrameRate(2);
    // 15 seconds at 2 frames a second make 30 frames.
    const int longest = 15 * 2;
    for (const bool isInTime : {true, false}) {
        heard.clear();
        Account().token = server.LogIn(7);
        Account().loginStatus = LoginStatus::LOGIN_LOCKING;
        Ask<CHeartBeat, SHeartBeat>();
        // Runs 28 frames in the first case and 29 in the second, each 100 seconds long. Even 2800
        // seconds don't end the wait, as it counts frames and not time. After 28 the login is
        // still noticed in the next frame; after 29 the next one is the thirtieth, and the wait is
        // over although the login has come.
        for (int i = 0; i < longest - (isInTime ? 2 : 1); ++i) Frame(100);
        EXPECT_THAT(heard, IsEmpty());
        Account().loginStatus = LoginStatus::LOGIN;
        EXPECT_TRUE(Comes([this] { return !heard.empty(); }));
        EXPECT_THAT(heard, ElementsAre(isInTime ? "SHeartBeat" : "7 timeout wating for login lock"));
    }
    // The rate holds for the whole program. The checks above are EXPECTs, which go on after a
    // failure, so the rate is put back then, too.
    Program::SetTargetFrameRate(60);
}

TEST_F(APIManagerTest, ARequestGoesOutInTheNameOfWhoeverHasAsked) {
    // 0 means that nobody has asked yet, which the wait below relies on. It is atomic because the
    // server's handler may run in another thread than the test.
    std::atomic<std::uint64_t> asked = 0;
    server.On<CGetPlayerProperties, SGetPlayerProperties>(
        [&](const CGetPlayerProperties&, SGetPlayerProperties&, const Visitor& visitor) {
            asked = visitor.player;
            return SUCCESS;
        });
    Account().loginStatus = LoginStatus::LOGIN;
    Account().token = server.LogIn(7);
    Ask<CGetPlayerProperties, SGetPlayerProperties>();
    // No frame has run since Ask. The request must already be bound to the token of 7, whatever
    // the account holds when it leaves.
    Account().token = server.LogIn(8);
    EXPECT_TRUE(Comes([&] { return asked != 0; }));
    EXPECT_EQ(asked, 7u);
}

// ---- Who waits for an answer ----

TEST_F(APIManagerTest, OneAnswerComesAFrameWhateverHappensInTheOthers) {
    for (const char* name : {"first", "second", "third"}) {
        // The order of arrival decides, not the name: whichever answer comes first throws, and the
        // second sends one more request, whose answer is noted as "SGetConfig".
        const auto answered = [this, name](const SGetConfig&) {
            heard.push_back(name);
            if (heard.size() == 1) throw std::runtime_error("no time");
            if (heard.size() == 2) Ask();
        };
        Manager().Send<CGetConfig, SGetConfig>({}, answered);
    }
    SceneObject& owner = Record("Owner");
    Manager().Send<CGetConfig, SGetConfig>(
        {}, Bound(&owner, [this](const SGetConfig&) { heard.push_back("nobody"); }));
    // The last callback is bound to this object. Once the object is destroyed its answer must be
    // dropped, so "nobody" isn't heard.
    owner.Destroy();

    std::size_t most = 0;
    // Each round waits up to a second for the list to grow and measures by how much. Sizes of 1,
    // 2, 3 and 4 make steps of 1, while two answers in one frame would make a step of 2. A second
    // without news ends the loop.
    for (std::size_t before = 0; Comes([&] { return heard.size() > before; }, 1); before = heard.size())
        most = std::max(most, heard.size() - before);
    EXPECT_EQ(most, 1u);
    EXPECT_THAT(heard, testing::UnorderedElementsAre("first", "second", "third", "SGetConfig"));
    EXPECT_EQ(Errors(), "CGetConfig failed: no time");
}

// ---- The server's clock ----

TEST_F(APIManagerTest, TheServersClockDoesntFollowThePlayers) {
    constexpr std::int64_t hour = 3600 * 1000, start = 1'800'000'000'000, servers = start + 5 * hour;
    Clock::SetWallTime(start);
    EXPECT_EQ(Manager().GetServerTime(), start);
    Manager().SaveServerTime(0);
    EXPECT_EQ(Manager().GetServerTime(), start) << "0 is no time";

    Manager().SaveServerTime(servers);
    // Time passed on the player's clock is added up to two hours, that limit included. One
    // millisecond more, or a clock set back, counts as nothing. The last case shows that such a
    // jump isn't remembered: at one hour, the hour is added again.
    const std::pair<std::int64_t, std::int64_t> cases[] = {
        {0, 0}, {hour, hour}, {2 * hour, 2 * hour}, {2 * hour + 1, 0}, {-1, 0}, {-hour, 0}, {hour, hour}};
    for (const auto& [passed, told] : cases) {
        Clock::SetWallTime(start + passed);
        EXPECT_EQ(Manager().GetServerTime(), servers + told) << passed;
    }
    bool hasEnded = false;
    const auto left = [&](std::int64_t until) {
        return TavikUtils::CountDown(DateTime::FromMilliseconds(until), hasEnded);
    };
    // The loop leaves the player's clock at start + 1 hour, so the server's stands at servers + 1
    // hour, and one of the two hours remains.
    EXPECT_EQ(left(servers + 2 * hour), "01:00:00") << "an hour has passed";
    EXPECT_FALSE(hasEnded);
    // By the player's clock this is still an hour ahead. The server's stands at start + 6 hours,
    // so there it was 4 hours ago.
    EXPECT_EQ(left(start + 2 * hour), "00:00") << "that is over on the server";
    EXPECT_TRUE(hasEnded);
}

TEST_F(APIManagerTest, EachAnswerSetsTheClockUnlessItTellsNoTime) {
    // The whole text has to be a positive number: an "x" behind it spoils it, and twenty nines
    // don't fit into 64 bits. The 0 beside a text means that its time is ignored, though the
    // answer itself succeeds.
    const std::pair<const char*, std::int64_t> cases[] = {{"1900000000000", 1'900'000'000'000},
                                                          {"0", 0},
                                                          {"-5", 0},
                                                          {"soon", 0},
                                                          {"", 0},
                                                          {"1900000000001x", 0},
                                                          {"99999999999999999999", 0}};
    for (const auto& [text, time] : cases) {
        // 1 is a mark: if it is still there after the answer, the time in it was ignored.
        Manager().SaveServerTime(1);
        server.Misbehave({.time = text});
        EXPECT_EQ(AnswerTo(), "SGetConfig");
        EXPECT_EQ(Manager().GetLastSyncServerTime(), time ? time : 1) << text;
    }
}

TEST_F(APIManagerTest, TheHeartBeatsAtOnceAndThenEachMinute) {
    Account().token = server.LogIn(7);
    Account().loginStatus = LoginStatus::LOGIN;
    // The first frame beats after 0 seconds. 59 seconds later there is no beat, 2 more make 61 and
    // there is one, and then the same again. A beat shows by its answer, which puts the server's
    // time in place of the 1.
    for (const double seconds : {0, 59, 2, 59, 2}) {
        Manager().SaveServerTime(1);
        Frame(seconds);
        Settles();
        EXPECT_EQ(Manager().GetLastSyncServerTime() > 1, seconds != 59);
    }
}

}  // namespace
