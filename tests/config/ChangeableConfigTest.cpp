/*
 * Checks what the game makes of values fetched from afar: thresholds by country, the player's
 * group, a prediction event and words laid over the tables. The fixture starts a game with
 * CountingServices in place of real ones; its Fetch swaps the service's values, asks for them and
 * plays on for a moment so that the answer can be taken in. What the services are told is read
 * with Heard, which empties the list. The last test runs against a game server instead, whose
 * answer about groups goes before the fetched one.
 */
#include "config/segmentation/ChangeableConfig.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <map>
#include <optional>

#include "config/localization/LocaleConfigManager.h"
#include "config/localization/formats/LocaleTable.h"
#include "engine/data/Preferences.h"
#include "network/BIManager.h"
#include "network/PrivacyModel.h"
#include "network/account/AccountManager.h"
#include "protocol/account.pb.h"
#include "protocol/bi.pb.h"
#include "storage/records/StorageCommon.h"
#include "support/CountingServices.h"
#include "support/Server.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Values = std::map<std::string, std::string>;

// A player whose game asks a service for values from afar.
class ChangeableConfigTest : public SaveTest {
protected:
    // The last call drops what the start itself has reported, so that a test hears only of its own
    // doings.
    ChangeableConfigTest() {
        Start();
        PrivacyModel::Instance().SetPrivacyAgreed(true);
        services.emplace();
        Play(0.1);
        services->Heard();
    }

    static ChangeableConfig& Config() { return ChangeableConfig::Instance(); }
    // The makers change these, and the game fetches them.
    void Fetch(const Values& values) {
        // Replaces the whole map, so a key left out here is no longer offered by the service, even
        // if an earlier Fetch had it.
        services->analytics.values = values;
        Config().FetchDataAsync(false);
        Play(0.1);
    }

    std::optional<CountingServices> services;
};

TEST_F(ChangeableConfigTest, EachCountryHasItsThresholds) {
    // The game's own thresholds, expected wherever no fetched entry fits.
    const std::vector<float> own = {0.97f, 0.64f, 0.46f, 0.35f, 0.26f};
    // Doubled braces stand for single ones in fmt. only("DE", "android", 2) gives {"DE":
    // {"android": {"thresholds": [2]}}}.
    const auto only = [](const char* country, const char* platform, int threshold) {
        return fmt::format(R"({{"{}": {{"{}": {{"thresholds": [{}]}}}}}})", country, platform, threshold);
    };
    // The order of the cases matters, for each builds on those before it. A fetched document
    // changes just the countries that it names: the 1 for OTHERS from the second case still holds
    // in the fourth, where the country is empty, and in the ninth, for FR. An empty or cut text
    // leaves things as they were, so DE keeps its 2 in the fifth. An entry that is null or only
    // for ios replaces the earlier one and leads back to the game's own thresholds.
    const struct {
        std::string fetched, country;
        std::vector<float> thresholds;
    } cases[] = {
        {"", "DE", own},
        {only("OTHERS", "android", 1), "DE", {1}},
        {only("DE", "android", 2), "de", {2}},
        {"", "", {1}},
        {R"({"DE": {"android": {"thresholds": [3]}}, "OTHERS": )", "DE", {2}},  // Cut, so nothing counts.
        {only("DE", "ios", 4), "DE", own},
        {R"({"DE": {"android": null}})", "DE", own},
        {R"({"DE": null})", "DE", own},
        {"", "FR", {1}},
        {R"({"OTHERS": null})", "FR", own},
    };
    for (const auto& [fetched, country, thresholds] : cases) {
        Common().Country = country;
        Fetch({{"taichi_configs", fetched}});
        EXPECT_EQ(Config().GetTaichiAC25Config().thresholds, thresholds) << fetched << country;
    }
}

TEST_F(ChangeableConfigTest, ThePlayerIsInOneGroupAtATime) {
    EXPECT_FALSE(Config().IsTargetPlayer());
    // Written straight into the preferences, as if an earlier run had left it there.
    Preferences::SetText("group", "5");
    EXPECT_EQ(Config().GetGroups(), "5") << "as when the game ended";
    Preferences::Delete("group");
    Config().SetGroupId("7");
    EXPECT_THAT(services->Heard(), ElementsAre("Adjust SetPartnerParameter abtests=7"));
    // Back and forth between two groups: the current one is the last set, while the list of all of
    // them names 7 once although it was set twice.
    Config().SetGroupId("12");
    Config().SetGroupId("7");
    EXPECT_EQ(Config().GetGroups(), "7");
    EXPECT_EQ(Config().GetGroupsAll(), "7,12");
    EXPECT_TRUE(Config().IsTargetPlayer());

    Config().SetGroupId("");
    EXPECT_FALSE(Config().IsTargetPlayer());
    EXPECT_FALSE(Preferences::Has("group"));
    // With no group kept any more, the fetched one is taken.
    Fetch({{"group", "afar"}});
    EXPECT_EQ(Config().GetGroups(), "afar");
}

