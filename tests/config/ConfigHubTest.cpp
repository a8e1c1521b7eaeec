/*
 * Checks how ConfigHubManager lets groups of players play by other values than the tables give.
 * Most tests go the same way: Give writes the server's document, Enter logs in and waits for the
 * answer, LeaveTitle puts it into force, and Hint shows the value that counts. What has arrived
 * changes nothing until LeaveTitle or the next start. The document is kept in the preferences and
 * the player's group in Common().ConfigHub, so tests can remove one and keep the other. The last
 * tests look at the developers' view of a second module and at a game without a server.
 */
#include "config/segmentation/ConfigHubManager.h"

#include <gmock/gmock.h>

#include <chrono>
#include <fstream>
#include <iterator>
#include <optional>
#include <string>

#include "config/tables/MainDataConfigManager.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/data/Preferences.h"
#include "engine/time/Clock.h"
#include "network/BIManager.h"
#include "network/PrivacyModel.h"
#include "network/account/AccountManager.h"
#include "storage/records/StorageCommon.h"
#include "support/Server.h"
#include "util/Utils.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

// In milliseconds, 86400000, to be added to the wall time.
constexpr std::int64_t day = std::chrono::milliseconds(std::chrono::days(1)).count();

ConfigHubManager& Hub() { return ConfigHubManager::Instance(); }
float Hint() { return MainDataConfigManager::Instance().GlobalConfig().InGameHint1Time; }
// The moment when the player leaves the title.
void LeaveTitle() { Hub().LoadConfigs(); }

// The hint of 5 is what tests expect whenever no document of a group is in force.
constexpr const char* table =
    R"({"global": [{"InGameHint1Time": 5, "InitCoin": 150}], "resource": [], "boosts": []})";

// A game with a server that tries out something on its players.
class ConfigHubTest : public ServerTest {
protected:
    // The table has to be among the files before Begin, which reads it. The clock is set to the
    // server's time, since the age of a group is counted in days.
    ConfigHubTest() {
        files["Configs/Home/globaldata"] = table;
        Clock::SetWallTime(GameServer::Now());
        EventManager::Instance().Subscribe<ConfigHubUpdatedEvent>(
            [this](const ConfigHubUpdatedEvent&) { ++answers_; });
        Begin();
    }

    // Starts the game, to the end of the loading screen.
    void Begin() {
        Restart();
        MainDataConfigManager::Instance().InitConfigs();
    }
    // What the groups get from now on, and whose turn is when.
    void Give(const std::string& groups, int version = 1) {
        // The stream is a temporary, so the file is closed when the statement ends and the server
        // can read all of it at the next request. Opening it drops the former document.
        std::ofstream(folder / "server/config/groups.json")
            << R"({"globaldata": {"version": )" << version << R"(, "groups": )" << groups << "}}";
    }
    // Players take their turns once more.
    void DrawAnew() { server.Memory().Run("DELETE FROM test_groups"); }
    // Until the server's documents are there.
    void Await(int answers = 1) {
        // Answers that came since the last Await count too, hence "at least". Setting the count
        // back keeps them from passing for the answer to a later request.
        EXPECT_TRUE(Comes([&] { return answers_ >= answers; }));
        answers_ = 0;
    }
    // Clear comes first so that Login really asks anew. `answers` is 2 where the game has to ask a
    // second time, because the group drawn isn't the one he is kept in.
    void Enter(int answers = 1) {
        AccountManager::Instance().Clear();
        AccountManager::Instance().Login({});
        Await(answers);
    }
    static int Pinned() {
        // -1 means that no group is kept, which is different from group 0.
        const auto pin = Common().ConfigHub.Get("globaldata");
        return pin ? pin->UserGroup.Get() : -1;
    }

private:
    int answers_ = 0;
};

TEST_F(ConfigHubTest, WhatTheServerSaysHoldsFromTheNextMomentOn) {
    Give(R"({"1": {"InGameHint1Time": 10}})");
    EXPECT_EQ(Hint(), 5);
    Enter();
    EXPECT_EQ(Hint(), 5) << "he has begun already";
    EXPECT_THAT(Hub().GetStatusInfo(), IsEmpty());
    LeaveTitle();
    EXPECT_EQ(Hint(), 10);
    EXPECT_THAT(Hub().GetStatusInfo(), ElementsAre(Pair("globaldata", "1")));

    Give(R"({"1": {"InGameHint1Time": 3}})");
    Enter();
    EXPECT_EQ(Hint(), 10);
    Begin();  // He is still logged in, so the server is asked at once.
    EXPECT_EQ(Hint(), 3);
    // Takes the answer to the request that Begin has made, before the server falls silent.
    Await();

    // Enough failures to outlast the three starts below. The 3 has to come from what was kept.
    server.Misbehave({.status = 500}, 100);
    for (int start = 0; start < 3; ++start) {
        Begin();
        LeaveTitle();
        EXPECT_EQ(Hint(), 3) << "a server that is silent changes nothing";
    }
}

