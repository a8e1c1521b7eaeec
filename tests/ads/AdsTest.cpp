/*
 * Plays the game with a trial advertising service whose behaviour a test can choose, and checks
 * when videos and interstitials may come, what they pay and what the caller hears of them. The
 * fixture brings the game to a point where both kinds are ready. Tests then turn the clock, change
 * the saved counters or spoil the service, and let time pass. Requests through AdSubSystem are
 * counted in the saved data; the one made straight to AdLogicManager leaves no play record. A
 * second fixture counts the offers among the reports that wait to be sent.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <algorithm>
#include <functional>
#include <string>
#include <vector>

#include "ads/AdDataConfigManager.h"
#include "ads/AdLogicManager.h"
#include "ads/AdSubSystem.h"
#include "ads/spare/AdOfferWallPlacementMonitor.h"
#include "core/audio/AudioManager.h"
#include "core/events/EventDispatcher.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "debug/options/DebugOptions.h"
#include "engine/draw/Camera.h"
#include "engine/objects/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Touch.h"
#include "engine/ui/UIRect.h"
#include "home/rooms/RoomManager.h"
#include "network/BIManager.h"
#include "protocol/bi.pb.h"
#include "scenes/SceneFsm.h"
#include "shop/IAPGetPaidEvent.h"
#include "shop/IapDataConfigManager.h"
#include "standins/LocalMax.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/DiamondModel.h"
#include "storage/resources/EnergyModel.h"
#include "storage/resources/UserData.h"
#include "support/Advertising.h"
#include "support/Day.h"
#include "support/Game.h"
#include "support/Saves.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/UIRoot.h"
#include "util/CommonUtils.h"
#include "util/ConstDefine.h"

namespace {

constexpr std::int64_t minute = 60 * 1000, hour = 60 * minute, day = 24 * hour;  // In milliseconds.

// A player with a hundred wins, on the title of a game with advertisements.
class AdsTest : public GameTest {
protected:
    // The order matters: the title must be there before the date and the wins are set, and the
    // hour must pass after that. It is longer than the pauses after a login and between two
    // interstitials, so that both kinds can be ready when a test begins.
    AdsTest() {
        EXPECT_TRUE(Comes([] { return SceneFsm::Instance().GetCurrSceneType() == SceneType::Login; }));
        SetDate({2030, 3, 1, 12});
        StorageManager::Instance().GetStorage<StorageM3Game>()->PlayedLevelCount = 100;
        Wait(hour);
        EXPECT_TRUE(Comes(IsVideoThere));
        EXPECT_TRUE(Comes(MayCome));
    }

    static AdSubSystem& Ads() { return AdSubSystem::Instance(); }
    // A reference into the saved data, so tests can also write the counters through it.
    static StorageAdData& Kept() { return StorageManager::Instance().GetStorage<StorageMain>()->AdData; }
    static bool IsVideoThere() { return Ads().CanPlayRV(ConstDefine::MasterCardRV); }
    static bool MayCome() { return Ads().CanPlayInterstitial(ConstDefine::InGameSucReturnHome); }
    // The time between pressing and releasing lets the game notice both.
    static void TouchCorner() {
        Touch::Press(0, {2, 2});
        Play(0.1f);
        Touch::Release(0);
        Play(0.1f);
    }
    // Hands the whole time to Frame in one call, where Play is used for time in which things
    // should happen. Dividing as a double keeps the fraction: 90500 become 90.5 seconds.
    static void Wait(std::int64_t milliseconds) { Frame(double(milliseconds) / 1000); }
    static void Use(const char* option, const std::string& value = {}) {
        DebugOptions::Find(option)->Use(value);
    }

    // Made before the constructor's body runs, so the service is in place when that waits for a
    // video.
    Advertising<LocalMax> advertising;
};

// Whatever the service does, the player has an answer, what he has earned, his music, and the next video. One
// that comes when he has given up on it is answered once more, for he sees it to its end.
TEST_F(AdsTest, AVideoPaysOnceAndIsAnsweredWhateverBecomesOfIt) {
    const struct {
        AdMood mood;
        const char* answer;
        int rewards;
    } cases[] = {{AdMood::Play, "yes ", 1},      {AdMood::BeMissing, "no ", 0},
                 {AdMood::Refuse, "no ", 0},     {AdMood::ComeLate, "no yes ", 1},
                 {AdMood::CloseEarly, "no ", 0}, {AdMood::Vanish, "no ", 0},
                 {AdMood::BeSilent, "no ", 0},   {AdMood::ReportTwice, "yes ", 1}};
    int seen = 0;
    for (const auto& [mood, answer, rewards] : cases) {
        SCOPED_TRACE(answer + std::to_string(int(mood)));
        advertising.service.behaviour.LocalAds = mood;
        // A video is loaded by now, so the service has to load again for the new mood to take
        // effect.
        if (mood == AdMood::BeMissing) advertising.service.Load(AD_Type::RewardVideo, "video");
        std::string answers, others;
        int given = 0;
        const auto watch = [&] {
            Ads().PlayRV(
                ConstDefine::MasterCardRV, [&](bool isSeen) { answers += isSeen ? "yes " : "no "; },
                [&] { ++given; });
        };
        watch();
        // Asked for while the first is still under way. A reward given here by mistake would add a
        // hundred to the count, which no case expects.
        Ads().PlayRV(
            ConstDefine::RVMarket, [&](bool isSeen) { others += isSeen ? "yes " : "no "; },
            [&] { given += 100; });
        Play(0.1f);
        EXPECT_EQ(others, "no ") << "one at a time";
        // With the pauses inside TouchCorner, the touches fall about 1.1, 3.7, 6.9 and 13.1
        // seconds after the request. That leaves time for a late video to appear and be seen, and
        // for the game to give up on a silent one.
        for (const float pause : {1.0f, 2.4f, 3.0f, 6.0f}) {
            Play(pause);
            TouchCorner();  // On the advertisement, or on the game.
        }
        EXPECT_EQ(answers, answer);
        EXPECT_EQ(given, rewards);
        // The saved count runs on through all the cases, so the expected one is raised here by
        // what this case has earned.
        EXPECT_EQ(Kept().AdPlayRecords.Get(ConstDefine::MasterCardRV)->PlayCount, seen += rewards);
        EXPECT_FALSE(Velmora::AudioManager::Instance().MusicClose());

        // However the last video ended, the next must work. Its answer is added to the same text,
        // so the first case ends with "yes yes " and two rewards.
        advertising.service.behaviour.LocalAds = AdMood::Play;
        ASSERT_TRUE(Comes(IsVideoThere));
        watch();
        Play(6);
        EXPECT_EQ(answers, answer + std::string("yes "));
        EXPECT_EQ(given, rewards + 1);
        // The second video was counted in the saved data too.
        ++seen;
        ASSERT_TRUE(Comes(IsVideoThere));
    }
}

TEST_F(AdsTest, ThePiggyBanksDayDoesntEndUnderTheVideoThatOpensIt) {
    // The bank is brought up to date first, so that the look tells how things stand at the present
    // date.
    const auto isThere = [] {
        Ads().UpdatePiggyBank();
        return Ads().GetCurPiggyBank() != nullptr;
    };
    ASSERT_TRUE(isThere());
    Ads().PlayRV(ConstDefine::PiggyRV, {});
    // The bank's time is over by now, as the last check shows, but the video is still running and
    // holds it open.
    SetDate({2030, 3, 1, 23, 30});
    EXPECT_TRUE(isThere());
    Play(7);
    EXPECT_FALSE(isThere());
}

TEST_F(AdsTest, WhoLacksEnergyCanWatchAVideoForIt) {
    const auto opened = [](const char* path) { return UIManager::Instance().GetOpenedWindowByPath(path); };
    UIRoot::Instance().mUICamera = &SceneObject::Make("Camera").Add<Camera>();
    EnergyModel::Instance().SetEnergy(1);
    UIManager::Instance().OpenWindow(UINameConst::UIBuyEnergy);
    // The first round closes the video early. That this earned nothing is checked at the top of
    // the second round, where the energy must still be limited and the window still open.
    for (const AdMood mood : {AdMood::CloseEarly, AdMood::Play}) {
        advertising.service.behaviour.LocalAds = mood;
        EXPECT_FALSE(EnergyModel::Instance().IsEnergyUnlimited());
        ASSERT_TRUE(Comes(IsVideoThere) && opened(UINameConst::UIBuyEnergy));
        opened(UINameConst::UIBuyEnergy)->SimulateButtonClick("Root/UI/ButtonGroup/ButtonWatch");
        Play(7);
    }
    EXPECT_TRUE(EnergyModel::Instance().IsEnergyUnlimited()) << "for a while, levels cost none";
    ASSERT_TRUE(opened(UINameConst::UIGetReward));
    opened(UINameConst::UIGetReward)->SimulateButtonClick("");
    Play(2);
    // The shop for energy goes once the reward has been accepted.
    EXPECT_FALSE(opened(UINameConst::UIBuyEnergy));
}

// Who asks first and shows at once, without a reward.
TEST_F(AdsTest, OneIsShownUnlessARuleSpeaksAgainstIt) {
    auto& logic = AdLogicManager::Instance();
    int failed = 0;
    EventManager::Instance().Subscribe<AdsLoadFailEvent>([&](const AdsLoadFailEvent&) { ++failed; });
    // Asking takes the mark away, so one left from earlier can't be mistaken for the one that
    // TryShow sets.
    logic.specialOrder();
    std::string answers;
    EXPECT_TRUE(logic.TryShow(AD_Type::RewardVideo, ConstDefine::MasterCardRV,
                              [&](bool isSeen) { answers += isSeen ? "yes " : "no "; }));
    EXPECT_TRUE(logic.specialOrder());
    EXPECT_FALSE(logic.specialOrder()) << "told once";
    Play(6);
    EXPECT_EQ(answers, "yes ");
    // The video was seen to its end, yet this way of showing it leaves no record of a play.
    EXPECT_EQ(Kept().AdPlayRecords.Count(), 0);

    advertising.service.behaviour.LocalAds = AdMood::BeMissing;
    // The load fails and is reported once. With nothing loaded, TryShow then refuses.
    advertising.service.Load(AD_Type::RewardVideo, "video");
    Play(0.1f);
    EXPECT_EQ(failed, 1);
    EXPECT_FALSE(logic.TryShow(AD_Type::RewardVideo, ConstDefine::MasterCardRV));
    // There is no wall to show. The caller hears so at once, without any time being played.
    EXPECT_FALSE(logic.TryShowOfferWallInternal(
        "here", "MAX", 1, [&](bool isThere) { answers += isThere ? "wall" : "none"; }, {}));
    EXPECT_EQ(answers, "yes none");
    advertising.service.behaviour.LocalAds = AdMood::Play;
}

// One that has appeared counts, and says thank you when he has looked at it.
TEST_F(AdsTest, AnInterstitialCountsWhenItWasSeen) {
    // An interstitial is answered once, also when it comes late. That one still counts and brings
    // the two diamonds. One closed early counts as well but brings none, and one that vanishes is
    // taken as seen, unlike a video.
    const struct {
        AdMood mood;
        const char* answer;
        int seen, thanks;
    } cases[] = {{AdMood::Play, "yes ", 1, 2},      {AdMood::BeMissing, "no ", 0, 0},
                 {AdMood::Refuse, "no ", 0, 0},     {AdMood::ComeLate, "no ", 1, 2},
                 {AdMood::CloseEarly, "no ", 1, 0}, {AdMood::Vanish, "yes ", 1, 2},
                 {AdMood::BeSilent, "no ", 0, 0},   {AdMood::ReportTwice, "yes ", 1, 2}};
    for (const auto& [mood, answer, seen, thanks] : cases) {
        SCOPED_TRACE(answer + std::to_string(int(mood)));
        advertising.service.behaviour.LocalAds = mood;
        if (mood == AdMood::BeMissing) advertising.service.Load(AD_Type::Interstitial, "interstitial");
        const int before = DiamondModel::Instance().DiamondNumber();
        std::string answers;
        Ads().PlayInterstital(ConstDefine::InGameSucReturnHome,
                              [&](bool isSeen) { answers += isSeen ? "yes " : "no "; });
        for (const float pause : {3.4f, 3.0f, 4.0f}) {
            Play(pause);
            TouchCorner();
            // The thanks appear in a window of their own, which has to be tapped away before the
            // next round.
            UIWindow* window = UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIGetRewardInt);
            if (window) window->SimulateButtonClick("");
        }
        Play(2);
        EXPECT_EQ(answers, answer);
        EXPECT_EQ(Kept().PlayedInterstitalToday, seen);
        EXPECT_EQ(DiamondModel::Instance().DiamondNumber() - before, thanks);
        EXPECT_FALSE(Velmora::AudioManager::Instance().MusicClose());

        advertising.service.behaviour.LocalAds = AdMood::Play;
        // Where none was seen, the next is ready soon. Where one was, waiting for it must fail
        // until fifteen minutes have gone by.
        EXPECT_EQ(Comes(MayCome), seen == 0) << "a quarter of an hour lies between two";
        if (seen > 0) Wait(15 * minute);
        // Five of the eight cases count one, more than the three that a day allows, and each case
        // expects to count from zero.
        Kept().PlayedInterstitalToday = 0;
        ASSERT_TRUE(MayCome());
    }
}

// Whoever works on advertisements calls them from the panel. What stays on the screen can also be put away.
TEST_F(AdsTest, ThePanelShowsMovesAndHidesWhatStaysOnTheScreen) {
    const auto poster = [](const char* name) { return UIRoot::Instance().mRoot->Find(name); };
    // The poster may not have been made yet, so finding none also means that it isn't shown.
    const auto isShown = [&](const char* name) { return poster(name) && poster(name)->IsActive(); };
    const struct {
        const char *name, *show, *move, *hide;
    } cases[] = {{"TrialBanner", "ShowBanner", "BannerPlace", "HideBanner"},
                 {"TrialRectangle", "ShowMrec", "MrecPlace", "HideMrec"}};
    for (const auto& [name, show, move, hide] : cases) {
        SCOPED_TRACE(name);
        EXPECT_FALSE(isShown(name));
        Use(show);
        EXPECT_TRUE(isShown(name));
        // Twenty from the left edge and sixty down from the top. Heights grow upwards, which is
        // why the second check subtracts the poster's top from the screen's.
        Use(move, "20,60");
        Play(0.1f);
        const Rect screen = UIRoot::Instance().mRoot->Get<UIRect>()->WorldArea();
        const Rect area = poster(name)->Get<UIRect>()->WorldArea();
        EXPECT_NEAR(area.x - screen.x, 20, 0.1);
        EXPECT_NEAR(screen.Top() - area.Top(), 60, 0.1);
        // Its own button and the panel's option both put it away, and after either it can be
        // called again.
        poster(name)->Find("Close")->Get<Button>()->Tap();
        EXPECT_FALSE(isShown(name));
        Use(show);
        EXPECT_TRUE(isShown(name));
        Use(hide);
        EXPECT_FALSE(isShown(name));
    }
    Use("ShowBanner");
    Use("BannerWidth", "280");
    EXPECT_NEAR(poster("TrialBanner")->Get<UIRect>()->WorldArea().width, 280, 0.1);
}

TEST_F(AdsTest, ThePanelTellsWhatIsThereAndHowAVideoEnds) {
    // The last of them starts a video, which the seven seconds below let run to its end.
    for (const char* option : {"AdBufferStatus", "OfferWall", "RVTest"}) Use(option);
    Use("MuteAds", "true");
    Play(7);
    UIWindow* reward = UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIGetReward);
    ASSERT_TRUE(reward);
    // The reward has to be accepted before the lines are read, for the answer to the video comes
    // after that.
    reward->SimulateButtonClick("");
    Play(2);
    const std::vector<std::string> lines = Lines();
    for (const char* told : {"video:MAX | 0 | 0\n_1", "Test OfferWall false", "Test RV Play true"})
        EXPECT_THAT(lines, testing::Contains(testing::HasSubstr(told)));
    EXPECT_TRUE(advertising.service.IsMuted());
}

TEST_F(AdsTest, ReportsCanTellHowFarThePlayerIs) {
    StorageManager::Instance().GetStorage<StorageMain>()->FirstLoginTimePerDay = CommonUtils::GetCurTime();
    // Ninety and a half seconds after the day's first login, which the report gives with its
    // fraction.
    Wait(90'500);
    EXPECT_EQ(AdSubSystem::GetOnlineTime(), "OnlineTime_90.5");
    RoomManager::Instance().InitStorage();
    EXPECT_EQ(AdSubSystem::GetRoomProgress(), "Cur_1_Max_11");
    auto& purse = UserData::Instance();
    // Read as they stand, because only the diamonds are set to a known number here.
    const int coins = purse.GetRes(ResourceId::Coin), energy = purse.GetRes(ResourceId::Energy);
    DiamondModel::Instance().SetDiamondNumber(50);
    EXPECT_EQ(AdSubSystem::GetRes(), fmt::format("Diamond_50_Coin_{}_Energy_{}_Remove_{}", coins, energy,
                                                 purse.GetRes(ResourceId::RESOURCE_ITEM_MATCH_ID)));
}

TEST_F(AdsTest, ARequestInsideAnAnswerHasItsOwn) {
    std::string answers;
    const auto note = [&](bool isSeen) { answers += isSeen ? "yes " : "no "; };
    Ads().PlayRV(ConstDefine::MasterCardRV, [&](bool isSeen) {
        note(isSeen);
        // Asked from within the first answer. It is refused, and the refusal must reach this
        // request's own callback, neither being lost nor calling the outer one again.
        Ads().PlayRV(ConstDefine::MasterCardRV, note);
    });
    Play(6);
    EXPECT_EQ(answers, "yes no ") << "the next one isn't there yet";
    EXPECT_TRUE(Comes(IsVideoThere));
}

TEST_F(AdsTest, AServiceThatGoesTakesNoOtherAlong) {
    std::string answers;
    // Without Adjust the video still plays and pays its "yes ". Without the service that shows
    // videos the request is still answered, with a "no ", although a video was loaded a moment
    // before.
    for (const char* service : {"Adjust", MaxPlugin::Name}) {
        ASSERT_TRUE(Comes(IsVideoThere)) << service;
        SDK::Instance().DisposePlugin(service);
        Ads().PlayRV(ConstDefine::MasterCardRV, [&](bool isSeen) { answers += isSeen ? "yes " : "no "; });
        Play(6);
    }
    EXPECT_EQ(answers, "yes no ");
    EXPECT_FALSE(IsVideoThere()) << "nobody would hear that he has watched it";
}

// Each thing that speaks against an interstitial is enough, and none comes back by itself.
TEST_F(AdsTest, EachReasonAloneKeepsAnInterstitialAway) {
    StorageMain& saved = *StorageManager::Instance().GetStorage<StorageMain>();
    auto& wins = StorageManager::Instance().GetStorage<StorageM3Game>()->PlayedLevelCount;
    // The values stand right at the limits: 49 wins are too few and 50 suffice, three
    // interstitials fill the day and two don't. Each end takes back just its own reason, by time
    // where the reason passes with time.
    const struct {
        const char* reason;
        std::function<void()> begin, end;
    } cases[] = {{"he has paid to see none", [&] { saved.RemoveAd = true; }, [&] { saved.RemoveAd = false; }},
                 {"he has just begun", [&] { wins = 49; }, [&] { wins = 50; }},
                 {"he has just come", [&] { saved.AdData.LoginTime = CommonUtils::GetCurTime(); },
                  [] { Wait(11 * minute); }},
                 {"there was one", [&] { saved.AdData.LastInterstitalTime = CommonUtils::GetCurTime(); },
                  [] { Wait(15 * minute); }},
                 {"there were three", [&] { saved.AdData.PlayedInterstitalToday = 3; },
                  [&] { saved.AdData.PlayedInterstitalToday = 2; }},
                 {"he has won some time", [] { Ads().AddNoAdTime(60, {}); }, [] { Wait(2 * minute); }},
                 {"none is loaded", [&] { Program::SetNetwork(Program::Reachability::None); },
                  [] { Program::SetNetwork(Program::Reachability::MobileData); }}};
    for (const auto& [reason, begin, end] : cases) {
        // Also proves that the reason before this one has really ended.
        EXPECT_TRUE(MayCome()) << reason;
        begin();
        EXPECT_FALSE(MayCome()) << reason;
        end();
    }
    EXPECT_TRUE(MayCome());
    // Now none of them is ended. All hold together, and the other places, known or not, get no
    // interstitial either.
    for (const auto& one : cases) one.begin();
    EXPECT_FALSE(MayCome());
    for (const char* place : {ConstDefine::InGameBack2HomeInt, ConstDefine::InGameRetryInt, "unknown"})
        EXPECT_FALSE(Ads().CanPlayInterstitial(place));
}

// Whatever he has bought: he sees none from then on, also when one is loaded.
TEST_F(AdsTest, TheFirstPurchaseEndsThem) {
    StorageMain& saved = *StorageManager::Instance().GetStorage<StorageMain>();
    // The record of the purchase is there before the event tells of it, so the game finds exactly
    // one when it hears.
    saved.IAPData.IAPRecords.Add();
    const auto& products = IapDataConfigManager::Instance().GetAllPurchaseItem();
    EventDispatcher::Instance().DispatchEvent(IAPGetPaidEvent(products.front().product_id));
    Play(0.1f);
    EXPECT_FALSE(MayCome());
    // The pause between two and the limit for a day are long over by then, so nothing but the
    // purchase can keep them away.
    Wait(5 * day);
    EXPECT_FALSE(MayCome());
    EXPECT_TRUE(IsVideoThere()) << "they are his choice";
}

// What the table promises for the video, and then the box that it is about.
TEST_F(AdsTest, TheBoxAfterAWinComesOnTopOfItsVideosBonus) {
    AdTable& table = AdDataConfigManager::Instance().table;
    // The place must be in the table, as the row that is found is used unchecked. Its bonus now
    // points to the row added below, which gives seven diamonds.
    std::ranges::find(table.rvad, ConstDefine::LevelWinRV, &RvAdDataJson::placeId)->bonus = 999;
    table.bonus.push_back({.id = 999, .rewardid = {int(ResourceId::Diamond)}, .num = 7});
    const int before = DiamondModel::Instance().DiamondNumber();
    std::string heard;
    Ads().PlayRV(
        ConstDefine::LevelWinRV, [&](bool) { heard += "it opens"; }, [&] { heard += "it is his, "; });
    // The video's end brings the diamonds and the reward's callback at once. The answer waits
    // until the window with the reward is closed, so that the box doesn't open underneath it.
    Play(6);
    EXPECT_EQ(DiamondModel::Instance().DiamondNumber(), before + 7);
    EXPECT_EQ(heard, "it is his, ");
    ASSERT_TRUE(UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIGetReward));
    UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIGetReward)->SimulateButtonClick("");
    Play(2);
    EXPECT_EQ(heard, "it is his, it opens");
}

// Two videos a day bring another try, with ten minutes between them.
TEST_F(AdsTest, VideosHaveTheirDay) {
    // The checks below ask about this place alone, which has its own count and its own pause.
    const auto isThere = [] { return Ads().CanPlayRV(ConstDefine::InGameReviveRV); };
    const auto watch = [] {
        Ads().PlayRV(ConstDefine::InGameReviveRV, {});
        Play(10);
    };
    watch();
    EXPECT_FALSE(isThere());
    Wait(10 * minute);
    EXPECT_TRUE(isThere());
    // The second and last video of this day, five minutes before midnight.
    SetDate({2030, 3, 1, 23, 55});
    watch();
    EXPECT_FALSE(isThere());
    SetDate({2030, 3, 2, 0, 1});
    EXPECT_FALSE(isThere()) << "another day, but so soon";
    // Eleven minutes after the last one began, so the pause is over, and the new day has cleared
    // the count of two.
    SetDate({2030, 3, 2, 0, 6});
    EXPECT_TRUE(isThere());
    // A look that wrote to the saved data would raise this number.
    const auto version = StorageManager::Instance().LocalVersion;
    EXPECT_TRUE(isThere());
    EXPECT_EQ(StorageManager::Instance().LocalVersion, version) << "looking again saves nothing";
    watch();
    // More than a year before the video just watched. Its time now lies in the future and isn't
    // held against the player.
    SetDate({2029, 1, 1, 12});
    EXPECT_TRUE(isThere()) << "the clock was wrong, then or now";
}

// Their day begins at three, and turning the clock brings none sooner.
TEST_F(AdsTest, InterstitialsHaveTheirDay) {
    // As many as a day allows, so that only the beginning of a new day can bring another.
    Kept().PlayedInterstitalToday = 3;
    SetDate({2030, 3, 2, 2, 59});
    EXPECT_FALSE(MayCome());
    SetDate({2030, 3, 2, 3, 0});
    EXPECT_TRUE(MayCome());

    Ads().PlayInterstital(ConstDefine::InGameSucReturnHome);
    Play(10);
    // Neither a year back nor a year ahead counts as the pause being over. Fifteen minutes have to
    // be played through, as the wait below does.
    for (const int year : {2029, 2031}) {
        SetDate({year, 1, 1, 12});
        EXPECT_FALSE(MayCome()) << year;
    }
    Wait(15 * minute);
    EXPECT_TRUE(MayCome());
}

TEST_F(AdsTest, TimeWithoutThemAddsUp) {
    // The text has two forms. Up to a full hour it gives minutes and seconds, so 59 and 3541
    // seconds make "60:00". Beyond that it gives hours and minutes: 3661 seconds are "01h01m", and
    // thirty days more add 720 hours.
    const auto left = [] { return AdSubSystem::GetNoAdsLeftTimeString(); };
    EXPECT_EQ(left(), "00:00");
    Ads().AddNoAdTime(59, {});
    EXPECT_EQ(left(), "00:59");
    Ads().AddNoAdTime(3541, {});
    EXPECT_EQ(left(), "60:00");
    Ads().AddNoAdTime(61, {});
    EXPECT_EQ(left(), "01h01m");
    Ads().AddNoAdTime(30 * 24 * 3600, {});
    EXPECT_EQ(left(), "721h01m");
}

// After a taken box there is none in the next five levels.
TEST_F(AdsTest, TheBoxAfterAWinComesBack) {
    Ads().TakeLevelWinRV();
    std::string there;
    for (int level = 0; level < 6; ++level) {
        // The level's start is what counts down, so it comes before the look. The first five
        // starts find no box and the sixth does.
        Ads().LevelStart4LevelWinRV();
        there += Ads().CanShowLevelWinRV() ? "1" : "0";
    }
    EXPECT_EQ(there, "000001");
}

// The makers compare what was offered with what was watched.
class ReportedAdsTest : public AdsTest {
protected:
    // Runs once, before the first fixture of this suite is made, so the game already has the
    // server's name when it starts.
    static void SetUpTestSuite() { NameServer(); }

    using BiEventCommon = QuorraKit::Network::API::Protocol::BiEventCommon;

    // How often he has seen that a video, or a wall of others, was offered here.
    static int Offers(const std::string& placement,
                      int kind = BiEventCommon::COMMON_MONETIZATION_EVENT_REWARD_VIDEO_SHOULD_DISPLAY) {
        int offers = 0;
        // Nothing is taken out of the queue, so the result is the total since the reports began to
        // gather and not what came after the last look.
        for (const auto& waiting : BIManager::Instance().WaitingEvents()) {
            BiEventCommon report;
            report.ParseFromString(waiting->payload());
            const auto& event = report.common_monetization_ad_event();
            offers += event.placement() == placement && event.monetization_event_type() == kind;
        }
        return offers;
    }
};

TEST_F(ReportedAdsTest, AnOfferCountsEachTimeItIsSeen) {
    auto& camera = SceneObject::Make("Camera").Add<Camera>();
    camera.size = 384;  // So that it sees a whole window.
    UIRoot::Instance().mUICamera = &camera;
    for (int visit = 1; visit <= 2; ++visit) {
        UIManager::Instance().OpenWindow(UINameConst::UIRVMarket);
        Play(2);
        // The total must equal the number of visits: opening the window adds one, however many of
        // its buttons offer the same video.
        EXPECT_EQ(Offers(ConstDefine::RVMarket), visit) << "its six buttons are one";
        UIManager::Instance().CloseWindow(UINameConst::UIRVMarket, true);
        Play(1);
    }
}

// It neither has to be on the screen nor to lead anywhere now.
TEST_F(ReportedAdsTest, AWayToAWallOfOffersCountsEachTimeItCanBeTapped) {
    // The monitor needs a little time to notice a change before the reports are counted.
    const auto offers = [] {
        Play(0.3f);
        return Offers("wall", BiEventCommon::COMMON_MONETIZATION_EVENT_OFFERWALL_AD_SHOULD_DISPLAY);
    };
    SceneObject& button = SceneObject::Make("Wall");
    auto& tappable = button.Add<Button>();
    bool isUseful = false;
    AdOfferWallPlacementMonitor::Bind(button, "wall", [&] { return isUseful; });
    // The button is there and can be tapped, but the condition says no, so nothing is offered yet.
    EXPECT_EQ(offers(), 0);
    isUseful = true;
    EXPECT_EQ(offers(), 1);
    EXPECT_EQ(offers(), 1) << "it has been there all the time";
    tappable.interactable = false;
    EXPECT_EQ(offers(), 1);
    // An offer counts when the button becomes tappable, not while it stays so. Switching it off
    // adds none, and switching it on again makes a second.
    tappable.interactable = true;
    EXPECT_EQ(offers(), 2);
    button.SetActive(false);
    EXPECT_EQ(offers(), 2);
}

}  // namespace
