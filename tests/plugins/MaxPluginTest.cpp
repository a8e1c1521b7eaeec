#include "plugins/ads/MaxPlugin.h"

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "plugins/AdsEventDispatcher.h"
#include "support/Saves.h"

namespace {

using What = MaxReport::What;

// Tells what a test wants, and counts what it is asked to load.
class Service : public MaxSdk {
public:
    void InitializeSdk(const std::string&, std::function<void(const MaxReport&)> listener) override {
        listener_ = std::move(listener);
    }
    void SetUserId(const std::string&) override {}
    void Load(AD_Type, const std::string& adUnitId) override { loaded += adUnitId + " "; }
    bool IsReady(AD_Type, const std::string&) const override { return true; }
    void Show(AD_Type, const std::string&, const std::string&) override {}
    void Create(AD_Type, const std::string& adUnitId) override { loaded += adUnitId + " "; }
    void SetShown(AD_Type, const std::string& adUnitId, bool isShown) override {
        loaded += (isShown ? "+" : "-") + adUnitId + " ";
    }

    void Tell(AD_Type kind, What what) const {
        MaxReport report;
        report.kind = kind;
        report.what = what;
        listener_(report);
    }
    std::string loaded;

private:
    std::function<void(const MaxReport&)> listener_;
};

class MaxPluginTest : public SaveTest {
protected:
    MaxPluginTest() {
        reports.onAdsPlayFinish.Add([this](const AdsUnitDefine&, const SDKError& error) {
            told += error.err == Constants::kErrorSuccess ? "over " : "failed ";
        });
        reports.onAdsWatched.Add(
            [this](const AdsUnitDefine& ad) { told += ad.m_Need_Reward ? "paid " : "unpaid "; });
        reports.onAdsClick.Add([this](const AdsUnitDefine&) { told += "tapped "; });
        plugin.Initialize();
    }

    AdsEventDispatcher reports;
    Service service;
    MaxPlugin plugin{service, reports, {"key", {{"interstitial", "0"}}, {{"video", "0"}}}};
    std::string told;
};

// Where the service doesn't tell the end, the player's next touch does.
TEST_F(MaxPluginTest, EachAdvertisementHasAnEnd) {
    using enum MaxReport::What;
    constexpr AD_Type video = AD_Type::RewardVideo, interstitial = AD_Type::Interstitial;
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
        Frame();
        if (isTouched) plugin.EndUnseen(kind);
        EXPECT_EQ(told, end) << what;
    }
}

// Without a unit nobody asks the service for any.
TEST_F(MaxPluginTest, ABannerIsMadeSoonAfterTheStartWhereTheConfigurationNamesOne) {
    MAXConfigInfo config{"key", {{"interstitial", "0"}}, {{"video", "0"}}, {{"banner", "0"}}};
    MaxPlugin other(service, reports, config);
    other.Initialize();
    service.Tell(AD_Type::Unknown, What::Initialized);
    Frame(0.1);
    Frame(1.8);
    EXPECT_EQ(service.loaded, "");
    Frame(0.3);
    Frame(0.3);
    EXPECT_EQ(service.loaded, "video banner ");
    other.ShowBanner();
    other.ShowMRec();
    other.HideBanner();
    EXPECT_EQ(service.loaded, "video banner +banner -banner ");
    service.Tell(AD_Type::Banner, What::Clicked);
    Frame();
    EXPECT_EQ(told, "tapped ");
}

// Many failures in a row are one new attempt, two seconds after the last.
TEST_F(MaxPluginTest, TriesAgainWhenNothingCouldBeLoaded) {
    for (int failure = 0; failure < 10; ++failure) {
        service.Tell(AD_Type::RewardVideo, What::LoadFailed);
        Frame(0.1);
    }
    Frame(1.8);
    EXPECT_EQ(service.loaded, "");
    Frame(0.3);
    Frame(0.3);
    EXPECT_EQ(service.loaded, "video ");
}

}  // namespace