TEST_F(ConfigHubTest, OnlyWhatTheListNamesCanDiffer) {
    // One bad entry spoils the whole document: beside InitCoin the 7 doesn't count either. 0 and
    // 1e9 are numbers but out of range, "soon" is no number and [7] no object. The empty object is
    // valid and changes nothing.
    const std::pair<const char*, float> cases[] = {
        {R"({"InGameHint1Time": 7.5})", 7.5f},
        {R"({"InGameHint1Time": 7, "InitCoin": 9999})", 5},
        {R"({"InGameHint1Time": 0})", 5},
        {R"({"InGameHint1Time": 1e9})", 5},
        {R"({"InGameHint1Time": "soon"})", 5},
        {R"([7])", 5},
        {"{}", 5},
    };
    for (const auto& [document, hint] : cases) {
        Give(std::string(R"({"1": )") + document + "}");
        Enter();
        // Called twice to show that a refused document is reported once. Five of the seven cases
        // are refused, all but 7.5 and the empty object, and five warnings are expected below.
        LeaveTitle();
        LeaveTitle();
        EXPECT_EQ(Hint(), hint) << document;
        EXPECT_EQ(MainDataConfigManager::Instance().GlobalConfig().InitCoin, 150);
    }
    const auto isWarning = [](const std::string& line) { return line.starts_with("globaldata"); };
    EXPECT_EQ(std::ranges::count_if(Lines(), isWarning), 5) << "one for each";
}

TEST_F(ConfigHubTest, AnOlderDocumentReplacesNothing) {
    // The cases follow each other. 5 sets 10, the older 4 leaves it, another 5 replaces it with 12
    // because an equal version counts, and 0 again leaves it.
    const std::tuple<int, const char*, float> cases[] = {{5, R"({"1": {"InGameHint1Time": 10}})", 10.f},
                                                         {4, R"({"1": {"InGameHint1Time": 11}})", 10.f},
                                                         {5, R"({"1": {"InGameHint1Time": 12}})", 12.f},
                                                         {0, R"({"1": {"InGameHint1Time": 13}})", 12.f}};
    for (const auto& [version, groups, hint] : cases) {
        Give(groups, version);
        Enter();
        LeaveTitle();
        EXPECT_EQ(Hint(), hint) << groups;
    }
}

TEST_F(ConfigHubTest, APlayerStaysInHisGroupForTwoWeeks) {
    const std::string first = R"({"1": {"InGameHint1Time": 10}, "2": {"InGameHint1Time": 20}})";
    // Here group 2 is named first, so a player who draws anew gets 2. Group 1 has 11 instead of
    // 10, which shows whether its document was fetched again.
    const std::string moved = R"({"2": {"InGameHint1Time": 20}, "1": {"InGameHint1Time": 11}})";
    const std::int64_t begin = Clock::WallTime();
    // Times count from `begin`, not from the case before. After 13 days he is still in group 1.
    // The 15th day is only two days later, so the visit between mustn't have prolonged his stay,
    // and he moves to 2. With the clock set far back, a group kept since a later time doesn't hold
    // him.
    const std::tuple<std::int64_t, float, int> cases[] = {
        {13 * day, 11.f, 1}, {15 * day, 20.f, 2}, {-400 * day, 10.f, 1}};
    Give(first);
    Enter();
    LeaveTitle();
    EXPECT_EQ(Pinned(), 1);
    for (const auto& [time, hint, group] : cases) {
        Give(group == 1 && time < 0 ? first : moved);
        DrawAnew();
        Clock::SetWallTime(begin + time);
        // Only in the case of 11 does the draw differ from the group he is kept in: the server
        // says 2, and the game asks again for 1.
        Enter(hint == 11.f ? 2 : 1);
        LeaveTitle();
        EXPECT_EQ(Hint(), hint) << time / day;
        EXPECT_EQ(Pinned(), group) << time / day;
    }
}

