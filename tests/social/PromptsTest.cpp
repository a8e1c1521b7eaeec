/*
 * These tests ask the models again and again whether a prompt is due: for a rating, for a like or
 * for signing in. The fixture sets up a player for whom the first conditions hold, and each test
 * then changes one thing at a time, such as the wall clock, the scene, the count of levels or the
 * saved answers. RateUsModel, FBModel and SocialSubSystem decide from the same storage and the
 * same table, so a change made through Saved, Common or ReadTable is seen by the next question.
 */
#include <gmock/gmock.h>

#include "ads/AdSubSystem.h"
#include "config/tables/MainDataConfigManager.h"
#include "engine/time/Clock.h"
#include "scenes/ClientMgr.h"
#include "social/RateUsModel.h"
#include "social/SocialSubSystem.h"
#include "social/friends/FBModel.h"
#include "storage/records/StorageCommon.h"
#include "storage/records/StorageM3Game.h"
#include "storage/records/StorageTovel.h"
#include "storage/resources/UserData.h"
#include "support/Global.h"
#include "support/Saves.h"
#include "support/SignIn.h"
#include "tilegame/progression/InGameLevelSubSystem.h"
#include "util/CommonUtils.h"

namespace {

// In milliseconds. The 64 bits are needed: 100 * 24 * hour is 8640000000, too much for 32.
constexpr std::int64_t hour = 3600 * 1000;

// A player who has come home from his third win, three days after his first, on a game with pages of its own.
class PromptsTest : public SaveTest {
protected:
    PromptsTest() {
        ReadTable(R"("gpstore_url": "https://example.org", "facebook_url": "https://example.org")");
        Restart();
        ClientMgr::Instance().EnterScene = SceneType::TileGame;
        Manager().GetStorage<StorageM3Game>()->PlayedLevelCount = 3;
        // This is noon in UTC, so a wait of 13 hours leads to 01:00 of the next day.
        Clock::SetWallTime(100 * 24 * hour + 12 * hour);
        Common().InstalledAt = std::uint64_t(Clock::WallTime() - 72 * hour);
    }

    // The pages are put behind rules that end in a comma, so they can't be left empty. InitConfigs
    // has to follow, as the new text must be read before it counts.
    static void ReadTable(const std::string& pages) {
        const std::string rules = R"("RateUSLevelId": 3, "LikeUsUnlockLevel": 3, "LikeUsNotShowTime": 1440,
                                     "LikeUsBonusDiamond": 10, )";
        files["Configs/Home/globaldata"] =
            R"({"global": [{)" + rules + pages + R"(}], "resource": [], "boosts": []})";
        MainDataConfigManager::Instance().InitConfigs();
    }
    static StorageTovel& Saved() { return *Manager().GetStorage<StorageTovel>(); }
    static bool AsksForRating() { return RateUsModel::Instance().ShouldPopUpRateUs(); }
    static void Wait(std::int64_t time) { Clock::SetWallTime(Clock::WallTime() + time); }

