/*
 * Checks when the version file comes from the resource server and when the packed one has to
 * serve, how offline mode begins and ends, and how answers about the app's own version are judged.
 * The fixtures name local servers in the settings before the game reads them, and then switch on
 * the network, a state that outlives a test unless it is put back. Hours and minutes pass in
 * single long frames. Reading the server's requests empties the list, so a check covers the time
 * since the last one.
 */
#include <gmock/gmock.h>

#include <fstream>

#include "assets/VersionManager.h"
#include "engine/data/Preferences.h"
#include "engine/system/Program.h"
#include "gameserver/ResourceServer.h"
#include "network/BIManager.h"
#include "protocol/bi.pb.h"
#include "support/PackedWorld.h"
#include "support/Server.h"

namespace {

using Program::Reachability;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// A game whose settings name a resource server, and the server.
class OnlineTest : public PackedWorldTest {
protected:
    static constexpr const char* versionFile = "/android/Version.1.txt";

    // The server is a member and runs before this body does, so its address can go into the
    // settings. The API address is one at which no server is started here. The version manager is
    // first asked for after all this has been written.
    OnlineTest() {
        WriteWhole(content / "Settings/ConfigurationController.json",
                   R"({"version": "RELEASE", "API_Server_URL_Release": "http://127.0.0.1:1",
                       "API_Server_Secret_Release": "a secret", "Res_Server_URL_Release": ")" +
                       server.Address() + "\"}");
        Build("built", {});
        // The slash at the front is skipped, because joining an absolute path would throw away the
        // folder before it.
        WriteWhole(content / "server" / (versionFile + 1),
                   R"({"Version": "v2_0", "ResGroups": {"All": {}}})");
        Program::SetNetwork(Reachability::LocalNetwork);
        Frame(0.1);
    }
    ~OnlineTest() override { Program::SetNetwork(Reachability::None); }

    static VersionManager& Manager() { return VersionManager::Instance(); }

    // So many seconds, and then time for the server to answer.
    static void Pass(double seconds) {
        // The whole time goes by in one frame, as far as the game's timers can tell. The server
        // answers in real time and needs the wait that follows.
        Frame(seconds);
        Settles();
    }
    bool Load() {
        // Empty means that no answer has come, which is something else than a failure.
        std::optional<bool> isLoaded;
        Manager().LoadVersionFile([&](bool success) { isLoaded = success; });
        EXPECT_TRUE(Comes([&] { return isLoaded.has_value(); }));
        return isLoaded.value_or(false);
    }