TEST_F(ConfigHubTest, TheServerKeepsHisGroupWhateverComesBesideIt) {
    Give(R"({"1": {"InGameHint1Time": 10}})");
    Enter();
    LeaveTitle();
    Give(R"({"2": {"InGameHint1Time": 20}, "1": {"InGameHint1Time": 11}})");
    // His group has run out on the device, and the new list begins with 2. The draw hasn't been
    // repeated, though, so the server still knows him in group 1 and he gets its new value, 11.
    Clock::SetWallTime(Clock::WallTime() + 15 * day);
    Enter();
    LeaveTitle();
    EXPECT_EQ(Hint(), 11);
}

TEST_F(ConfigHubTest, HisOtherDeviceAsksForTheDocumentOfHisGroup) {
    Give(R"({"1": {"InGameHint1Time": 10}, "2": {"InGameHint1Time": 20}})");
    Enter();
    LeaveTitle();
    // The save, with his group in it, must be written before Begin starts the game from it.
    Manager().SaveToLocal();
    Give(R"({"2": {"InGameHint1Time": 20}, "1": {"InGameHint1Time": 10}})");
    DrawAnew();
    // The document is gone but the group remains, as on a device that has only the save. Until the
    // answers are there he plays by the table.
    Preferences::Delete("ConfigHub_globaldata");
    Begin();
    EXPECT_EQ(Hint(), 5);
    Await(2);
    LeaveTitle();
    EXPECT_EQ(Hint(), 10);

    Preferences::Delete("ConfigHub_globaldata");
    // His group 1 no longer exists at the server, so asking for it can't help and he takes the one
    // drawn, 2.
    Give(R"({"2": {"InGameHint1Time": 20}})");
    Begin();
    Await(2);
    LeaveTitle();
    EXPECT_EQ(Hint(), 20) << "nobody knows his group any more";
}

TEST_F(ConfigHubTest, AnotherPlayerHasHisOwnGroup) {
    Give(R"({"1": {"InGameHint1Time": 10}, "2": {"InGameHint1Time": 20}})");
    Enter();
    LeaveTitle();
    EXPECT_EQ(Hint(), 10);
    // The one failure leaves the new player without a document of his own at first, which shows
    // that the first player's isn't used for him.
    server.Misbehave({.status = 500}, 1, "CGetSegmentationConfig");
    // The server takes another device for another player, so the login gives him the id 2.
    Common().DeviceId = "another device";
    AccountManager::Instance().Clear();
    AccountManager::Instance().Login({});
    EXPECT_TRUE(Comes([] { return Common().PlayerId == 2u; }));
    EXPECT_EQ(Hint(), 10) << "not while he plays";
    LeaveTitle();
    EXPECT_EQ(Hint(), 5);
    // Answers to the first player may still be under way: they count as well, and one may have taken the
    // fault.
    for (int tries = 0; tries < 5 && Hint() != 20; ++tries) {
        Enter();
        LeaveTitle();
    }
    // He is the second to take his turn, so he is in group 2.
    EXPECT_EQ(Hint(), 20);
}

TEST_F(ConfigHubTest, DamagedDocumentsCountAsNone) {
    Give(R"({"1": {"InGameHint1Time": 10}})");
    Enter();
    // Damaged between the answer and LeaveTitle, which therefore has to read what is kept and
    // can't rely on what it has just received.
    Preferences::SetText("ConfigHub_globaldata", "neither enciphered nor JSON");
    LeaveTitle();
    EXPECT_EQ(Hint(), 5);
    Enter();
    LeaveTitle();
    EXPECT_EQ(Hint(), 10);
}

TEST_F(ConfigHubTest, EachEventNamesHisGroups) {
    // The document changes no value, but he belongs to the group all the same, and events must say
    // so.
    Give(R"({"1": {}})");
    Enter();
    LeaveTitle();
    PrivacyModel::Instance().SetPrivacyAgreed(true);
    BIManager::Instance().Start();
    EXPECT_TRUE(Comes([&] {
        // Lets a second of the game pass with each try, so that the events are sent. The file is
        // read afresh each time, and the blanks around the words keep a group such as 10 from
        // matching.
        Frame(1);
        std::ifstream file(folder / "server/events.txt");
        const std::string lines{std::istreambuf_iterator(file), {}};
        return lines.find(" globaldata_1 globaldata=1 ") != lines.npos;
    }));
}

