/*
 * Logs players in, out and in again at a test server and checks the status, the stored tokens,
 * what is kept of a player and how many login requests leave. A test prepares the server's next
 * reply, calls a login and then waits for the result, which comes later and not from the call
 * itself. What outlives a run sits in Preferences, and after Restart the account manager begins
 * from it. The last part uses a small server that keeps the login message and refuses it.
 */
#include "network/account/AccountManager.h"

#include <gmock/gmock.h>

#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/data/Preferences.h"
#include "engine/system/Http.h"
#include "engine/time/Clock.h"
#include "gameserver/LocalServer.h"
#include "network/APIManager.h"
#include "network/DeviceHelper.h"
#include "network/formats/ServerMessage.h"
#include "protocol/account.pb.h"
#include "protocol/error_code.pb.h"
#include "protocol/others.pb.h"
#include "storage/records/StorageCommon.h"
#include "support/Server.h"
#include "util/Utils.h"

namespace {

using namespace QuorraKit::Network::API::Protocol;
using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

// In milliseconds, like Clock::WallTime.
constexpr std::int64_t hour = 3600 * 1000;

class AccountManagerTest : public ServerTest {
protected:
    AccountManagerTest() {
        Restart();
        Clock::SetWallTime(GameServer::Now());
    }

    static AccountManager& Account() { return AccountManager::Instance(); }
    static std::string Status() { return std::string(LoginStatusNames[int(Account().loginStatus)]); }