    // Members are made before the body of the constructor runs, so the subsystems exist when the
    // table is read.
    Global<SocialSubSystem> social;

private:
    Global<InGameLevelSubSystem> levels_;
    Global<AdSubSystem> ads_;
    Global<UserData> purse_;
};

TEST_F(PromptsTest, ARatingIsAskedForOnceADayUntilHeHasAnswered) {
    EXPECT_TRUE(AsksForRating());
    Saved().RateUsData.LastPopUpTime = CommonUtils::GetTimeStamp();
    EXPECT_FALSE(AsksForRating());
    Wait(24 * hour);
    EXPECT_TRUE(AsksForRating());
    // He was asked at T and the clock stood at T + 24 hours. Now it is T - 24 hours, so the saved
    // time lies in the future and must not silence the question.
    Wait(-48 * hour);
    EXPECT_TRUE(AsksForRating()) << "the clock had been ahead";

    ClientMgr::Instance().EnterScene = SceneType::Login;
    EXPECT_FALSE(AsksForRating());
    ClientMgr::Instance().EnterScene = SceneType::TileGame;
    // All else still speaks for asking, so it is this flag that ends it.
    Saved().RateUsData.Finished = true;
    EXPECT_FALSE(AsksForRating());
}

TEST_F(PromptsTest, WhoHasSignedInIsAskedOnOtherDaysUntilHeLikesIt) {
    auto& friends = FBModel::Instance();
    EXPECT_FALSE(friends.ShouldPopUpFBLikeUs()) << "a guest";
    Common().FacebookId = "mia";
    EXPECT_TRUE(friends.ShouldPopUpFBLikeUs());
    friends.RecordLikeUsPopToday();
    EXPECT_FALSE(friends.ShouldPopUpFBLikeUs());
    Wait(24 * hour);
    EXPECT_TRUE(friends.ShouldPopUpFBLikeUs());
    friends.LikeUs();
    EXPECT_FALSE(friends.ShouldPopUpFBLikeUs());
}

TEST_F(PromptsTest, AGuestIsAskedToSignInOnceADay) {
    const auto& friends = FBModel::Instance();
    // Both have to agree: that there is a way to sign in, and that he wasn't asked today.
    const auto isAsked = [&] {
        return friends.ShouldShowFBBindingIcon() && friends.IsShouldPopFBLoginFirst();
    };
    EXPECT_FALSE(isAsked()) << "there is nowhere to do so";
    SignInService network;
    // The SDK holds a bare pointer to a local object, so it is set back to null before the test
    // ends.
    SDK::Instance().loginService = &network;
    EXPECT_TRUE(isAsked());
    // The day is noted although no window can open here.
    FBModel::Instance().PopFBLoginFirst();
    Forgive(testing::HasSubstr("cannot find window resource"));  // There is no window to ask him in.
    EXPECT_FALSE(isAsked());
    Wait(24 * hour);
    EXPECT_TRUE(isAsked());
    Common().FacebookId = "mia";
    EXPECT_FALSE(isAsked());
    SDK::Instance().loginService = nullptr;
}

TEST_F(PromptsTest, ALikeIsAskedForAtOnceAndThenOnLaterDays) {
    const auto asks = [this] { return social.ShouldPopUpFBLikeUs(); };
    Common().InstalledAt = std::uint64_t(Clock::WallTime());
    EXPECT_TRUE(asks());
    Saved().LikeUsData.Has_popuped = true;
    Saved().LikeUsData.Dt = CommonUtils::GetCurTime();
    Wait(13 * hour);
    EXPECT_FALSE(asks()) << "another day, but he is new";
    // 13 + 11 hours make a whole day since the installation.
    Wait(11 * hour);
    EXPECT_TRUE(asks());
    Saved().LikeUsData.Dt = CommonUtils::GetCurTime();
    EXPECT_FALSE(asks());
    // The prompt has had its turn today, but the like itself is still open.
    EXPECT_TRUE(social.AsksForLike());

    const int before = UserData::Instance().GetRes(ResourceId::Diamond);
    // Two taps bring the 10 diamonds of the table once.
    for (int taps = 0; taps < 2; ++taps) social.LikedUs();
    EXPECT_EQ(UserData::Instance().GetRes(ResourceId::Diamond), before + 10);
    EXPECT_FALSE(social.AsksForLike());
    Forgive(testing::HasSubstr("cannot find window resource"));  // There is no window to show them in.
}

TEST_F(PromptsTest, NobodyIsAskedTooEarlyOrWithoutAPage) {
    Manager().GetStorage<StorageM3Game>()->PlayedLevelCount = 2;
    EXPECT_FALSE(AsksForRating() || social.AsksForLike() || social.ShouldPopUpFBLikeUs());
    // With three wins again, what stops the prompts below can't be the level.
    Manager().GetStorage<StorageM3Game>()->PlayedLevelCount = 3;
    ReadTable(R"("gpstore_url": "")");
    EXPECT_FALSE(AsksForRating() || social.AsksForLike() || social.ShouldPopUpFBLikeUs());
}

}  // namespace
