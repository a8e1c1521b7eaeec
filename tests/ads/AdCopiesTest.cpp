/*
 * Checks when a newer copy of the advertisement tables may replace the ones that the game starts
 * with, whether it comes as text, from the server or from the file kept beside the saves. The
 * starting tables allow one interstitial a day and most documents offered here allow another
 * number, so that limit tells which tables are in force. The tables sit in a manager that outlives
 * a test, so the fixture empties them before it reads and once more when it goes.
 */
#include <gmock/gmock.h>

#include <filesystem>

#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "engine/data/Json.h"
#include "engine/system/Program.h"
#include "storage/records/StorageMain.h"
#include "support/Global.h"
#include "support/Server.h"
#include "tilegame/progression/InGameLevelSubSystem.h"

namespace {

// The interstitials of a day stand in for everything that can differ.
std::string Document(int version, int interstitials, int player = 101) {
    AdTable table;
    table.version = {{version}};
    table.common = {{.userGroup = player,
                     .platform = 200,
                     .intTotalPerDay = interstitials,
                     .spinStrategy = "1,-1",
                     .spinJackpotRange = "3"}};
    table.spin = {{.id = 1, .rewardPool = "1", .rewardProb = "1"}};
    table.spinreward = {{.id = 1, .reward_id = 101, .num = 1}};
    return Json::Write(table);
}

class AdCopiesTest : public ServerTest {
protected:
    // Version 3 with a limit of 1 is where each test begins. The document and the folders have to
    // be in place before Read looks for them.
    AdCopiesTest() {
        files["Configs/Home/addata"] = Document(3, 1);
        Program::SetFolders(folder, "build/pack");
        Start();
        Read();
    }
    ~AdCopiesTest() override { AdDataConfigManager::Instance().table = {}; }

    // Acts as a new start of the game: with the old tables gone, whatever Limit finds afterwards
    // was read anew.
    static void Read() {
        AdDataConfigManager::Instance().table = {};
        AdDataConfigManager::Instance().InitConfigs();
    }
    // Needs a row for players 101 in the tables, since the pointer is used at once.
    static int Limit() { return AdDataConfigManager::Instance().GetCommonData(101)->intTotalPerDay; }
    static std::filesystem::path Copy() { return Program::Started().data / "refreshed_ad.txt"; }

    // Members are made in this order and destroyed in the opposite one, so the levels are there as
    // long as the advertisements are.
    Global<InGameLevelSubSystem> levels;
    Global<AdSubSystem> ads;
};

TEST_F(AdCopiesTest, TakeTheTablesPlaceWholeOrNotAtAll) {
    const std::string good = Document(3, 2);
    // Each text is refused for a reason of its own. The third is still valid JSON, cut before a
    // section and closed again with a brace. Had one been taken even in part, the limit could have
    // moved from 1 to 2.
    const struct {
        const char* what;
        std::string text;
        const char* error;
    } cases[] = {
        {"nothing", "", "InitConfigsByText with null"},
        {"cut", good.substr(0, good.size() / 2), "ad/data"},
        {"without its last sections", good.substr(0, good.rfind(",\"activitycontrol")) + "}",
         "there is no section"},
        {"another version", Document(4, 2), "Incoming Ad Config Version not match local"},
        {"without a version", "{}", "Out of date ad config with no version"},
        {"without this kind of player", Document(3, 2, 201), "players 101"},
    };
    for (const auto& [what, text, error] : cases) {
        EXPECT_FALSE(AdDataConfigManager::Instance().InitConfigsByText(text)) << what;
        Forgive(testing::HasSubstr(error));
        EXPECT_EQ(Limit(), 1) << what;
    }
    // A document may end before this section, though not before "activitycontrol" as above, and
    // the limit does become 2.
    const std::string withoutClaims = good.substr(0, good.rfind(",\"mailclaimreward")) + "}";
    EXPECT_TRUE(AdDataConfigManager::Instance().InitConfigsByText(withoutClaims));
    EXPECT_EQ(Limit(), 2);
}

// They would end for all players at once.
TEST_F(AdCopiesTest, LeaveTheOffersAsTheyAreUnlessTheySpeakOfThem) {
    // Hides the fixture's member of the same name.
    auto& ads = AdDataConfigManager::Instance();
    // A list that is absent, or that belongs to another platform, leaves the offers 1 and 2 alone.
    // An empty list for this platform does speak of them, and takes them all away.
    const std::pair<std::string, std::vector<int>> cases[] = {
        {R"([{"platform": 200, "has_mastercard": 1, "rvshop_or_rvmarket": 2, "rvmarket_free": [1]}])",
         {1, 2}},
        {R"([{"platform": 700, "packGroupOpen": [3]}])", {1, 2}},
        {R"([{"platform": 200, "packGroupOpen": [3]}])", {3}},
        {R"([{"platform": 200, "packGroupOpen": []}])", {}}};
    for (const auto& [control, offers] : cases) {
        SCOPED_TRACE(control);
        // Set anew in each round, because the one before may have changed it.
        ads.table.control = {{.platform = 200, .packGroupOpen = std::vector{1, 2}}};
        std::string document = Document(3, 1);
        // Ten characters lead up to the brackets, and those two are replaced. The quote in front
        // keeps the search from stopping at "activitycontrol".
        document.replace(document.find(R"("control":[])") + 10, 2, control);
        EXPECT_TRUE(ads.InitConfigsByText(document));
        EXPECT_EQ(ads.GetControlData().packGroupOpen, offers);
    }
}

TEST_F(AdCopiesTest, ComeFromTheServerAndHoldFromTheNextStartOnWithoutIt) {
    server.BeginDocument("ad/data", Document(3, 5));
    ads.LoadLocalRefreshedAdConfig();
    EXPECT_TRUE(Comes([] { return Limit() == 5 && exists(Copy()); }));
    // The copy has been kept, but a start begins with the packed tables until it is loaded.
    Read();
    EXPECT_EQ(Limit(), 1);
    server.Misbehave({.isLost = true}, 9);
    // With the server's answers lost, the limit of 5 can only come from the kept file, and it is
    // there without waiting.
    ads.LoadLocalRefreshedAdConfig();
    EXPECT_EQ(Limit(), 5);

    Read();
    // A link can't be made where a file already stands.
    std::filesystem::remove(Copy());
    std::filesystem::create_symlink("/proc/self/mem", Copy());  // Each try to read it fails.
    ads.LoadLocalRefreshedAdConfig();
    EXPECT_EQ(Limit(), 1);
    Errors();
}

}  // namespace
