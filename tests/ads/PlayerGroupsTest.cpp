/*
 * Checks which advertising group and which kind of player AdSubSystem settles on, given a player's
 * country, network, campaign, age of install and payments. The fixture fills the shared
 * configuration table before it starts the server. The tests then change the saved record, call a
 * check and read the answer back. Order matters within a test, since most steps begin from the
 * group and kind that the step before left behind.
 */
#include <gtest/gtest.h>

#include "ads/AdDataConfigManager.h"
#include "ads/AdSubSystem.h"
#include "ads/UserTypeRules.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/records/StorageCommon.h"
#include "storage/records/StorageMain.h"
#include "support/Global.h"
#include "support/Server.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "util/CommonUtils.h"
#include "util/DateTime.h"

using enum CommercialUserType;

namespace {

// Groups 200 and 700 know all kinds of players; group 300 knows newcomers alone. Swiss players begin in 300.
class PlayerGroupsTest : public ServerTest {
protected:
    PlayerGroupsTest() {
        AdTable& table = AdDataConfigManager::Instance().table;
        for (const int group : {200, 700})
            for (const int kind : {101, 201, 301, 302, 303, 304, 401})
                table.common.push_back({.userGroup = kind, .platform = group});
        // The campaign test leans on this single row: whoever is moved into 300 ends as 101,
        // whatever he was before.
        table.common.push_back({.userGroup = 101, .platform = 300});
        table.initplatformgroup = {{.country = "CH", .platformGroup_Android = {300}}};
        // A campaign that maps to 1 leads to group 700 and kind 201; one that maps to 2 leads to
        // group 300 and names no kind.
        table.serverusergroup = {{.userGroup = 1, .platformGroup = {700}, .subUserType = 201},
                                 {.userGroup = 2, .platformGroup = {300}}};
        Start();
        Common().InstalledAt = std::uint64_t(CommonUtils::GetUTCTime());
    }
    // The table belongs to a singleton that outlives the test, so rows left here would pile up for
    // the next one.
    ~PlayerGroupsTest() override { AdDataConfigManager::Instance().table = {}; }

    static StorageAdData& Kept() { return Manager().GetStorage<StorageMain>()->AdData; }
    // An empty record is enough, as its presence alone makes him count as a payer.
    static void Pay() { Manager().GetStorage<StorageMain>()->IAPData.IAPRecords.Add(); }

    Global<InGameLevelSubSystem> levels;
    Global<PurchaseSubSystem> store;
    Global<AdSubSystem> ads;
};

TEST_F(PlayerGroupsTest, HisFirstVisitHomePutsHimIntoTheGroupOfHisCountry) {
    EXPECT_EQ(ads.GetCurPlatformUserGroup(), 200);
    const struct {
        const char *country, *network;
        // The network is compared with its case: "Organic" keeps a Swiss player in 200, while
        // "organic" sends him to 300 like no network at all.
        int group;
    } cases[] = {{"", "", 700},   {"FR", "", 700},        {"FR", "Organic", 700},
                 {"CH", "", 300}, {"CH", "Organic", 200}, {"CH", "organic", 300}};
    for (const auto& [country, network, group] : cases) {
        // Zero stands for no group chosen yet; without it, a case could keep the group of the one
        // before.
        Kept().PlatformGroup = 0;
        Common().Country = country;
        Common().Marketing.Network = network;
        ads.CheckPlatformUserType();
        EXPECT_EQ(ads.GetCurPlatformUserGroup(), group) << country << " " << network;
    }
}

TEST_F(PlayerGroupsTest, HisKindOnlyRises) {
    ads.InitUserGroup();
    EXPECT_EQ(ads.CurUserType(), 101);
    ads.CheckUserGroupByTime();
    EXPECT_EQ(ads.CurUserType(), 101);
    // The install time is in milliseconds, so 96 hours are 345,600,000 of them, and exactly 96 is
    // already enough for 201.
    Common().InstalledAt = std::uint64_t(CommonUtils::GetUTCTime() - 96 * 3600 * 1000LL);
    ads.CheckUserGroupByTime();
    EXPECT_EQ(ads.CurUserType(), 201);
    ads.ServerForceSetUserGroup(JustEntered);
    ads.CheckUserGroupByTime();
    EXPECT_EQ(ads.CurUserType(), 101) << "the server has said so";
    ads.ServerForceSetUserGroup(FirstPayOver96Hours);
    EXPECT_EQ(ads.CurUserType(), 101) << "he hasn't paid";
    ads.SetUserGroup(FirstPayBetween24To48Hours, true);
    EXPECT_EQ(ads.CurUserType(), 301);
    // From 301 back to 201 would be a step down, so the call changes nothing.
    ads.SetUserGroup(NotPaidWithin96hours, true);
    EXPECT_EQ(ads.CurUserType(), 301);
    Pay();
    // Now that a payment is on record, the server may move him from 301 to 401.
    ads.ServerForceSetUserGroup(FirstPayWithin24hours);
    EXPECT_EQ(ads.CurUserType(), 401);
}

TEST_F(PlayerGroupsTest, TheFirstCampaignThatFitsDecides) {
    server.BeginDocument("campaigns_map", R"({"winter": 1, "sale": 2})");
    ads.CheckPlatformUserType();
    // Both "winter" and "sale" occur in this name; the winter entry wins and brings kind 201.
    Common().Marketing.Campaign = "big winter sale";
    ads.RequestServerCampaignUserGroup();
    // The server's reply comes some frames later, so the check is repeated until it has taken
    // effect.
    EXPECT_TRUE(Comes([&] {
        ads.CheckPlatformUserType();
        return ads.CurUserType() == 201;
    }));
    Common().Marketing.Campaign = "a sale";
    auto& settings = AdDataConfigManager::Instance().table.global.emplace_back();
    // He was installed just now, which is before 2100, so his campaign is passed over and he stays
    // in 700.
    settings.Campaign_Group_Time = "2100-1-1";
    ads.CheckPlatformUserType();
    EXPECT_EQ(ads.GetCurPlatformUserGroup(), 700) << "he came before campaigns counted";
    settings.Campaign_Group_Time = "2020-1-1";
    ads.CheckPlatformUserType();
    EXPECT_EQ(ads.GetCurPlatformUserGroup(), 300);
    EXPECT_EQ(ads.CurUserType(), 101) << "there are no others in this group";
    Pay();
    Common().Marketing.Campaign = "winter";
    ads.CheckPlatformUserType();
    EXPECT_EQ(ads.GetCurPlatformUserGroup(), 300) << "who has paid stays where he is";
}

}  // namespace
