/*
 * Sends requests and pushes over a websocket to a test server and notes what comes back, in order,
 * in one list of strings. Connection events land in that list beside the answers, so a test opens
 * the line, clears the list and later compares the whole of it. Frames move game time, on which
 * timeouts and new calls depend, while the server's delays run in real time.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <chrono>
#include <thread>

#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "network/APIManager.h"
#include "network/account/AccountManager.h"
#include "protocol/error_code.pb.h"
#include "protocol/others.pb.h"
#include "support/Server.h"

namespace {

using namespace QuorraKit::Network::API::Protocol;
using testing::ElementsAre;
using testing::IsEmpty;

// A player who is logged in, at a server that also talks on open lines.
class OpenLineTest : public ServerTest {
protected:
    OpenLineTest() {
        takesItsTime = true;
        NameServer(server.Address(), R"(, "Socket_IO_Enabled": true)");
        Listen<SocketIOConnected>("up");
        Listen<SocketIODisconnected>("down");
        Listen<SocketIOError>("error");
        // Token and status are set by hand, so no login request has to run first.
        AccountManager::Instance().token = server.LogIn(7);
        AccountManager::Instance().loginStatus = LoginStatus::LOGIN;
    }

    static APIManager& Manager() { return APIManager::Instance(); }

    bool Opens() {
        Manager().InitWebsocket();
        return Comes([] { return Manager().WebsocketConnted(); });
    }
    // Game time, with a little real time for the server in each of its frames.
    static void Pass(double seconds) {
        for (int i = 0; i < seconds * 10; ++i) {
            Frame(0.1);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    // Notes what comes back: "SHeartBeat", or code and reason, with "!" behind them if there was a message.
    void Ask() {
        Manager().Send<CHeartBeat, SHeartBeat>(
            {}, [this](const SHeartBeat&) { heard.push_back("SHeartBeat"); },
            [this](ErrorCode code, const std::string& reason, const SHeartBeat* answer) {
                // An error may come with or without a parsed message, and the mark keeps them
                // apart: the refusal with code 50 ends in "!", bytes that can't be parsed give
                // none.
                heard.push_back(fmt::format("{} {}{}", int(code), reason, answer ? "!" : ""));
            },
            true);
    }

    std::vector<std::string> heard;

private:
    template <class Event>
    void Listen(const char* name) {
        EventManager::Instance().Subscribe<Event>([this, name](const Event&) { heard.push_back(name); });
    }
};

TEST_F(OpenLineTest, ARequestHasItsAnswerThereToo) {
    ASSERT_TRUE(Opens());
    const std::pair<GameServer::Fault, const char*> cases[] = {
        {{}, "SHeartBeat"},
        {{.code = 50}, "50 PROFILE_VERSION_CONFLICTION_ERROR!"},
        {{.code = -1}, "-1 !"},
        {{.message = "\x08\xff"}, "1 the server's message can't be read"},
    };
    for (const auto& [fault, answer] : cases) {
        heard.clear();
        server.Misbehave(fault);
        Ask();
        EXPECT_TRUE(Comes([this] { return !heard.empty(); }));
        EXPECT_THAT(heard, ElementsAre(answer));
    }
}

TEST_F(OpenLineTest, ALateAnswerIsDropped) {
    ASSERT_TRUE(Opens());
    heard.clear();
    server.Requests();
    server.Misbehave({.delay = std::chrono::milliseconds(500)});
    Ask();
    bool isAsked = false;
    // Reading the requests empties the server's list, so the flag has to remember that one was
    // seen.
    EXPECT_TRUE(Comes([&] { return isAsked = isAsked || !server.Requests().empty(); }));
    // 15.2 seconds of game time, run without a pause. They must take less real time than the 500
    // ms delay, or the answer would arrive before the timeout.
    for (int i = 0; i < 152; ++i) Frame(0.1);
    EXPECT_THAT(heard, ElementsAre("7 websocket timeout"));
    Ask();
    EXPECT_TRUE(Comes([this] { return heard.size() > 1; }));
    EXPECT_THAT(heard, ElementsAre("7 websocket timeout", "SHeartBeat"));
}

TEST_F(OpenLineTest, WhatTheServerSendsUnaskedReachesItsListener) {
    ASSERT_TRUE(Opens());
    heard.clear();
    Manager().OnPush<SHeartBeat>([this](const SHeartBeat&) { heard.push_back("the first listener"); });
    // A second listener for the same message replaces the first. The SGetConfig pushed below has
    // no listener and must pass without effect.
    Manager().OnPush<SHeartBeat>(
        [this](const SHeartBeat& push) { heard.push_back(std::to_string(push.timestamp())); });
    server.Push(SGetConfig());
    SHeartBeat push;
    push.set_timestamp(42);
    server.Push(push);
    EXPECT_TRUE(Comes([this] { return !heard.empty(); }));
    EXPECT_THAT(heard, ElementsAre("42"));
}

// Or the two would keep each other busy without end.
TEST_F(OpenLineTest, AServerThatHangsUpIsCalledOnlyNowAndThen) {
    ASSERT_TRUE(Opens());
    heard.clear();
    server.Misbehave({.isLost = true});
    // The fault above cuts the line once, at the next request; this one spoils up to a hundred
    // attempts to open it again.
    server.Misbehave({.isLost = true}, 100, "/socket.io/");
    Ask();
    EXPECT_TRUE(Comes([this] { return !heard.empty(); }));
    EXPECT_THAT(heard, ElementsAre("down"));
    server.Requests();
    Pass(9.5);
    EXPECT_THAT(server.Requests(), IsEmpty());
    // None called within 9.5 seconds and three within 39.5 fit a call about every ten seconds. The
    // lost request times out between the first and the second, which gives the order of the list
    // below.
    Pass(30);
    EXPECT_THAT(server.Requests(), ElementsAre("/socket.io/", "/socket.io/", "/socket.io/"));
    EXPECT_THAT(heard, ElementsAre("down", "error", "7 websocket timeout", "error", "error"));
}

TEST_F(OpenLineTest, AfterALoginItOpensAnewAtOnce) {
    ASSERT_TRUE(Opens());
    heard.clear();
    server.Requests();
    // The new token has to be in place before the line closes, because the line then opens again
    // by itself, without the ten seconds' wait after a loss.
    AccountManager::Instance().token = server.LogIn(8);
    Manager().CloseWebsocket();
    EXPECT_TRUE(Comes([this] { return heard.size() > 1; }));
    for (int i = 0; i < 50; ++i) Frame();
    EXPECT_THAT(heard, ElementsAre("down", "up"));
    EXPECT_THAT(server.Requests(), ElementsAre("/socket.io/"));
}

using ServerWithoutLineTest = ServerTest;

TEST_F(ServerWithoutLineTest, NobodyCallsUnlessTheSettingsWantIt) {
    AccountManager::Instance().token = server.LogIn(7);
    AccountManager::Instance().loginStatus = LoginStatus::LOGIN;
    // Thirty seconds, enough for more than one of the regular calls if the setting were on.
    for (int i = 0; i < 300; ++i) Frame(0.1);
    EXPECT_THAT(server.Requests(), testing::Not(testing::Contains("/socket.io/")));
}

}  // namespace
