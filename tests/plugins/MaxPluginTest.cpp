/*
 * Checks how MaxPlugin turns the reports of an advertising service into the game's events, and how
 * AdsManager passes the game's wishes on. Service stands in for the real one: it writes the calls
 * it gets into one string, and Tell() sends a report to the listener that the plugin has left
 * there. The fixture's handlers on the dispatcher write the outcome into told. Since loading waits
 * for some time to pass, several tests move the clock in small frames and look at the string
 * before and after the moment that counts.
 */
#include "plugins/ads/MaxPlugin.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <memory>
#include <string>
#include <vector>

#include "plugins/AdsEventDispatcher.h"
#include "plugins/ads/AdsManager.h"
#include "support/Saves.h"

namespace {

using What = MaxReport::What;

// Tells what a test wants, and counts what it is asked to load.
class Service : public MaxSdk {
public:
    void InitializeSdk(const std::string&, std::function<void(const MaxReport&)> listener) override {
        // There is room for one listener. When a second plugin initialises on the same service, it
        // gets the reports and the first one hears nothing more.
        listener_ = std::move(listener);
    }
    void SetUserId(const std::string&) override {}
    void Load(AD_Type, const std::string& adUnitId) override { loaded += adUnitId + " "; }
    // Everything is ready at any time, so a test can play an advertisement without having loaded
    // it.
    bool IsReady(AD_Type, const std::string&) const override { return true; }
    void Show(AD_Type, const std::string&, const std::string&) override {}
    void Create(AD_Type, const std::string& adUnitId) override { loaded += adUnitId + " "; }
    void SetShown(AD_Type, const std::string& adUnitId, bool isShown) override {
        loaded += (isShown ? "+" : "-") + adUnitId + " ";
    }
    void UpdatePosition(AD_Type, const std::string& adUnitId, Vec2 place) override {
        loaded += fmt::format("{} at {},{} ", adUnitId, place.x, place.y);
    }
    void SetBannerWidth(const std::string& adUnitId, float width) override {
        loaded += fmt::format("{} of {} ", adUnitId, width);
    }
    void SetMuted(bool muted) override { isMuted = muted; }
    bool IsMuted() const override { return isMuted; }
    void SetTestDeviceAdvertisingIdentifiers(const std::vector<std::string>& adids) override {
        for (const std::string& adid : adids) loaded += "sample for " + adid + " ";
    }

    // Somebody must have called InitializeSdk before, because calling an empty std::function
    // throws. The report names only kind and event and leaves the rest at its defaults.
    void Tell(AD_Type kind, What what) const {
        MaxReport report;
        report.kind = kind;
        report.what = what;
        listener_(report);
    }
    // Not only loads end up here but also creating, showing, hiding, moving and resizing. The
    // order of the calls is thus checked along with the calls themselves.
    std::string loaded;
    bool isMuted = false;

private:
    std::function<void(const MaxReport&)> listener_;
};

class MaxPluginTest : public SaveTest {
protected:
    MaxPluginTest() {
        reports.onAdsPlayFinish.Add([this](const AdsUnitDefine&, const SDKError& error) {
            told += error.err == Constants::kErrorSuccess ? "over " : "failed ";
        });
        // Comes in addition to the end of a rewarded video. In the table of the first test an
        // interstitial has only "over ".
        reports.onAdsWatched.Add(
            [this](const AdsUnitDefine& ad) { told += ad.m_Need_Reward ? "paid " : "unpaid "; });
        reports.onAdsClick.Add([this](const AdsUnitDefine&) { told += "tapped "; });
        plugin.Initialize();
    }