TEST_F(ChangeableConfigTest, AFetchThatFailsOrNeverEndsChangesNothing) {
    Fetch({{"price", "5"}});
    // Both ends must leave the 5 fetched before in force, over the default of 4. "size" was never
    // fetched, so its default is returned. No event may go out for the prediction, since its value
    // hasn't arrived.
    for (const auto end : {LocalAnalytics::Fetch::Fails, LocalAnalytics::Fetch::NeverEnds}) {
        services->analytics.fetch = end;
        Fetch({{"price", "6"}, {"marketing_purchase_probability_most_likely", "true"}});
        EXPECT_EQ(Config().AddChangeableConfig("price", "4"), "5");
        EXPECT_EQ(Config().AddChangeableConfig("size", "4"), "4");
        EXPECT_THAT(services->Heard(), IsEmpty());
    }
    services->analytics.fetch = LocalAnalytics::Fetch::Succeeds;
    Fetch({{"marketing_purchase_probability_most_likely", "true"}});
    // The successful fetch no longer has a price, so the 5 is gone and the default that
    // AddChangeableConfig was given above remains.
    EXPECT_EQ(Config().GetRemoteStringValue("price"), "4");
    EXPECT_THAT(services->Heard(), ElementsAre("FireBase LogEvent prediction_payer"));
}

TEST_F(ChangeableConfigTest, WordsFromAfarLieOverTheGamesOwn) {
    // Fetched before the tables are loaded below. The German text is cut in the middle, so none of
    // it may count.
    Fetch({{"locale_en", R"([{"Key": "a", "Value": "changed"}])"}, {"locale_de", R"([{"Key": "a", "Val)"}});
    for (const std::string language : supportedLocales)
        files["Export/Configs/LocaleConfig/locale_loading_" + language] =
            R"([{"Key": "a", "Value": ")" + language + R"( a"}, {"Key": "b", "Value": ")" + language +
            R"( b"}])";
    auto& texts = LocaleConfigManager::Instance();
    texts.LoadBakLocale();
    Forgive(testing::HasSubstr(
        "GetLocalString error, key = &key.UI_tips_text"));  // Other words of the loading screen are missing.
    std::string all;
    for (const char* language : {"en", "de", "fr"})
        for (const char* key : {"a", "b"}) {
            std::string text;
            EXPECT_TRUE(texts.TryGetLocalString(key, language, text));
            all += text + ", ";
        }
    // Only "a" in English differs from the table. Its "b" isn't named in the fetched text and
    // stays.
    EXPECT_EQ(all, "changed, en b, de a, de b, fr a, fr b, ");
}

using TestGroupTest = ServerTest;

TEST_F(TestGroupTest, TheServerHasTheLastWord) {
    using namespace QuorraKit::Network::API::Protocol;
    Start();
    PrivacyModel::Instance().SetPrivacyAgreed(true);
    AccountManager::Instance().token = server.LogIn(7);
    AccountManager::Instance().loginStatus = LoginStatus::LOGIN;
    CountingServices services;
    // What the game fetches as it starts names no group, so it asks the server nothing of its own.
    for (int i = 0; i < 5; ++i) Frame();
    services.analytics.values = {{"group", "afar"}};
    const auto groups = [] { return ChangeableConfig::Instance().GetGroups(); };

    // Spoils one answer, and only to this kind of request, so that the next fetch can succeed.
    server.Misbehave({.code = 1}, 1, "CGetTestGroups");
    ChangeableConfig::Instance().FetchDataAsync(false);
    // Looks at the newest waiting event alone. An empty list or a payload that can't be parsed
    // counts as not yet reported, and Comes tries again.
    const auto isReported = [] {
        const auto waiting = BIManager::Instance().WaitingEvents();
        BiEventCommon event;
        return !waiting.empty() && event.ParseFromString(waiting.back()->payload()) &&
               event.common_game_event().common_game_event_type() ==
                   BiEventCommon::COMMON_GAME_EVENT_TYPE_USER_GROUP_CONFIG_FAILURE;
    };
    EXPECT_TRUE(Comes(isReported));
    EXPECT_EQ(groups(), "afar");

    SGetTestGroups answer;
    // The answer names two groups, and the first is the one expected to count.
    for (const char* group : {"near", "nearer"}) answer.add_group_ids(group);
    server.Misbehave({.code = 0, .message = answer.SerializeAsString()}, 1, "CGetTestGroups");
    ChangeableConfig::Instance().FetchDataAsync(false);
    // The fetched "afar" holds until the server has answered, so this has to wait rather than
    // compare at once.
    EXPECT_TRUE(Comes([&] { return groups() == "near"; }));
}

}  // namespace
