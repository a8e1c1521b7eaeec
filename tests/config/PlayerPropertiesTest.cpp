/*
 * Runs the player properties, the purchase type and the A/B tests against a test server. The
 * fixture starts anew and logs a player in; a test then writes what the server should answer into
 * its memory or its config folder, calls a manager and waits with Comes until the answer shows.
 * What the device holds is asked of the managers, and what the server was told is read back from
 * its memory.
 */
#include "config/segmentation/spare/PlayerPropertiesManager.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <fstream>
#include <optional>

#include "config/segmentation/spare/ABTestManager.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/data/Preferences.h"
#include "network/PrivacyModel.h"
#include "network/account/AccountManager.h"
#include "plugins/FirebasePlugin.h"
#include "plugins/SDK.h"
#include "protocol/personas_common.pb.h"
#include "standins/LocalAnalytics.h"
#include "storage/records/StorageCommon.h"
#include "support/Global.h"
#include "support/Server.h"

namespace {

using namespace QuorraKit::Network::API::Protocol;
using testing::ElementsAre;

// A player whose server wants to know who he is.
class PlayerPropertiesTest : public ServerTest {
protected:
    // The login is waited for here, so that no test body asks on behalf of a player who is still
    // logging in.
    PlayerPropertiesTest() {
        Restart();
        AccountManager::Instance().Login({});
        EXPECT_TRUE(Comes([] { return AccountManager::Instance().HasLogin(); }));
    }