    // What the server says when it lets a player in.
    SLogin Welcome(std::uint64_t player) {
        SLogin answer;
        answer.set_player_id(player);
        answer.set_token(server.LogIn(player));
        answer.set_refresh_token("refresh " + std::to_string(player));
        answer.set_expire(hour);
        return answer;
    }
    // Says this to the next login, or refuses it.
    void Expect(const SLogin& answer) {
        // Holds for one CLogin, so it has to come before the login it is meant for. Code 0 makes
        // the reply a success, and these bytes stand in for the server's own answer.
        server.Misbehave({.code = 0, .message = answer.SerializeAsString()}, 1, "CLogin");
    }
    void Refuse(ErrorCode code, const std::string& request = "CLogin") {
        server.Misbehave({.code = int(code)}, 1, request);
    }
    // Lets the player in, as Play does.
    void Enter(const SLogin& answer) {
        Expect(answer);
        Account().Login([](bool) {});
        EXPECT_TRUE(Comes([] { return Account().HasLogin(); }));
    }
    // How often he has tried to log in since the last call.
    std::size_t Logins() {
        // A login under way may not have reached the server yet, so it is waited out first.
        // Reading the requests then empties the list.
        Comes([] { return Account().loginStatus != LoginStatus::LOGIN_LOCKING; });
        const auto requests = server.Requests();
        return std::size_t(std::count(requests.begin(), requests.end(), "CLogin"));
    }
};

TEST_F(AccountManagerTest, WhatTheLastRunHasLeftSaysHowThisOneBegins) {
    // The number is the distance of the expiry from now; 0 stores none, and a token without one
    // counts as valid. An expired or missing token gives TOKEN_EXPIRED if a refresh token can
    // renew it, otherwise LOGOUT.
    const std::tuple<const char*, const char*, std::int64_t, const char*> cases[] = {
        {"token", "refresh", hour, "LOGIN"},
        {"token", "", hour, "LOGIN"},
        {"token", "refresh", 0, "LOGIN"},
        {"token", "refresh", -hour, "TOKEN_EXPIRED"},
        {"token", "", -hour, "LOGOUT"},
        {"", "refresh", 0, "TOKEN_EXPIRED"},
        {"damaged", "refresh", hour, "TOKEN_EXPIRED"},
        {"damaged", "damaged", hour, "LOGOUT"},
        {"", "", 0, "LOGOUT"}};
    for (const auto& [token, refreshToken, expires, status] : cases) {
        Preferences::DeleteAll();
        for (const auto& [key, text] : {std::pair("token", token), std::pair("refreshToken", refreshToken)}) {
            // Written past SaveToLocal, the text can't be read back and counts as missing. The
            // comparison needs the std::string, or it would compare two pointers.
            if (text == std::string("damaged"))
                Preferences::SetText(key, "plain text");
            else if (*text)
                Utils::SaveToLocal(key, text);
        }
        if (expires) Preferences::SetText("tokenExpire", std::to_string(Clock::WallTime() + expires));
        Restart();
        EXPECT_EQ(Status(), status) << token << ", " << refreshToken << ", " << expires;
    }
}

// Whoever sees the tokens is this player.
TEST_F(AccountManagerTest, NobodySeesTheTokens) {
    const SLogin answer = Welcome(7);
    Enter(answer);
    Account().Clear();
    Enter(answer);
    const std::vector<std::string> lines = Lines();
    // With no lines at all, the checks below would pass without having looked at anything.
    EXPECT_THAT(lines, Not(IsEmpty()));
    for (const std::string& secret : {answer.token(), answer.refresh_token()}) {
        EXPECT_THAT(lines, Each(Not(HasSubstr(secret))));
        EXPECT_NE(Preferences::GetText("token"), secret);
        EXPECT_NE(Preferences::GetText("refreshToken"), secret);
    }
    Restart();
    EXPECT_EQ(Account().token, answer.token());
    // Neither the group nor others may have a single right, and the prefix takes in files written
    // beside the main one.
    const auto others = std::filesystem::perms::group_all | std::filesystem::perms::others_all;
    for (const auto& file : std::filesystem::directory_iterator(folder))
        if (file.path().filename().string().starts_with("preferences"))
            EXPECT_EQ(file.status().permissions() & others, std::filesystem::perms::none) << file;
}

TEST_F(AccountManagerTest, APlayerKeepsWhatIsHisAndNothingOfTheOneBefore) {
    Enter(Welcome(7));
    Common().Extensions.Set("key", "value");
    Common().FacebookName = "Seven";
    Common().Country = "FR";
    Manager().SetRemoteVersionACK(5);
    Manager().SetRemoteVersionSYN(9);
    std::vector<std::uint64_t> left;
    // Notes who the player is at the moment of the call. The 7 expected below shows that listeners
    // run before the new id is stored.
    Account().PlayerChanging.Add([&] { left.push_back(Common().PlayerId); });

    SLogin answer = Welcome(7);
    answer.set_facebook_id("f7");
    answer.mutable_region()->set_country_code("DE");
    answer.mutable_region()->set_time_zone("UTC");
    answer.set_timestamp(1234);
    Account().Clear();
    Enter(answer);
    // The same player came back, so nobody is told of a change, and his extensions and version
    // stay. The answer supplies f7 and UTC, but its DE doesn't replace the FR he had.
    EXPECT_THAT(left, IsEmpty());
    EXPECT_EQ(Common().Extensions.Count(), 1u);
    EXPECT_EQ(Manager().RemoteVersionACK(), 5u);
    EXPECT_EQ(Common().FacebookId.Get() + Common().FacebookName.Get() + Common().Country.Get() +
                  Common().TimeZone.Get(),
              "f7SevenFRUTC");

    // Another id wipes the extensions, both versions and the old Facebook name, so that only f8
    // from the answer is left.
    answer = Welcome(8);
    answer.set_facebook_id("f8");
    Account().Clear();
    Common().FacebookId = "";  // Or he would have to sign in first.
    Enter(answer);
    EXPECT_THAT(left, ElementsAre(7));
    EXPECT_EQ(Common().PlayerId, 8u);
    EXPECT_EQ(Common().Extensions.Count(), 0u);
    EXPECT_EQ(Manager().RemoteVersionACK() + Manager().RemoteVersionSYN(), 0u);
    EXPECT_EQ(Common().FacebookId.Get() + Common().FacebookName.Get(), "f8");
}

TEST_F(AccountManagerTest, OnlyARealWelcomeLetsThePlayerIn) {
    SLogin noToken = Welcome(7), noPlayer = Welcome(7);
    noToken.clear_token();
    noPlayer.clear_player_id();
    for (const SLogin& answer : {noToken, noPlayer}) {
        std::vector<bool> results;
        const auto hear = [&](bool isDone) { results.push_back(isDone); };
        Expect(answer);
        Account().Login(hear);
        EXPECT_EQ(Status(), "LOGIN_LOCKING");
        // While the first login holds the lock, a second is told false at once instead of waiting.
        // The first hears false later, because its answer lacks the token or the player.
        Account().Login(hear);
        EXPECT_THAT(results, ElementsAre(false)) << "two logins at once";
        EXPECT_TRUE(Comes([&] { return results.size() > 1; }));
        EXPECT_THAT(results, ElementsAre(false, false));
        EXPECT_EQ(Status(), "LOGOUT");
        EXPECT_EQ(Common().PlayerId, 0u);
    }
}

// What the server is about to say decides which home he sees.
TEST_F(AccountManagerTest, WhoTapsPlayWaitsForTheLoginThatIsUnderWay) {
    std::vector<std::string> results;
    const auto hear = [&](const char* who) {
        return
            [&results, who](bool isDone) { results.push_back(who + std::string(isDone ? " in" : " out")); };
    };
    Expect(Welcome(7));
    Account().Login(hear("first"));
    // Unlike a second Login, this joins the one under way: its callback comes after the first,
    // with the same result, and a single CLogin leaves.
    Account().LoginForPlay(hear("player"));
    EXPECT_THAT(results, IsEmpty());
    EXPECT_TRUE(Comes([&] { return results.size() == 2; }));
    EXPECT_THAT(results, ElementsAre("first in", "player in"));
    EXPECT_EQ(Logins(), 1u);
}

TEST_F(AccountManagerTest, AnAddressAndItsPasswordLetThePlayerInAndStandInNoLog) {
    std::vector<bool> results;
    const auto hear = [&](bool isDone) { results.push_back(isDone); };
    Account().LoginWithEmailAndPassword("mia@example.org", "hush", hear);
    EXPECT_TRUE(Comes([&] { return results.size() == 1; }));
    EXPECT_EQ(Status(), "LOGOUT") << "this server knows no addresses";
    // Works for this way in as well, because it sends a CLogin too. The try above had no prepared
    // reply and met the server's own refusal.
    Expect(Welcome(7));
    Account().LoginWithEmailAndPassword("mia@example.org", "hush", hear);
    EXPECT_TRUE(Comes([&] { return results.size() == 2; }));
    EXPECT_THAT(results, ElementsAre(false, true));
    EXPECT_EQ(Common().PlayerId, 7u);
    EXPECT_THAT(Lines(), Each(Not(HasSubstr("hush"))));
}

TEST_F(AccountManagerTest, ALoginThatWasGivenUpLeadsNowhere) {
    std::vector<bool> results;
    Expect(Welcome(7));
    Account().Login([&](bool isDone) { results.push_back(isDone); });
    // Drops the request before its answer is handled. The callback must still come, with false,
    // and the status must leave LOGIN_LOCKING, or later logins would be turned down.
    APIManager::Instance().Clear();
    EXPECT_TRUE(Comes([&] { return !results.empty(); }));
    EXPECT_THAT(results, ElementsAre(false));
    EXPECT_EQ(Status(), "LOGOUT");
    EXPECT_EQ(Common().PlayerId, 0u);
}

TEST_F(AccountManagerTest, ATokenThatHasRunOutIsRenewedWhileRequestsWait) {
    Enter(Welcome(7));
    Refuse(TOKEN_EXPIRE_ERROR, "CGetConfig");
    Expect(Welcome(7));
    bool isAnswered = false;
    // The refused request isn't repeated; its sender gets the error. The heartbeat sent from that
    // callback is answered nonetheless, after the renewal. Two logins are counted: the one in
    // Enter and the renewal.
    APIManager::Instance().Send<CGetConfig, SGetConfig>({}, {}, [&](ErrorCode code, const auto&, auto) {
        EXPECT_EQ(code, TOKEN_EXPIRE_ERROR);
        APIManager::Instance().Send<CHeartBeat, SHeartBeat>({},
                                                            [&](const SHeartBeat&) { isAnswered = true; });
    });
    EXPECT_TRUE(Comes([&] { return isAnswered; }));
    EXPECT_EQ(Status(), "LOGIN");
    EXPECT_EQ(Logins(), 2u);
}

// Two devices that log themselves in would take the account from each other for ever.
TEST_F(AccountManagerTest, WhoHasLoggedInElsewhereComesBackByATap) {
    int notices = 0;
    EventManager::Instance().Subscribe<AccountLoginOtherDeviceEvent>(
        [&](const AccountLoginOtherDeviceEvent&) { ++notices; });
    Enter(Welcome(7));
    Refuse(REFRESH_TOKEN_EXPIRE_ERROR);
    Account().OnTokenExpire();
    EXPECT_EQ(Status(), "TOKEN_EXPIRED");
    EXPECT_TRUE(Comes([] { return Account().loginStatus == LoginStatus::LOGOUT; }));
    // A hundred seconds, well past the half minute after which a lost login is tried again. The
    // count stays at two: Enter and the refused renewal.
    for (int i = 0; i < 1000; ++i) Frame(0.1);
    EXPECT_EQ(Logins(), 2u);
    EXPECT_EQ(notices, 1);
    EXPECT_EQ(Account().token, "");
    // Both must leave the storage, or the next run would begin with them and try to renew.
    EXPECT_FALSE(Preferences::Has("token") || Preferences::Has("refreshToken"));
    Enter(Welcome(7));
}

TEST_F(AccountManagerTest, ALostLoginComesBackAfterHalfAMinute) {
    Account();
    for (int i = 0; i < 400; ++i) Frame(0.1);
    EXPECT_EQ(Logins(), 0u) << "he hasn't tapped Play yet";

    server.Misbehave({.status = 500}, 1, "CLogin");
    Account().Login([](bool) {});
    EXPECT_TRUE(Comes([] { return Account().loginStatus == LoginStatus::LOGOUT; }));
    // After 29 seconds nothing has been tried again. Ten more without a network pass the half
    // minute, and still no login starts until the network is back. Logins() has emptied the list
    // in between, so the last count is that one login.
    for (int i = 0; i < 290; ++i) Frame(0.1);
    EXPECT_EQ(Logins(), 1u);
    Program::SetNetwork(Program::Reachability::None);
    for (int i = 0; i < 100; ++i) Frame(0.1);
    EXPECT_EQ(Status(), "LOGOUT");
    Program::SetNetwork(Program::Reachability::MobileData);
    Expect(Welcome(7));
    Frame(0.1);
    EXPECT_TRUE(Comes([] { return Account().HasLogin(); }));
    EXPECT_EQ(Logins(), 1u);
}

TEST_F(AccountManagerTest, TheBestWayInIsTakenAndNoneAsksInTheMiddleOfALevel) {
    Common().FacebookId = "f7";
    std::vector<bool> results;
    const auto hear = [&](bool isDone) { results.push_back(isDone); };
    // With a Facebook id stored but nobody signed in there, Login fails without sending a CLogin,
    // and no later try follows in the next 40 seconds.
    Account().Login(hear);
    EXPECT_TRUE(Comes([&] { return !results.empty(); }));
    EXPECT_THAT(results, ElementsAre(false)) << "nobody has signed in";
    for (int i = 0; i < 400; ++i) Frame(0.1);
    EXPECT_EQ(Logins(), 0u);

    // A refresh token goes before the Facebook id: the new run begins as TOKEN_EXPIRED and renews
    // itself without a call of Login.
    Utils::SaveToLocal("refreshToken", "refresh 7");
    Restart();
    Common().FacebookId = "f7";
    Expect(Welcome(7));
    EXPECT_TRUE(Comes([] { return Account().HasLogin(); }));
    EXPECT_EQ(Logins(), 1u);
    // He is in already, so the callback gets true before Login returns, and no request leaves.
    Account().Login(hear);
    EXPECT_THAT(results, ElementsAre(false, true));
    EXPECT_EQ(Logins(), 0u);
}

TEST_F(AccountManagerTest, DaysAreCountedByTheCalendar) {
    constexpr std::int64_t day = 24 * hour, first = 20'000 * day;
    // Time, days in total, days in a row. The last second before midnight and midnight itself are
    // two days; an hour later is still the second. A gap or a step back adds a day but starts the
    // row again at 1.
    const std::tuple<std::int64_t, int, int> cases[] = {
        {first + day - 1000, 1, 1}, {first + day, 2, 2},
        {first + day + hour, 2, 2}, {first + 2 * day, 3, 3},
        {first + 500 * day, 4, 1},  {first + 3 * day, 5, 1},  // The clock lay ahead for a day.
        {first + 4 * day, 6, 2}};
    Account();
    for (const auto& [time, total, inARow] : cases) {
        Clock::SetWallTime(time);
        // 21 seconds of frames give the count time to happen. The clock is put back after each
        // frame, or the first case, one second before midnight, could slip into the next day.
        for (int i = 0; i < 210; ++i) {
            Frame(0.1);
            Clock::SetWallTime(time);
        }
        EXPECT_EQ(int(Common().ActiveData.TotalActiveDays), total);
        EXPECT_EQ(int(Common().ActiveData.ContinuousActiveDays), inARow);
    }
}

// ---- What a login says ----

// Before a server that hears logins, and lets nobody in.
class HeardLoginTest : public SaveTest {
protected:
    HeardLoginTest() {
        ear_.Open();
        NameServer(ear_.Address());
        Program::SetServers({ear_.Address()});
        Restart();
    }
    ~HeardLoginTest() override {
        Program::SetServers({});
        Http::Close();
    }

    CLogin heard;

private:
    // The handler writes to heard, which is declared earlier and therefore outlives this server.
    // The 500 makes the login fail, and the test waits for that before it reads heard.
    LocalServer ear_{0, [this](const WebRequest& web) {
                         if (web.path == "/api/account/login")
                             heard.ParseFromString(ServerMessage{web.body}.Open("a secret"));
                         return web.Answer(500, "");
                     }};
};

TEST_F(HeardLoginTest, TellsWhichDeviceItIs) {
    auto& account = AccountManager::Instance();
    account.Login([](bool) {});
    EXPECT_TRUE(Comes([&] { return account.loginStatus == LoginStatus::LOGOUT; }));
    EXPECT_EQ(heard.device_id(), DeviceHelper::GetDeviceId());
    EXPECT_EQ(heard.platform(), PLATFORM_GOOGLE);
}

}  // namespace