    AdsEventDispatcher reports;
    Service service;
    // The configuration has units for interstitials and videos but none for banners. The plugin
    // keeps to the service and dispatcher declared before it, which therefore live longer.
    MaxPlugin plugin{service, reports, {"key", {{"interstitial", "0"}}, {{"video", "0"}}}};
    std::string told;
};

// Where the service doesn't tell the end, the player's next touch does.
TEST_F(MaxPluginTest, EachAdvertisementHasAnEnd) {
    using enum MaxReport::What;
    constexpr AD_Type video = AD_Type::RewardVideo, interstitial = AD_Type::Interstitial;
    // Each row plays on the same plugin, so a row has to bring its advertisement to an end before
    // the next can start. The reward depends on ReceivedReward alone: Displayed and Hidden without
    // it give "over unpaid ". What was never displayed fails and is not paid or unpaid either.
    const struct {
        const char* what;
        AD_Type kind;
        std::vector<What> reports;
        bool isTouched;
        std::string end;
    } cases[] = {{"seen to its end", video, {Displayed, ReceivedReward, Hidden}, false, "over paid "},
                 {"left early", video, {Displayed, Hidden}, false, "over unpaid "},
                 {"can't be shown", video, {DisplayFailed}, false, "failed "},
                 {"its end got lost", video, {Displayed, ReceivedReward}, true, "over paid "},
                 {"it never appeared", video, {}, true, "failed "},
                 {"nothing is lost", video, {Displayed, ReceivedReward, Hidden}, true, "over paid "},
                 {"an interstitial", interstitial, {Displayed, Hidden}, false, "over "},
                 {"one that got lost", interstitial, {Displayed}, true, "over "}};
    for (const auto& [what, kind, said, isTouched, end] : cases) {
        told.clear();
        EXPECT_TRUE(plugin.PlayAds({.m_Type = kind}, "here"));
        for (const What report : said) service.Tell(kind, report);
        // The reports get a frame before the touch comes. In the row where nothing is lost,
        // EndUnseen() then meets an advertisement that is already over and must not end it a
        // second time.
        Frame();
        if (isTouched) plugin.EndUnseen(kind);
        EXPECT_EQ(told, end) << what;
    }
}

// Without a unit nobody asks the service for any.
TEST_F(MaxPluginTest, ABannerIsMadeSoonAfterTheStartWhereTheConfigurationNamesOne) {
    MAXConfigInfo config{"key", {{"interstitial", "0"}}, {{"video", "0"}}, {{"banner", "0"}}};
    // Shares service and dispatcher with the fixture's plugin. What it causes is therefore found
    // in the same loaded and told.
    MaxPlugin other(service, reports, config);
    other.Initialize();
    service.Tell(AD_Type::Unknown, What::Initialized);
    Frame(0.1);
    Frame(1.8);
    // By now 0.1 + 1.8 = 1.9 seconds have passed since the service was ready, and at the next
    // check it is 2.5. The first load falls in between. It fetches the video and the banner, while
    // the interstitial is not among them.
    EXPECT_EQ(service.loaded, "");
    Frame(0.3);
    Frame(0.3);
    EXPECT_EQ(service.loaded, "video banner ");
    other.ShowBanner();
    // This configuration names no rectangle, so the call leaves nothing between "+banner" and
    // "-banner".
    other.ShowMRec();
    other.HideBanner();
    EXPECT_EQ(service.loaded, "video banner +banner -banner ");
    service.Tell(AD_Type::Banner, What::Clicked);
    Frame();
    EXPECT_EQ(told, "tapped ");
}

// Whoever has agreed on no rectangle has none to move.
TEST_F(MaxPluginTest, WhatStaysOnTheScreenObeysTheGame) {
    AdsManager ads(reports);
    for (const bool hasRectangle : {true, false}) {
        MAXConfigInfo config{"key", {{"interstitial", "0"}}, {{"video", "0"}}, {{"banner", "0"}}};
        if (hasRectangle) config.AndroidMRECPlacementsWithEcpmFloor = {{"rectangle", "0"}};
        // The second pass registers under the same name and replaces the first plugin. If both
        // stayed, the banner's calls would appear twice.
        ads.Register(MaxPlugin::Name, std::make_unique<MaxPlugin>(service, reports, config));
        // Drops whatever registering has asked of the service, so that only the calls below are
        // compared.
        service.loaded.clear();
        ads.ShowBanner();
        ads.UpdateBannerPosition(20, 60);
        ads.SetBannerWidth(400);
        ads.HideBanner();
        ads.ShowMrec();
        ads.UpdateMRECPosition(1, 2);
        ads.HideMrec();
        EXPECT_EQ(service.loaded, std::string("+banner banner at 20,60 banner of 400 -banner ") +
                                      (hasRectangle ? "+rectangle rectangle at 1,2 -rectangle " : ""));
    }
    service.loaded.clear();
    ads.SetTestDeviceAdvertisingIdentifiers("");
    ads.SetTestDeviceAdvertisingIdentifiers("mine");
    ads.SpendCurrency();
    EXPECT_EQ(service.loaded, "sample for mine ");
    for (const bool muted : {true, false}) {
        ads.SetMuted(muted);
        // The state is read from the manager and from the service, for a manager that only
        // remembered the wish would pass the first check alone.
        EXPECT_EQ(ads.IsMuted(), muted);
        EXPECT_EQ(service.isMuted, muted);
    }
}

// The panel shows what there is. A service that says so twice has two.
TEST_F(MaxPluginTest, WhatIsThereIsCountedUntilNobodyListens) {
    AdsManager ads(reports);
    for (const auto& [kind, price] : {std::pair(AD_Type::RewardVideo, 0.5f),
                                      {AD_Type::RewardVideo, 1.25f},
                                      {AD_Type::Interstitial, 0.0f}})
        reports.onAdsLoadFinish({.m_PluginName = "MAX", .m_Type = kind, .m_EcpmFloor = price, .m_Weight = 3},
                                {});
    EXPECT_EQ(ads.RewardBufferCount(), 2);
    EXPECT_EQ(ads.InterstitialBufferCount(), 1);
    EXPECT_EQ(ads.StatusOf(AD_Type::RewardVideo), "MAX | 1.25 | 3\nMAX | 0.5 | 3\n") << "the best one first";
    EXPECT_EQ(ads.StatusOf(AD_Type::OfferWall), "");

    // Takes away the lines written so far, so that the next call returns only what the change of
    // availability adds.
    Lines();
    reports.onAdsAvailabilityChanged({.m_PluginName = "MAX"}, false);
    EXPECT_THAT(Lines(), testing::ElementsAre(testing::HasSubstr("id:MAX, new state is false")));
    // After this the manager no longer listens to the dispatcher, and the same event as before
    // writes no line.
    ads.Clear();
    reports.onAdsAvailabilityChanged({.m_PluginName = "MAX"}, true);
    EXPECT_THAT(Lines(), testing::IsEmpty());
}

// Many failures in a row are one new attempt, two seconds after the last.
TEST_F(MaxPluginTest, TriesAgainWhenNothingCouldBeLoaded) {
    for (int failure = 0; failure < 10; ++failure) {
        service.Tell(AD_Type::RewardVideo, What::LoadFailed);
        Frame(0.1);
    }
    // The last failure is 0.1 + 1.8 = 1.9 seconds ago, the first one already 2.8. A clock that
    // started with the first failure would have loaded by now. After two more frames it is 2.5
    // seconds since the last one, and ten failures have led to a single load.
    Frame(1.8);
    EXPECT_EQ(service.loaded, "");
    Frame(0.3);
    Frame(0.3);
    EXPECT_EQ(service.loaded, "video ");
}

}  // namespace