    static PlayerPropertiesManager& Player() { return PlayerPropertiesManager::Instance(); }
    // What the server has been told of him.
    Personas Known() {
        // With no row yet the message stays at its defaults, so player_id is 0 and country is
        // empty. Tests can therefore poll it before the first upload. Only the first row is read,
        // which is enough for one player.
        Personas known;
        const auto told = server.Memory().Run("SELECT told FROM personas");
        if (!told.empty()) known.ParseFromString(told.front().Text(0));
        return known;
    }
    // How often it was asked for since the last call.
    std::ptrdiff_t Asked(const std::string& request) {
        return std::ranges::count(server.Requests(), request);
    }
};

TEST_F(PlayerPropertiesTest, ServerAndDeviceTellEachOther) {
    Personas known;
    known.set_max_level_id(12);
    // The message is stored serialized, in the same form that Known parses back.
    server.Memory().Run("INSERT INTO personas VALUES (?, ?)",
                        {std::int64_t(Common().PlayerId), known.SerializeAsString()});
    std::vector<bool> results;
    // Keeps all answers in the order they come: the size tells how many there were, and back() is
    // the latest.
    const auto hear = [&](bool success) { results.push_back(success); };
    Player().Sync(hear);
    // The first question is still under way, so this one is refused at once. That is why false
    // stands in the list before the first call's own answer, true.
    Player().Sync(hear);
    EXPECT_THAT(results, ElementsAre(false)) << "one question at a time";
    EXPECT_TRUE(Comes([&] { return results.size() == 2; }));
    EXPECT_TRUE(results.back() && Player().IsInitialized());
    EXPECT_EQ(Player().PlayerProperties().max_level_id(), 12u);

    Common().Country = "DE";
    // No callback is passed here, so the only sign that the upload is over is the new country in
    // the server's row.
    Player().Upload();
    EXPECT_TRUE(Comes([&] { return Known().country() == "DE"; }));
    EXPECT_EQ(Known().player_id(), Common().PlayerId);
    EXPECT_EQ(Known().platform(), "android");

    Restart();
    // The fault must be set before Init, which sends the question it is meant for.
    server.Misbehave({.status = 500}, 1, "CGetPersonas");
    Player().Init(hear);
    EXPECT_TRUE(Comes([&] { return results.size() == 3; }));
    EXPECT_FALSE(results.back() || Player().IsInitialized());
    // The server has just failed to answer, so the 12 comes from what the device kept over the
    // restart.
    EXPECT_EQ(Player().PlayerProperties().max_level_id(), 12u);
}

TEST_F(PlayerPropertiesTest, BothComeByThemselvesEveryFewMinutes) {
    // Only makes sure that the instance is there before time runs. Sync and Upload aren't called,
    // so whatever reaches the server comes from the frames.
    Player();
    // The list is read and dropped, so that the count below starts from here.
    server.Requests();
    // Ten frames of 0.1 make a second, so this is 125 seconds in small steps, and one question is
    // due in them.
    for (int second = 0; second < 125; ++second)
        for (int frame = 0; frame < 10; ++frame) Frame(0.1);
    EXPECT_TRUE(Comes([] { return Player().IsInitialized(); }));
    EXPECT_EQ(Asked("CGetPersonas"), 1);
    // Goes on to 305 seconds in all. By then an upload must have left a row, which shows as a
    // player_id other than the default 0.
    for (int second = 125; second < 305; ++second)
        for (int frame = 0; frame < 10; ++frame) Frame(0.1);
    EXPECT_TRUE(Comes([&] { return Known().player_id() != 0; }));
}

TEST_F(PlayerPropertiesTest, WhoeverHasPaidIsAPayer) {
    Routines routines;
    LocalAnalytics analytics{[](const std::string&) {}};
    FirebasePlugin firebase{analytics};
    SDK::Instance().firebasePlugin = &firebase;
    PrivacyModel::Instance().SetPrivacyAgreed(true);
    firebase.Initialize();
    EXPECT_TRUE(Comes([&] { return firebase.IsInitialized(); }));
    // Sets all three inputs for each case, so that none depends on the case before it.
    const auto type = [](int cents, int predicted, bool isOverride) {
        Common().RevenueUSDCents = std::uint64_t(cents);
        Common().AdsPredictUserGroup = predicted;
        Common().AdsUserGroupMarketingOverride = isOverride;
        Player().FetchPlayerPurchaseType();
        return int(Player().PurchaseType());
    };
    EXPECT_EQ(type(0, 0, false), 0);
    EXPECT_EQ(type(0, 4, false), 4);
    EXPECT_EQ(type(0, 3, true), 3);
    analytics.values = {{"purchase_probability_most_likely", "true"},
                        {"purchase_probability_least_likely", "true"}};
    // The values from analytics don't count against an override, so 3 stays 3. Without the
    // override they turn the predicted 3 into 2, and 99 cents of revenue give 1 whatever else is
    // set.
    EXPECT_EQ(type(0, 3, true), 3);
    EXPECT_EQ(type(0, 3, false), 2);
    EXPECT_EQ(type(99, 3, true), 1);
    // The plugin lives on this test's stack, so the pointer must go before it does.
    SDK::Instance().firebasePlugin = nullptr;
}

TEST_F(PlayerPropertiesTest, ACampaignIsKnownByPartOfItsName) {
    Common().Marketing.Campaign = "Summer Sale US";
    // Names are compared without case and blanks: "Summer Sale US" contains "summersale", but not
    // "sale us 2". An entry of 0 or one that is no number is passed over, so the next match
    // decides, and "2" as text counts as 2. A list or a broken document gives 0.
    const std::pair<const char*, int> cases[] = {
        {R"({"summersale": 2})", 2},
        {R"({"sale us 2": 3})", 0},
        {R"({"summer": 0, "other": 3, "SALE": "2", "us": 4})", 2},
        {R"({"summer": "many", "us": 4})", 4},
        {R"(["summer"])", 0},
        {R"({"summer": )", 0},
    };
    for (const auto& [document, type] : cases) {
        // The unnamed stream closes at the end of this statement, so the file is complete before
        // it is fetched.
        std::ofstream(folder / "server/config/campaigns_group.json") << document;
        // Being optional, it tells an answer of 0 from no answer yet.
        std::optional<int> found;
        Player().FetchMarketingOverrides([&](PlayerPurchaseType heard) { found = int(heard); });
        EXPECT_TRUE(Comes([&] { return found.has_value(); }));
        EXPECT_EQ(found, type) << document;
    }
}

TEST_F(PlayerPropertiesTest, EachTestHasItsText) {
    std::ofstream(folder / "server/config/abtests.json") << R"({"colours": "warm"})";
    std::vector<bool> results;
    // The outcome comes as an event and not through a callback, so the subscription has to stand
    // before the request.
    EventManager::Instance().Subscribe<ABTestRequestFinishEvent>(
        [&](const ABTestRequestFinishEvent& event) { results.push_back(event.success); });
    auto& tests = ABTestManager::Instance();
    tests.Request();
    EXPECT_TRUE(Comes([&] { return !results.empty(); }));
    EXPECT_THAT(results, ElementsAre(true));
    EXPECT_EQ(tests.GetConfig("colours"), "warm");
    // The text is kept in the preferences under this name. Once that entry is damaged, the test
    // has no text, just like one that was never there.
    Preferences::SetText("ABTEST_colours", "damaged");
    for (const char* key : {"colours", "sounds", ""}) EXPECT_EQ(tests.GetConfig(key), "") << key;
}

}  // namespace