    ResourceServer server{content / "server"};
};

TEST_F(OnlineTest, TheServersVersionFileServesForADay) {
    server.SetFault(versionFile, {.cutAfter = 5});
    EXPECT_FALSE(Load());
    EXPECT_EQ(Manager().GetResDesplayVersion(), "v1.0.0") << "half a file was taken for a whole one";
    server.SetFault(versionFile, {.status = 500});
    EXPECT_FALSE(Load());
    Forgive(HasSubstr("StatusCode = 500"));
    server.SetFault(versionFile, {});
    EXPECT_TRUE(Load());
    // The file says "v2_0"; underscores are shown as dots.
    EXPECT_EQ(Manager().GetResDesplayVersion(), "v2.0");
    // The cut answer, the error and the whole file make three. A failure doesn't count as the
    // day's answer, or the later loads would not have asked.
    EXPECT_EQ(server.Requests().size(), 3u);
    EXPECT_TRUE(Load());
    EXPECT_THAT(server.Requests(), IsEmpty());
    Manager().ForgetRemoteVersionTime();
    EXPECT_TRUE(Load());
    EXPECT_EQ(server.Requests().size(), 1u);
}

TEST_F(OnlineTest, OfflineModeThatBeganWithoutANetworkEndsWithOne) {
    Program::SetNetwork(Reachability::None);
    Manager().StartOfflineMode();
    // Time alone doesn't end offline mode while there is no network.
    Pass(11);
    EXPECT_TRUE(Manager().OfflineMode);
    Program::SetNetwork(Reachability::MobileData);
    Pass(1);
    EXPECT_FALSE(Manager().OfflineMode);
    // The return of the network was enough, without a question to the server.
    EXPECT_THAT(server.Requests(), IsEmpty());
}

TEST_F(OnlineTest, ChosenOfflineModeLastsUntilTheServerSpeaks) {
    server.SetFault(versionFile, {.drops = true});
    Manager().StartOfflineMode();
    // True marks the mode as chosen by the player. The plain call after it must not undo that, or
    // the network, which is there, would end the mode as in the test above.
    Manager().StartOfflineMode(true);
    Manager().StartOfflineMode();
    EXPECT_TRUE(Load()) << "the packed file serves";
    Pass(10);
    // The server is tried once a minute: three minutes, three requests, one found in each round.
    // As they are dropped, the mode stays.
    for (int minute = 0; minute < 3; ++minute) {
        Pass(60);
        EXPECT_TRUE(Manager().OfflineMode);
        EXPECT_THAT(server.Requests(), ElementsAre(std::string("GET ") + versionFile));
    }
    server.SetFault(versionFile, {});
    Pass(60);
    EXPECT_FALSE(Manager().OfflineMode);
    EXPECT_EQ(server.Requests().size(), 1u);
    // The file that the last of these requests brought also serves this load.
    EXPECT_TRUE(Load());
    EXPECT_THAT(server.Requests(), IsEmpty()) << "what came quietly is asked for again";
}

TEST_F(OnlineTest, TheEndOfProtectionIsTheEndOfOfflineMode) {
    VersionInfo fetched;
    fetched.ResGroups["All"].Refresh("room.ab", {.AssetBundleName = "room.ab"});
    // While the versions are protected, a load succeeds with what was merged here and leaves the
    // server alone.
    Manager().StartProtectAndMergeDownloadedVersions(fetched);
    EXPECT_EQ(Manager().GetAssetBundleInfo("room.ab").AssetBundleName, "room.ab");
    EXPECT_TRUE(Load());
    EXPECT_THAT(server.Requests(), IsEmpty());
    Manager().StartOfflineMode(true);
    // Ends the chosen offline mode too, so the next load reaches the server and finds v2.0.
    Manager().EndProtect();
    EXPECT_FALSE(Manager().OfflineMode);
    EXPECT_TRUE(Load());
    EXPECT_EQ(Manager().GetResDesplayVersion(), "v2.0");
}

using NoServerTest = PackedWorldTest;

TEST_F(NoServerTest, WithoutAServerTheGameIsOfflineForGood) {
    Build("built", {});
    auto& manager = VersionManager::Instance();
    Program::SetNetwork(Reachability::LocalNetwork);  // To the game's own server, perhaps.
    manager.StartOfflineMode(true);
    // 300 seconds, five times the minute after which a game with a server would have tried it.
    for (int i = 0; i < 3; ++i) Frame(100);
    EXPECT_TRUE(manager.OfflineMode);
    // With a server this call ends offline mode; here there is none to go back to.
    manager.EndProtect();
    EXPECT_TRUE(manager.OfflineMode);
    // This fixture has no destructor that does it.
    Program::SetNetwork(Reachability::None);
}

// This build is number 1.
TEST_F(OnlineTest, OnlyAClearAnswerForcesAnUpdate) {
    constexpr auto newest = AppUpdateResult::Newest, suggested = AppUpdateResult::Suggested,
                   force = AppUpdateResult::Force;
    // An update is due when the number is above 1, be it a number or a text. It is forced only if
    // the flag for google is true, also as "True" or inside a text that holds JSON: 2 with true is
    // Force, 2 with "yes" is Suggested, and 1 with true stays Newest. What can't be read is
    // Newest, such as 99999999999, which is more than an int of 32 bits holds.
    const std::pair<const char*, AppUpdateResult> answers[] = {
        {R"({"google": 2, "force": {"google": true}})", force},
        {R"({"google": "2", "force": {"google": "True"}})", force},
        {R"({"google": 2, "force": "{\"google\": true}"})", force},
        {R"({"google": 1, "force": {"google": true}})", newest},
        {R"({"google": 2})", suggested},
        {R"({"google": 2, "force": {"google": false}})", suggested},
        {R"({"google": 2, "force": {"google": "yes"}})", suggested},
        {R"({"google": 2, "force": true})", suggested},
        {R"({"google": 2, "force": 5})", suggested},
        {R"({"google": "two", "force": {"google": true}})", newest},
        {R"({"google": 99999999999, "force": {"google": true}})", newest},
        {R"({"force": {"google": true}})", newest},
        {R"({"google": 2, "force": {"goo)", newest},
        {"[2]", newest},
        {"", newest},
    };
    for (const auto& [json, result] : answers) {
        EXPECT_EQ(Manager().TakeAppVersion(json, 3), result) << json;
        // The 3 from the call above is kept for a forced update alone. The fourth answer comes
        // after three forced ones, so the stored time must also be cleared.
        EXPECT_EQ(Preferences::GetFloat("CheckAppVersionWaitTime"), result == force ? 3 : 0) << json;
    }
}

TEST_F(OnlineTest, TheVersionIsAskedForOnceADayAndNobodyWaitsForIt) {
    std::vector<AppUpdateResult> results;
    const auto hear = [&](AppUpdateResult result) { results.push_back(result); };
    // The callback doesn't run inside this call. It hears Newest two frames later, as no answer is
    // known yet.
    Manager().CheckAppVersion(hear, 0);
    EXPECT_THAT(results, IsEmpty());
    Frame();
    Frame();
    EXPECT_THAT(results, ElementsAre(AppUpdateResult::Newest));
    const std::size_t reports = BIManager::Instance().WaitingEvents().size();
    // An answer that has come late is what the next one hears.
    Manager().TakeAppVersion(R"({"google": 2, "force": {"google": true}})");
    // The stored answer is given at once this time; no frame lies between the call and the check.
    Manager().CheckAppVersion(hear, 0);
    EXPECT_THAT(results, ElementsAre(AppUpdateResult::Newest, AppUpdateResult::Force));
    // The check itself may add one event. Another one would come from a second question.
    EXPECT_EQ(BIManager::Instance().WaitingEvents().size(), reports + 1) << "the server was asked again";
}

// A game whose server says how old it may be.
class AppVersionTest : public ServerTest {
protected:
    // The server must be named before the game starts and reads its settings. No resource server
    // is given a real address, so the manager complains of a missing version file as soon as it is
    // made, and that is forgiven here.
    AppVersionTest() {
        NameServer(server.Address(), R"(, "Res_Server_URL_Release": "http://127.0.0.1:1")");
        Start();
        Program::SetNetwork(Reachability::LocalNetwork);
        VersionManager::Instance();
        Forgive(HasSubstr("version file is missing"));
        Frame(0.1);
    }
    ~AppVersionTest() override { Program::SetNetwork(Reachability::None); }
};

TEST_F(AppVersionTest, WhoeverMustKnowWaitsForTheAnswer) {
    std::ofstream(folder / "server/config/minSupportAppVer.json")
        << R"({"google": 99, "force": {"google": true}})";
    std::vector<AppUpdateResult> results;
    const auto hear = [&](AppUpdateResult result) { results.push_back(result); };
    VersionManager::Instance().CheckAppVersionSync(hear);
    EXPECT_THAT(results, IsEmpty());
    // Unlike CheckAppVersion, this one doesn't settle for Newest after a few frames but holds the
    // callback until the server has spoken.
    EXPECT_TRUE(Comes([&] { return !results.empty(); }));
    // The answer is known by now and comes within the call.
    VersionManager::Instance().CheckAppVersionSync(hear);
    EXPECT_THAT(results, ElementsAre(AppUpdateResult::Force, AppUpdateResult::Force));
}

}  // namespace