// A module of which nothing but its pin matters.
class Colours : public ConfigManagerBase {
public:
    // Released here, while the overrides below still work. In the destructor of the base class
    // they could no longer be called.
    ~Colours() override { Release(); }
    std::string Guid() const override { return "colours"; }
    int VersionMinIOS() const override { return 1; }
    int VersionMinAndroid() const override { return 1; }
    bool HasGroup(int groupId) const override { return groupId == 0; }
    void InitConfig(const ConfigMetaData* metaData, const std::string&) override {
        // A null pointer means that there is no document for the module, and MetaData() is empty
        // then, as the test below expects.
        metaData_ = metaData ? std::optional(*metaData) : std::nullopt;
    }
};

TEST_F(ConfigHubTest, DevelopersSeeAndChangeWhatIsKept) {
    Colours colours;
    colours.Init();
    std::ofstream(folder / "server/config/groups.json")
        << R"({"colours": {"version": 3, "groups": {"4": {"sky": "blue"}}}})";
    Enter();
    LeaveTitle();
    // The numbers in this list are what the calls below take: 1 is colours.
    EXPECT_EQ(Hub().DebugGroupList(),
              "Modules:\n0 - [globaldata]:\n1 - [colours]:(ios<3> android<3> group<4>)\n");
    EXPECT_EQ(Hub().DebugCacheL1List(true), "Modules:\n0 - [globaldata]:null\n1 - [colours]:cached\n");
    EXPECT_EQ(Hub().DebugCacheL1Get(1),
              "[colours]\n(ios<3> android<3> group<4>) json:\n{\"sky\":\"blue\"}\n");

    EXPECT_EQ(Hub().DebugCacheL2Get(1), "cache:[null]");
    // Nothing is in the second cache until this call puts it there. -1 stands for no end, shown as
    // "permanent".
    colours.ProcessCache(CacheOperate::UpdateCache, -1);
    EXPECT_EQ(Hub().DebugCacheL2Get(1),
              "cache:[colours - version<i(3)/a(3)> group<current(4)/remote(4)/cache(4)> left<permanent>]");
    EXPECT_EQ(colours.GetModuleString(),
              "[colours - version<i(3)/a(3)> group<current(4)/remote(4)/cache(4)>]");
    EXPECT_EQ(colours.GetCacheCreateTime(), Utils::GetTimeStamp());
    EXPECT_FALSE(colours.IsGroupIdChanged());
    std::ofstream(folder / "server/config/groups.json")
        << R"({"colours": {"version": 3, "groups": {"5": {"sky": "red"}}}})";
    // Only group 5 is on offer now, so the draw differs from the 4 that he is kept in. That makes
    // two answers, and the "ok" below comes before either of them.
    DrawAnew();
    EXPECT_EQ(Hub().DebugCacheGetRemote(), "ok");
    Await(2);
    EXPECT_TRUE(colours.IsGroupIdChanged()) << "he is kept in the one that he has";
    // With the document cleared, the next ProcessCache keeps group 0 for him.
    Hub().DebugCacheL1Clear(1);
    colours.ProcessCache(CacheOperate::UpdateCache, day);
    // The time left is shown in seconds. A day is 86400, so the beginning 86 still fits when up to
    // 400 seconds have passed.
    EXPECT_NE(Hub().DebugCacheL2Get(1).find(" left<86"), std::string::npos) << "nearly a day";
    EXPECT_EQ(colours.GetCacheGroupId(), 0) << "without a document he plays as everybody does";
    EXPECT_FALSE(colours.MetaData());
    EXPECT_EQ(Hub().DebugCacheL2Clear(1), "remove cacheL2:[colours] - from debug");
}

class WithoutServerTest : public SaveTest {};

TEST_F(WithoutServerTest, EverybodyPlaysByTheTables) {
    files["Configs/Home/globaldata"] = table;
    Restart();
    MainDataConfigManager::Instance().InitConfigs();
    AccountManager::Instance().Login({});
    LeaveTitle();
    // An hour in steps of a second, time enough for whatever might be tried again, and still
    // nothing may be kept.
    for (int second = 0; second < 3600; ++second) Frame(1);
    EXPECT_EQ(Hint(), 5);
    EXPECT_THAT(Hub().GetStatusInfo(), IsEmpty());
    EXPECT_EQ(Common().ConfigHub.Count(), 0);
    EXPECT_FALSE(Preferences::Has("ConfigHub_globaldata") || Preferences::Has("group"));
}

}  // namespace
