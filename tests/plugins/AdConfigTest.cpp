/*
 * Checks where the weights of the advertising plugins come from. Load() prefers a saved table to
 * the one named by the build and saves what it took, and an update is saved only if some weight in
 * it counts. The tests therefore load again from the same build settings to see what was kept.
 */
#include "plugins/ads/AdConfig.h"

#include <gmock/gmock.h>

#include "engine/data/Preferences.h"
#include "plugins/PluginsInfoManager.h"
#include "plugins/ads/spare/AdPlacement.h"
#include "support/Saves.h"
#include "util/Utils.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Pair;

namespace {

class AdConfigTest : public SaveTest {
protected:
    // Admob has no interstitial weight at all and IronSource has one of 0; neither gets into the
    // table.
    AdConfigTest() {
        Preferences::Open(folder);
        used.m_Map.Admob = {.adsWeight = 100};
        used.m_Map.IronSource = {.adsWeight = 20, .interstitialWeight = 0};
    }
    PluginConfigInfo used;
};

TEST_F(AdConfigTest, WhatWasSavedComesBeforeWhatTheBuildNames) {
    const AdConfig first = AdConfig::Load(used);
    EXPECT_THAT(first.AdWeight, ElementsAre(Pair("Admob", 100), Pair("IronSource", 20)));
    EXPECT_THAT(first.InterstitialWeight, IsEmpty());
    EXPECT_THAT(first.OfferwallWeight, ElementsAre(Pair("IronSource", 20)));
    EXPECT_THAT(first.Merged(), ElementsAre(Pair("Admob", 100), Pair("IronSource", 20)));
    // Even an empty table is saved. The 7 set below comes too late, because "{}" counts as a saved
    // choice.
    EXPECT_EQ(Utils::ReadFromLocal("ad/globalinterstitial", ""), "{}");

    used.m_Map.IronSource->interstitialWeight = 7;
    EXPECT_THAT(AdConfig::Load(used).InterstitialWeight, IsEmpty()) << "it was saved like that";
}

TEST_F(AdConfigTest, NewWeightsAreKeptUnlessNoneCounts) {
    // "much" is not a number, so the floor of b reads as 0 and the error names both the place and
    // the text.
    used.m_Map.Admob->AndroidInterstitialPlacementsWithEcpmFloor = {{"a", "1.5"}, {"b", "much"}};
    AdConfig config = AdConfig::Load(used);
    Forgive(HasSubstr("placement b ecpm value format error. value is much"));
    EXPECT_EQ(config.GetEcpmFloorByAdPlacementID("a"), 1.5f);
    EXPECT_EQ(config.GetEcpmFloorByAdPlacementID("b"), 0);
    // Zero is the sole weight here, so the update is turned down and Admob keeps its 100.
    config.UpdateAdConfig({{"Admob", 0}});
    EXPECT_EQ(config.GetAdWeightByPluginName("Admob"), 100);
    // UnityAds counts, so this table is taken, and the negative weight of Admob reads as 0.
    config.UpdateAdConfig({{"UnityAds", 7}, {"Admob", -1}});
    EXPECT_EQ(config.GetAdWeightByPluginName("Admob"), 0);
    config.UpdateInterstitialConfig({{"Admob", 5}, {"UnityAds", 0}});
    config.UpdateOfferwallConfig({{"Tapjoy", 3}});
    config.UpdateOfferwallConfig({{"Tapjoy", 0}});
    // The build does not name UnityAds, so its 7 can only come from what was saved. Tapjoy keeps
    // its 3, as the update to 0 was turned down.
    const AdConfig later = AdConfig::Load(used);
    EXPECT_EQ(later.GetAdWeightByPluginName("UnityAds"), 7);
    EXPECT_EQ(later.GetInterstitialWeightByPluginName("Admob"), 5);
    EXPECT_EQ(later.GetInterstitialWeightByPluginName("UnityAds"), 0);
    EXPECT_THAT(later.OfferwallWeight, ElementsAre(Pair("Tapjoy", 3)));
    Forgive(HasSubstr("placement b ecpm value format error"));
}

TEST_F(AdConfigTest, WhatAPlacePaysIsKnownOnceSomebodyHasSaidSo) {
    AdsPlacementEcpmMap places;
    // The later price of a place replaces the earlier one. Nothing is kept for the place "0", and
    // an unknown place pays 0.
    for (const auto& [place, dollars] : {std::pair("InTheMap", 1.5f), {"0", 9.0f}, {"InTheMap", 2.5f}})
        places.Put(place, dollars);
    for (const auto& [place, dollars] : {std::pair("InTheMap", 2.5f), {"0", 0.0f}, {"GameFailed", 0.0f}})
        EXPECT_EQ(places.GetEcpmFloor(place), dollars) << place;
    EXPECT_FALSE(AdUnit().IsReady()) << "nothing has been loaded";
}

TEST_F(AdConfigTest, ATornTableGivesWayToTheBuilds) {
    // A saved table is used without the build's plugins, and its entries of zero are dropped.
    Utils::SaveToLocal("ad/global", R"({"UnityAds":0,"AppLovin":3})");
    EXPECT_THAT(AdConfig::Load(used).AdWeight, ElementsAre(Pair("AppLovin", 3)));
    // Text that is not JSON counts as no table: the build's weights return, and the error names
    // the table.
    Utils::SaveToLocal("ad/global", "heavy");
    EXPECT_THAT(AdConfig::Load(used).AdWeight, ElementsAre(Pair("Admob", 100), Pair("IronSource", 20)));
    Forgive(HasSubstr("ad/global: "));
}

}  // namespace
