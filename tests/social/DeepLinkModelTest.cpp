/*
 * Follows a coupon from the link that opens the game to the reward in the purse. Open plays the
 * part of the link, the model stores the coupon in the preferences, and after the login it claims
 * it from a test server whose coupons and faults each test chooses. A coupon leaves the store once
 * it is given or refused for good, and stays there while a later try may succeed. Several tests
 * restart or kill the game in between, to see that nothing is lost or given twice.
 */
#include "social/DeepLinkModel.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <algorithm>
#include <chrono>
#include <fstream>
#include <random>

#include "config/tables/MainDataConfigManager.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/data/Preferences.h"
#include "engine/system/Log.h"
#include "network/account/AccountManager.h"
#include "protocol/error_code.pb.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/UserData.h"
#include "support/Global.h"
#include "support/Kills.h"
#include "support/Server.h"

namespace {

using namespace QuorraKit::Network::API::Protocol;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

class DeepLinkModelTest : public ServerTest {
protected:
    DeepLinkModelTest() {
        // Only 101, 301 and 302 are known as resources here. The tests use 77 as a reward that
        // this game doesn't know.
        files["Configs/Home/globaldata"] =
            R"({"global": [{}], "resource": [{"id": 101, "image": "a#b"}, {"id": 301, "image": "a#c"},
                                             {"id": 302, "image": "a#d"}], "boosts": []})";
        MainDataConfigManager::Instance().InitConfigs();
        Restart();
    }

    static DeepLinkModel& Links() { return DeepLinkModel::Instance(); }
    static bool IsStored() { return Preferences::Has("DeepLinkRawQueryString"); }
    static int Diamonds() { return UserData::Instance().GetRes(ResourceId::Diamond); }
    static void Open(const std::string& coupon) {
        Links().OnWorking(DeepLinkEvent().Data({{"route", "coupon"}, {"couponId", coupon}}));
    }
    static void LogIn() {
        std::optional<bool> isIn;
        AccountManager::Instance().Login([&](bool success) { isIn = success; });
        EXPECT_TRUE(Comes([&] { return isIn.has_value(); }));
        EXPECT_EQ(isIn, true);
    }
    void Coupons(const char* all) const {
        // Replaces the server's whole list, so a test names in one call each coupon that it needs.
        std::ofstream(folder / "server/config/server/coupons.json") << all;
    }
    // Asks until the server hears of it, and takes its answer.
    void Claim() {
        std::ptrdiff_t asked = 0;
        EXPECT_TRUE(Comes([&] {
            Links().TryClaimCoupons();
            return asked += std::ranges::count(server.Requests(), "CClaimCoupon");
        }));
        Settles();
    }

private:
    Global<UserData> purse_;
};

TEST_F(DeepLinkModelTest, ACouponWaitsForTheLoginAndIsGivenOnce) {
    // The route decides: a couponId on the way to the shop isn't stored.
    Links().OnWorking(DeepLinkEvent().Data({{"route", "shop"}, {"couponId", "WELCOME"}}));
    EXPECT_FALSE(IsStored()) << "no coupon";
    Open("WELCOME");
    // The coupon comes before the login and has to survive a restart. The claim below, made before
    // he is logged in, mustn't lose it either.
    Restart();
    EXPECT_TRUE(IsStored());
    Links().TryClaimCoupons();
    LogIn();
    EXPECT_TRUE(Comes([] { return !IsStored(); }));
    EXPECT_EQ(Diamonds(), 30);
    ASSERT_EQ(Links().CouponList.size(), 1u);
    EXPECT_THAT(Links().CouponList[0].Items, ElementsAre(std::pair(101, 30)));

    Open("WELCOME");
    // Checked right after the link is opened, with no wait for an answer. The second try is
    // refused and its coupon isn't kept.
    EXPECT_TRUE(Links().IsRefused);
    EXPECT_FALSE(IsStored());
    EXPECT_THAT(Lines(), Not(Contains(HasSubstr("WELCOME")))) << "whoever reads the log could use it";
}

// On the title or in a level, where none can be given yet.
TEST_F(DeepLinkModelTest, SeveralLinksBringAllTheirCoupons) {
    Coupons(R"({"LATER": {"rewards": {"77": 1}}, "FIVE": {"rewards": {"101": 5}},
                "TWO": {"rewards": {"101": 2}}})");
    // FIVE comes twice but is asked for once, so the server gets three requests. FIVE and TWO
    // bring 5 + 2 = 7 diamonds, while LATER holds only the unknown 77 and stays stored.
    for (const char* coupon : {"LATER", "FIVE", "TWO", "FIVE"}) Open(coupon);
    Restart();
    LogIn();
    Links().TryClaimCoupons();
    EXPECT_TRUE(Comes([] { return Diamonds() == 7; })) << "one that has to wait keeps no other waiting";
    Settles();
    Forgive(HasSubstr("77"));
    EXPECT_EQ(std::ranges::count(server.Requests(), "CClaimCoupon"), 3);
    EXPECT_EQ(Links().CouponList.size(), 2u);
    EXPECT_TRUE(IsStored());
}

