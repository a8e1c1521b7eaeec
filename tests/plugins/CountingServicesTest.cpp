/*
 * Checks what the two counting services, Adjust and Firebase, are told about a player, and when.
 * The fixture starts the game with services that write down each call; Heard() returns these lines
 * and empties the list, so that an expectation covers what happened since the last look. Most
 * tests first call Agree(), because nothing is told before the player's consent. Some also look at
 * the events waiting for the game's own server, and the last one talks to a test server about the
 * push token.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <algorithm>
#include <cstdlib>
#include <optional>
#include <stdexcept>
#include <thread>

#include "engine/objects/Callback.h"
#include "engine/time/Clock.h"
#include "network/BIManager.h"
#include "network/MirelBI.h"
#include "network/PrivacyModel.h"
#include "network/account/AccountManager.h"
#include "protocol/bi.pb.h"
#include "storage/records/StorageCommon.h"
#include "support/CountingServices.h"
#include "support/Server.h"
#include "util/DateTime.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;
using Calls = std::vector<std::string>;

// A new player, whom nobody has asked yet.
class CountingServicesTest : public SaveTest {
protected:
    // Adjust knows events by token, so "heart_beat" is heard as "beat" below.
    CountingServicesTest() {
        Start();
        services.emplace(AdjustConfigInfo{
            .appToken = "app",
            .events = {{"GAME_EVENT_PASS_LV10", "ten"}, {"heart_beat", "beat"}, {"purchase", "buy"}},
            .trackers = {{"friends", "f1"}},
            .trackerUrl = "https://example.org/"});
    }

    // The frames give the services time to start. What they say meanwhile is thrown away, so a
    // test begins with an empty list.
    void Agree() {
        PrivacyModel::Instance().SetPrivacyAgreed(true);
        for (int i = 0; i < 5; ++i) Frame();
        Heard();
    }
    Calls Heard() { return services->Heard(); }

    // Optional because the services may only be made after Start(), which runs in the
    // constructor's body.
    std::optional<CountingServices> services;
};

TEST_F(CountingServicesTest, NobodyHearsAnythingBeforeThePlayerHasAgreed) {
    Common().PlayerId = 7;
    // Adjust keeps this early event and tells it after its start, with the player's number. The
    // two early calls to Firebase are not made up for later.
    services->adjust.TrackEvent("heart_beat", 0, "{}");
    services->firebase.TrackEvent("purchase", 0, "{}");
    services->firebase.RecordError("error", "early");
    for (int i = 0; i < 90; ++i) Frame(0.01);
    EXPECT_THAT(Heard(), IsEmpty());
    EXPECT_EQ(services->adjust.GetTrackeeID(), "");

    PrivacyModel::Instance().SetPrivacyAgreed(true);
    for (int i = 0; i < 5; ++i) Frame();
    EXPECT_THAT(Heard(), ElementsAre("FireBase Start", "Adjust Start app",
                                     "Adjust TrackEvent beat playerId=7", "FireBase SetUserId 7"));
    // A new number is noticed in the next frame, and Firebase alone is told.
    Common().PlayerId = 8;
    Frame();
    EXPECT_THAT(Heard(), ElementsAre("FireBase SetUserId 8"));
    EXPECT_THAT(std::string(Common().FirebaseInstanceId), StartsWith("local-"));
}

TEST_F(CountingServicesTest, MilestonesReachBothOnceAndOtherEventsNone) {
    Agree();
    MirelBI::DoThirdPartyEvt("GAME_EVENT_PASS_LV10");
    EXPECT_THAT(Heard(), ElementsAre("FireBase LogEvent GAME_EVENT_PASS_LV10", "Adjust TrackEvent ten"));
    // The rule is found whatever the case of the letters. Firebase gets the name as it was written
    // here, Adjust the same token as before.
    BIManager::Instance().onThirdPartyTracking("game_event_pass_lv10");
    EXPECT_THAT(Heard(), ElementsAre("FireBase LogEvent game_event_pass_lv10", "Adjust TrackEvent ten"));
    // Level 11 has no rule, though its name differs from the milestone's by one digit.
    MirelBI::DoThirdPartyEvt("GAME_EVENT_PASS_LV11");
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_STORY, "1010101");
    MirelBI::SendFunnelGameEvent(BiEventRovanti::GAME_EVENT_LAUNCH_APP);
    EXPECT_THAT(Heard(), IsEmpty());
}

TEST_F(CountingServicesTest, ARuleCanFollowAnyEvent) {
    Agree();
    auto& reports = BIManager::Instance();
    const ThirdPartyTrackingConfig onlyHere{.eventName = "GAME_EVENT_STORY", .enableAdjust = false};
    EXPECT_TRUE(reports.AddThirdPartyTrackingConfig("GAME_EVENT_STORY", onlyHere));
    // Both spellings mean the same event, so the second rule is refused and the first stays in
    // force.
    EXPECT_FALSE(reports.AddThirdPartyTrackingConfig("GameEventStory", {})) << "it has one";
    MirelBI::SendGameEvent(BiEventRovanti::GAME_EVENT_STORY, "1010101");
    EXPECT_THAT(Heard(), ElementsAre("FireBase LogEvent GameEventStory"));
    // Called directly, an event needs no rule added here, and its values go to both services.
    reports.ThirdPartyTrack("heart_beat", {{"mood", "good"}, {"rate", 4.5}});
    EXPECT_THAT(Heard(), ElementsAre("FireBase LogEvent heart_beat mood=good rate=4.5",
                                     "Adjust TrackEvent beat mood=good rate=4.5"));
}

TEST_F(CountingServicesTest, APurchaseIsWorthWhatItCostAndATestNothing) {
    Agree();
    // The object is left open, so that a case can finish it; the last case does not and must be
    // ignored as broken JSON.
    const std::string facts = R"("price": 4.99, "currency": "EUR", "transactionId": "t1", )";
    const std::string told = "Adjust TrackEvent buy currency=EUR isTest=";
    // A test purchase is told as an event, but without revenue and transaction. Without a price,
    // or with a list in place of an object, nothing is told.
    const struct {
        std::string info;
        Calls heard;
    } cases[] = {{"{" + facts + R"("isTest": false})",
                  {told + "false price=4.99 transactionId=t1 revenue=4.99 EUR transaction=t1"}},
                 {"{" + facts + R"("isTest": true})", {told + "true price=4.99 transactionId=t1"}},
                 {R"({"currency": "EUR", "transactionId": "t1", "isTest": false})", {}},
                 {R"(["price", 4.99])", {}},
                 {"{" + facts, {}}};
    for (const auto& one : cases) {
        services->adjust.TrackEvent("purchase", 0, one.info);
        EXPECT_EQ(Heard(), one.heard) << one.info;
    }
}

// Who has paid so much in his first days; the purchase that takes him there counts with all before it.
TEST_F(CountingServicesTest, ARevenueMilestoneCountsInThePlayersFirstDays) {
    Agree();
    constexpr std::uint64_t day = 24 * 60 * 60 * 1000, installed = 20'000 * day;
    // Money is in cents, and the total already includes the purchase. With 1500 in total and 1000
    // of it new, the player had 500, so the limit of 1000 is crossed now and the whole 15 dollars
    // count. With 3000 he had 2000 before, so just the new 10 count. The seventh day ends one
    // millisecond before installed + 7 * day. A clock set back makes now smaller than installed,
    // where a plain unsigned difference would wrap to a huge age; the purchase still counts.
    const struct {
        const char* what;
        std::uint64_t now, total, revenue;
        const char* value;
    } cases[] = {{"crossed now", installed + day, 1500, 1000, "15"},
                 {"crossed before", installed + day, 3000, 1000, "10"},
                 {"just reached", installed + day, 1000, 1, "10"},
                 {"not yet", installed + day, 999, 999, nullptr},
                 {"the last day", installed + 7 * day - 1, 1500, 1000, "15"},
                 {"too late", installed + 7 * day, 1500, 1000, nullptr},
                 {"his clock was set back", installed - day, 1500, 1000, "15"}};
    for (const auto& [what, now, total, revenue, value] : cases) {
        Common().InstalledAt = installed;
        Common().UpdatedAt = now;
        Common().RevenueUSDCents = total;
        BIManager::Instance().TrackIAPLTV("marketing_purchase_probability_most_likely", revenue, 1000, 7);
        const Calls told = Heard();
        EXPECT_EQ(told.size(), value ? 1u : 0u) << what;
        if (value && !told.empty())
            EXPECT_EQ(told[0], std::string("FireBase LogEvent marketing_purchase_probability_most_likely ") +
                                   "value=" + value + " currency=USD")
                << what;
    }
}

// The makers compare campaigns by what their players do, and a friend's invitation is worth something to him.
TEST_F(CountingServicesTest, WhereThePlayerHasComeFromIsKept) {
    Agree();
    struct : LocalAttribution {
        using LocalAttribution::LocalAttribution;
        // Keeps the callback, so that the test decides when an attribution arrives and can send a
        // second one.
        void Start(const std::string&, Callback<const Attribution&> attributed) override {
            tell = attributed;
        }
        std::string Adid() const override { return "installation 5"; }
        Callback<const Attribution&> tell;
    } service{[](const std::string&) {}};
    AdjustPlugin plugin(service, {.appToken = "app"});
    SDK::Instance().adjustPlugin = &plugin;
    plugin.Initialize();
    for (int i = 0; i < 5; ++i) Frame();
    const std::size_t before = BIManager::Instance().WaitingEvents().size();
    // An organic player brings no invitation, even if a click label is there.
    service.tell({.trackerName = "Organic", .clickLabel = "no invitation"});
    EXPECT_EQ(plugin.inviteCode, "");
    service.tell(
        {.trackerName = "Invite", .network = "Friends", .campaign = "Spring", .clickLabel = "code 7"});
    EXPECT_EQ(BIManager::Instance().WaitingEvents().size(), before + 2) << "the server hears of each change";
    for (int i = 0; i < 20; ++i) Frame(10);
    EXPECT_EQ(Common().InviteCode.Get(), "code 7");
    EXPECT_EQ(Common().Marketing.Network.Get() + Common().Marketing.Campaign.Get(), "FriendsSpring");
    EXPECT_EQ(Common().AdjustId.Get(), "installation 5");
    // The plugin is a local of this test, so the shared pointer to it must not outlive it.
    SDK::Instance().adjustPlugin = nullptr;
}

TEST_F(CountingServicesTest, AnEventCanBeToldAndALinkMadeByItsToken) {
    Agree();
    // Takes the token itself, not the name that the settings map to it.
    services->adjust.TrackEventWithToken("beat");
    EXPECT_THAT(Heard(), ElementsAre("Adjust TrackEvent beat"));
    EXPECT_EQ(services->adjust.GetTrackerUrl("friends"), "https://example.org/f1");
}

// Each advertisement pays so much at this hour of the year's last days.
TEST_F(CountingServicesTest, SumsAreToldWhenAdvertisementsHaveBroughtThem) {
    // Small sums are saved up: 0.004 three times is held back at 0.008 and told as 0.012, and the
    // -1 between them takes nothing away. The other events have fixed amounts and come when the
    // day's sum passes them: 0.30 and 0.20 make 0.50, which passes 0.35 and 0.46. Hour 24 begins a
    // new day, so at hour 25 the sum goes from 0.20 to 2.20 and passes all five, two of them for
    // the second time.
    const struct {
        int hour;
        float dollars;
        Calls sums;
    } cases[] = {
        {1, 0.30f, {}},  // Nobody is there yet to hear it.
        {2, 0, {"Total_Ads_Revenue_001 0.3"}},
        {3,
         0.20f,
         {"Total_Ads_Revenue_001 0.2", "AdLTV_OneDay_Top30Percent 0.46", "AdLTV_OneDay_Top40Percent 0.35"}},
        {4, 0.004f, {}},
        {5, -1, {}},
        {6, 0.004f, {}},
        {23, 0.004f, {"Total_Ads_Revenue_001 0.012"}},
        {24, 0.20f, {"Total_Ads_Revenue_001 0.2"}},
        {25,
         2,
         {"Total_Ads_Revenue_001 2", "AdLTV_OneDay_Top10Percent 0.97", "AdLTV_OneDay_Top20Percent 0.64",
          "AdLTV_OneDay_Top30Percent 0.46", "AdLTV_OneDay_Top40Percent 0.35",
          "AdLTV_OneDay_Top50Percent 0.26"}},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.hour);
        Clock::SetWallTime(
            DateTime(2026, 12, 30).ToUtc().AddMilliseconds(one.hour * 3'600'000).Milliseconds());
        services->firebase.TrackAdRevenue(one.dollars, "net", "unit", "place", "REWARDED");
        Calls sums;
        for (const std::string& line : Heard()) {
            char event[64];
            float value = 0;
            // Lines of another form are skipped. The width of 63 leaves room for the closing zero
            // in event.
            if (std::sscanf(line.c_str(), "FireBase LogEvent %63s currency=USD value=%f", event, &value) == 2)
                sums.push_back(fmt::format("{} {:.3g}", event, value));
        }
        EXPECT_EQ(sums, one.sums);
        // Agree() throws away what it hears, so the 0.3 expected at hour 2 must be told after it.
        if (one.hour == 1) Agree();
    }
}

TEST_F(CountingServicesTest, AnErrorSaysWhatWentWrongAndNotWhoThePlayerIs) {
    SDK::Instance().Initialize(false);  // From now on it hears of errors.
    Agree();
    // The home folder holds the player's name, so the report has to write it as "~".
    setenv("HOME", "/home/ada.lovelace", 1);
    const std::size_t before = BIManager::Instance().WaitingEvents().size();
    // The error comes from another thread, which is joined before anyone looks at what was heard.
    std::thread([] {
        try {
            throw std::runtime_error("/home/ada.lovelace/save.db: \xff http://server/a?token=hush is gone");
        } catch (...) {
            LogCaught("a helper");
        }
    }).join();
    // The byte \xff is not valid UTF-8 and becomes the replacement character, and the address
    // loses its query with the token.
    const std::string told = "~/save.db: \xef\xbf\xbd http://server/a is gone";
    EXPECT_THAT(Heard(), ElementsAre("FireBase RecordError std::runtime_error: " + told));
    Forgive(testing::HasSubstr("a helper failed: "));

    // The game's own server gets the same cleaned text, with the error's type and the place that
    // caught it in fields of their own.
    const auto waiting = BIManager::Instance().WaitingEvents();
    ASSERT_EQ(waiting.size(), before + 1);
    QuorraKit::Network::API::Protocol::BiEventCommon event;
    ASSERT_TRUE(event.ParseFromString(waiting.back()->payload()));
    const auto& error = event.error_event();
    EXPECT_EQ(error.errmsg(), told);
    EXPECT_EQ(error.errno_(), "std::runtime_error");
    EXPECT_EQ(error.log_type(), "Exception");
    EXPECT_THAT(error.stacks(), ElementsAre("a helper"));
}

using PushTokenTest = ServerTest;

TEST_F(PushTokenTest, TheServerIsAskedUntilItHasIt) {
    Start();
    PrivacyModel::Instance().SetPrivacyAgreed(true);
    AccountManager::Instance().token = server.LogIn(7);
    AccountManager::Instance().loginStatus = LoginStatus::LOGIN;
    // The first answer carries code 1, so the token has to be sent again; the later ones carry 0,
    // which ends the asking.
    server.Misbehave({.code = 1}, 1, "CBindFirebase");
    server.Misbehave({.code = 0}, 9, "CBindFirebase");

    CountingServices services;
    // Adds up over all the polls below, because Requests() hands out just what has come in since
    // the last call.
    std::ptrdiff_t asked = 0;
    const auto isAsked = [&](int times) {
        return
            [&, times] { return (asked += std::ranges::count(server.Requests(), "CBindFirebase")) >= times; };
    };
    EXPECT_TRUE(Comes(isAsked(1)));
    EXPECT_FALSE(Comes(isAsked(2), 1)) << "it has to wait";
    // Lets the waiting time pass; without it the second request does not come.
    Frame(10);
    EXPECT_TRUE(Comes(isAsked(2)));
    Frame(10);
    EXPECT_FALSE(Comes(isAsked(3), 1)) << "the server has it";
}

}  // namespace