TEST_F(DeepLinkModelTest, EachAnswerOfTheServer) {
    LogIn();
    // The two flags are opposites in each case. What can't succeed later is refused and forgotten;
    // where a new try may help, the coupon is kept and the player isn't told of a refusal.
    const struct {
        const char* name;
        GameServer::Fault fault;
        bool isRefused, isStored;
    } cases[] = {
        {"unknown", {.code = COUPON_NOT_EXISTS_ERROR}, true, false},
        {"another's", {.code = COUPON_ALREADY_CLAIMED_ERROR}, true, false},
        {"over", {.code = COUPON_EXPIRE_ERROR}, true, false},
        {"none left", {.code = COUPON_NO_MORE_ERROR}, false, true},
        {"broken", {.status = 500}, false, true},
        {"lost", {.isLost = true}, false, true},
        {"empty", {.code = 0, .message = ""}, false, true},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.name);
        server.Misbehave(test.fault, 1, "CClaimCoupon");
        Open("WELCOME");
        Claim();
        EXPECT_EQ(Links().IsRefused, test.isRefused);
        EXPECT_EQ(IsStored(), test.isStored);
        EXPECT_EQ(Diamonds(), 0);
        // Reset by hand, or a refusal in one case would still be seen in the next.
        Links().IsRefused = false;
    }
    // What it has given and couldn't say, it gives again.
    Links().TryClaimCoupons();
    EXPECT_TRUE(Comes([] { return Diamonds() == 30; }));
}

TEST_F(DeepLinkModelTest, TheServerKnowsWhoMayHaveWhich) {
    Coupons(R"({"OVER": {"end": "2026-1-31 18:00", "rewards": {"101": 1}},
                "HIS": {"players": 1, "rewards": {"101": 1}}, "FEW": {"players": 2, "rewards": {"101": 1}},
                "LEFT": {"players": 3, "end": "2099-1-1", "rewards": {"101": 1}}})");
    // Players 1001 and 1002 hold each of the three coupons. That fills HIS, for one player, and
    // FEW, for two, but leaves one place of three in LEFT. A full coupon for a single player is
    // refused, while a full one for several stays stored.
    for (const char* coupon : {"HIS", "FEW", "LEFT"})
        for (int player = 1001; player <= 1002; ++player)
            server.Memory().Run("INSERT INTO coupons VALUES (?, ?)", {coupon, std::int64_t(player)});
    LogIn();
    const std::tuple<const char*, bool, bool> cases[] = {
        {"NONE", true, false}, {"OVER", true, false}, {"HIS", true, false}, {"FEW", false, true}};
    for (const auto& [coupon, isRefused, isStored] : cases) {
        Open(coupon);
        Claim();
        EXPECT_EQ(Links().IsRefused, isRefused) << coupon;
        EXPECT_EQ(IsStored(), isStored) << coupon;
        Links().IsRefused = false;
    }
    EXPECT_EQ(Diamonds(), 0);
    Open("LEFT");
    EXPECT_TRUE(Comes([] { return Diamonds() == 1; }));
}

TEST_F(DeepLinkModelTest, OnlyKnownGoodsAreTaken) {
    // Of the four rewards in MIXED only 101 is usable: 77 is unknown, "gold" is no number and -3
    // is no amount to give. The rest is dropped, and the coupon counts as given.
    Coupons(R"({"MIXED": {"rewards": {"101": 5, "77": 1, "gold": 2, "302": -3}},
                "LATER": {"rewards": {"77": 1}}})");
    LogIn();
    Open("MIXED");
    EXPECT_TRUE(Comes([] { return Diamonds() == 5; }));
    EXPECT_TRUE(Comes([] { return !IsStored(); }));
    Forgive(HasSubstr("77"));
    Forgive(HasSubstr("a coupon's reward: "));
    EXPECT_THAT(Links().CouponList.front().Items, ElementsAre(std::pair(101, 5)));
    Open("LATER");
    Settles();
    Forgive(HasSubstr("77"));
    EXPECT_TRUE(IsStored()) << "a newer game may know it";
}

TEST_F(DeepLinkModelTest, PlainEnergyAddsToTheTimeInWhichLevelsCostNone) {
    Coupons(R"({"ENERGY": {"rewards": {"301": 1, "302": 60}}})");
    LogIn();
    Open("ENERGY");
    ASSERT_TRUE(Comes([] { return !Links().CouponList.empty(); }));
    // The one of 301 becomes 300 of 302, and with the 60 given directly that makes 360 in a single
    // entry.
    EXPECT_EQ(Links().CouponList.front().Items, (std::map<int, int>{{302, 360}}));
}

// The player's device may end the game at any instant.
TEST_F(DeepLinkModelTest, AKilledGameGivesEachOnceAllTheSame) {
    // Each coupon is worth one diamond, so the purse also tells how many were given.
    constexpr int all = 30;
    std::string coupons;
    for (int i = 0; i < all; ++i)
        coupons += fmt::format(R"({}"{}": {{"rewards": {{"101": 1}}}})", i ? ", " : "", i);
    Coupons(("{" + coupons + "}").c_str());
    const auto begin = [this] {
        Restart();
        // Doesn't wait for the login, so that the game can end during it too.
        AccountManager::Instance().Login([](bool) {});
    };
    const auto areGiven = [] { return !IsStored(); };
    // The fixed seed gives the same delays, from 0 to 299 milliseconds, in each run.
    std::minstd_rand chance(1);
    for (int links = 1; links <= all; ++links) {
        const std::chrono::milliseconds time(chance() % 300);
        LiveAndDie([&] {
            begin();
            Open(std::to_string(links - 1));
            DieIn(time);
            EXPECT_TRUE(Comes(areGiven));
        });
        Restart();
        const int given = Manager().GetStorage<StorageMain>()->GivenCoupons.Count();
        // Some coupons may still wait after a kill, so there can be fewer than the links opened so
        // far. The purse must match the record of given coupons exactly: a difference would mean
        // that one was saved without the other.
        EXPECT_LE(given, links);
        EXPECT_EQ(Diamonds(), given);
    }
    begin();
    // Opens each link once more. Those already given bring nothing, the others are made up for,
    // and the sum is exactly 30.
    for (int i = 0; i < all; ++i) Open(std::to_string(i));
    EXPECT_TRUE(Comes(areGiven));
    EXPECT_EQ(Diamonds(), all);
}

}  // namespace
