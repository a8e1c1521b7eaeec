/*
 * Checks what comes up when the player arrives at home, closes a window or is back from a level,
 * and in which order. StateInHome works through a list of checks; the tests replace or thin out
 * that list, arrive through the scene machine and look which window has opened. Ads and Offers
 * take the place of two subsystems and keep the callbacks they are given, so a test decides when a
 * video or an offer ends. The saved count of played levels and the wall clock steer how soon
 * something may come again.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <algorithm>

#include "ads/AdSubSystem.h"
#include "deco/decorating/UIDecorationMainController.h"
#include "deco/furnitureshop/FurnitureShop.h"
#include "engine/data/Resources.h"
#include "engine/objects/Template.h"
#include "engine/system/Program.h"
#include "engine/time/Clock.h"
#include "home/downloads/UIDownLoadFinishController.h"
#include "home/mainscreen/UICurrencyGroupController.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "home/rooms/RoomManager.h"
#include "home/tables/HomeDataConfigManager.h"
#include "home/visit/StateInHome.h"
#include "scenes/ClientMgr.h"
#include "shop/packs/PackGroupSubSystem.h"
#include "social/mail/MailModel.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/CoinModel.h"
#include "support/Day.h"
#include "support/Global.h"
#include "support/Levels.h"
#include "support/Store.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/currency/CurrencyUtils.h"
#include "ui/popups/UITransitionController.h"
#include "ui/widgets/UINumberText.h"
#include "util/CommonUtils.h"
#include "util/DateTime.h"

namespace {

// Something that pops up at home, and lets the home go on when it is closed.
class PresentController : public UIWindowController {
    void PrivateAwake() override {}
};
class TornController : public PresentController {};  // Its template is missing.
REGISTER_WINDOW(PresentController);
REGISTER_WINDOW(TornController);

// A video that ends when a test wants it, a gift each day, and an offer that stays until it is closed.
class Ads : public Global<AdSubSystem> {
public:
    bool CanPlayInterstitial(const std::string&) override { return playsInterstitials; }
    // The callback is only kept. Until a test calls it, the interstitial counts as still running.
    void PlayInterstital(const std::string&, Callback<bool> callback) override { running = callback; }
    bool CanShowDailyBonus() override { return hasGift; }
    bool HasAds() override { return hasAds; }
    // The pointer leads to a member of this object, so it stays good for as long as the fixture
    // lives.
    const PiggyBankDataJson* GetCurPiggyBank() override { return hasPig ? &pig : nullptr; }
    int GetPiggyBankPhase() override { return hasPig ? 1 : -1; }

    bool playsInterstitials = false, hasGift = false, hasAds = false, hasPig = false;
    PiggyBankDataJson pig{.id = 1, .type = PiggyBankDataJson::Bought, .gem1st = 1, .gem2nd = 2};
    Callback<bool> running;
};
class Offers : public Global<PackGroupSubSystem> {
public:
    // Only the callback for closing is kept; the first one is dropped and never runs.
    void CheckPopupForLack(PackGroupPopupType, Callback<>, Callback<> close) override { open = close; }
    Callback<> open;
};

class HomeVisitTest : public LevelTest {
protected:
    // Empty templates let these windows open without their contents, which is why some tests
    // forgive errors about missing children. The cache is cleared so that the new files are the
    // ones read.
    HomeVisitTest() {
        for (const char* window : {"Present", "Home/UIDailyBonus", "Home/UIDownLoadFinish", "Shop/UISafeBox"})
            files["Prefabs/UI/" + std::string(window)] = "{}";
        Templates::ClearCache();
    }

    static StateInHome& Home() { return StateInHome::Instance(); }
    static void Arrive(SceneType from, float seconds = 4) {
        // This has to be set before the scene changes, because the home asks other checks after a
        // login than after a level.
        ClientMgr::Instance().EnterScene = from;
        SceneFsm::Instance().ChangeScene(SceneType::Home, {});
        Play(seconds);
    }
    static void Leave() {
        Enter(10001);
        Play(3);
    }
    // Each check says its name when it is asked. This one has something for the player, once.
    static void Listen(const std::string& due = {}) {
        // Only the window and the show function are replaced. The order of the real list and its
        // conditions stay as they are, and these are what the tests look at.
        for (HomeCheck& check : Home().Checks) {
            check.window = check.tag == due ? "Present" : "";
            check.show = [tag = check.tag, isDue = check.tag == due]() mutable {
                Recorder::Say(tag);
                // The exchange hands out true on the first call and false from then on, so the due
                // check opens its window once and later searches pass it by.
                return std::exchange(isDue, false);
            };
        }
    }
    static HomeCheck Present(float pause = 0) {
        return {"Present", HomeCheck::Always, [] { return true; }, "Present", pause};
    }

    Ads ads;
    Offers offers;
};

TEST_F(HomeVisitTest, LooksForOneThingAfterTheOther) {
    Listen();
    Arrive(SceneType::Login);
    EXPECT_EQ(Recorder::Said(),
              "Account Beginning Note News BeginOffers WheelPrize Coupon Purchase RoomArrived Downloads "
              "Activity Story BattlePass RewardMail NewTiles Spin");
    // Played levels and an arrival from a level bring in checks that were left out after the
    // login, such as ActivityGuide between Note and News.
    StorageManager::Instance().GetStorage<StorageM3Game>()->PlayedLevelCount = 3;
    Leave();
    Arrive(SceneType::TileGame);
    EXPECT_EQ(Recorder::Said(),
              "Account Beginning Note ActivityGuide News BeginOffers WheelPrize Coupon Purchase RoomArrived "
              "Downloads ActivityReturn LevelTrain LevelRush Activity CheckRateUs CheckLikeUs Story "
              "DailyLoginPopup BattlePass RewardMail NewTiles Spin FullPiggy CheckGift CheckFurnitureShop "
              "CheckRVShop CheckRVMarket");
}

TEST_F(HomeVisitTest, WonCoinsAreCountedBeforeAnythingComesUp) {
    Home().Checks = {Present()};
    // The player owns 150 coins, 50 of them not yet shown. The bar therefore has to start at 150 -
    // 50 = 100 and reach 150 before the window opens.
    CoinModel::Instance().SetCoin(150, false);
    ClientMgr::Instance().WorldParm =
        std::make_shared<EnterWorldParm>(EnterWorldParm{.UnPlayedRewardCoins = 50});
    // No time passes here, so that the loop below can still catch the number at 100.
    Arrive(SceneType::TileGame, 0);
    const auto shown = [] { return CurrencyUtils::InsUi()->GetText(TopCurrencyType::Coin)->Current(); };
    ASSERT_TRUE(Comes([&] { return CurrencyUtils::InsUi() && shown() == 100; }));
    ASSERT_TRUE(Comes([] { return Opened("Present"); }));
    EXPECT_EQ(shown(), 150);
}

// He is away from his tap on the play button on, also while the curtain is still falling over the home.
TEST_F(HomeVisitTest, WhoeverIsAwayHearsOfHisNewRoomWhenHeComesHome) {
    std::erase_if(Home().Checks, [](const HomeCheck& check) { return check.tag != "RoomArrived"; });
    BePoor();
    Arrive(SceneType::Login);
    RoomManager::Instance().CurrentInRoom()->BuyNode(400101, {});
    // The delays reach from the very moment of the tap to a time when the change should be long
    // over. In each case the window is held back and comes only after the return.
    for (const float later : {0.0f, 0.2f, 0.4f, 0.6f, 3.0f}) {
        SCOPED_TRACE(later);
        UIMainGroupController::PlayGame();
        Play(later);
        UIDownLoadFinishController::Show(2);
        EXPECT_FALSE(Opened(UINameConst::UIDownLoadFinish));
        ASSERT_TRUE(Comes(CanPlay));
        EXPECT_FALSE(Opened(UINameConst::UIDownLoadFinish));
        ClientMgr::Instance().BeforeEnterWorld();
        EXPECT_TRUE(Comes([] { return Opened(UINameConst::UIDownLoadFinish); }));
        UIManager::Instance().CloseWindow(UINameConst::UIDownLoadFinish, true);
    }
    // Each round has shown the window once. A further trip must not bring it back.
    Leave();
    Arrive(SceneType::TileGame);
    EXPECT_FALSE(Opened(UINameConst::UIDownLoadFinish)) << "he has heard of it";
    Forgive(testing::HasSubstr("the template has no such child"));  // The small window has no buttons.
}

TEST_F(HomeVisitTest, OneThingEndsTheSearchAndItsCloseBeginsANewOne) {
    Listen("Activity");
    Arrive(SceneType::Login);
    EXPECT_EQ(
        Recorder::Said(),
        "Account Beginning Note News BeginOffers WheelPrize Coupon Purchase RoomArrived Downloads Activity");
    UIManager::Instance().CloseWindow("Present", true);
    // Closing the window has already asked for a new search, and this asks for another before any
    // time has passed.
    Home().ExternalCheck();  // Two at once are one.
    Play(1);
    // Reading empties the record, so the text is kept for both checks. It now runs past Activity
    // to Story, because Activity has nothing more to offer.
    const std::string said = Recorder::Said();
    EXPECT_TRUE(
        said.starts_with("Account Beginning Note News BeginOffers WheelPrize Coupon Purchase RoomArrived "
                         "Downloads Activity Story"))
        << said;
    // The first and the last place of the name are the same, so the list was gone through only
    // once.
    EXPECT_EQ(said.find("News"), said.rfind("News"));
}

TEST_F(HomeVisitTest, WhenTwoThingsHaveComeUpWhateverCanWaitDoes) {
    Home().Checks = {Present()};
    Home().Checks[0].canWait = true;
    const auto comesOnceMore = [] {
        UIManager::Instance().CloseWindow("Present", true);
        Play(1);
        return Opened("Present") != nullptr;
    };
    Arrive(SceneType::Login);
    // The arrival brought the window up once and this is the second time. The next close finds two
    // already shown, so a check that can wait stays away.
    EXPECT_TRUE(comesOnceMore());
    EXPECT_FALSE(comesOnceMore());
    // A check that can't wait isn't held back by the number of windows that have come up.
    Home().Checks[0].canWait = false;
    Home().ExternalCheck();
    EXPECT_TRUE(comesOnceMore());
    Home().Checks[0].canWait = true;
    // The count belongs to one visit. After leaving and arriving again, even a check that can wait
    // may come.
    Leave();
    Arrive(SceneType::Login);
    EXPECT_TRUE(Opened("Present"));
}

TEST_F(HomeVisitTest, WhatWouldSayTheSameAgainComesOnce) {
    Home().Checks = {Present()};
    Home().Checks[0].comesOnce = true;
    Arrive(SceneType::Login);
    EXPECT_TRUE(Opened("Present"));
    UIManager::Instance().CloseWindow("Present", true);
    Play(2);
    EXPECT_FALSE(Opened("Present"));
}

TEST_F(HomeVisitTest, ThreeWonLevelsLieBetweenTwoThingsThatSell) {
    Home().Checks = {Present()};
    Home().Checks[0].sells = [] { return true; };
    auto& saved = *StorageManager::Instance().GetStorage<StorageM3Game>();
    Arrive(SceneType::Login);
    std::string came;
    for (int wins = 1; wins <= 7; ++wins) {
        saved.PlayedLevelCount = wins;
        Home().ExternalCheck();
        Play(1);
        // Had the window come up on arrival, with no level won, it would still be open here and 1
        // would stand in the result.
        if (Opened("Present")) came += std::to_string(wins);
        UIManager::Instance().CloseWindow("Present", true);
    }
    // One and two wins are too few, 3 is enough; 4 and 5 lie too close to it, 6 is three further
    // on, and 7 is too close again.
    EXPECT_EQ(came, "36");
}

// The interstitial for who has looked away from his game is one of these.
TEST_F(HomeVisitTest, WhoComesBackToHisGameIsLeftInPeaceAsWell) {
    Home().Checks = {};
    Arrive(SceneType::Login);
    ads.playsInterstitials = true;
    std::string came;
    for (int wins = 1; wins <= 7; ++wins) {
        StorageManager::Instance().GetStorage<StorageM3Game>()->PlayedLevelCount = wins;
        // Pausing and going on at once stands for the player looking away and coming back.
        Program::SetPaused(true);
        Program::SetPaused(false);
        // Taking the callback out leaves the place empty, so an interstitial is counted only in
        // the round in which it began.
        if (std::exchange(ads.running, {})) came += std::to_string(wins);
    }
    EXPECT_EQ(came, "36");
}

TEST_F(HomeVisitTest, AWindowThatCannotOpenGivesWayToTheNext) {
    // The first window has no controller registered here, the second has one but no template. Both
    // must be passed over so that the third opens.
    Home().Checks = {{"Unknown", HomeCheck::Always, [] { return true; }, "Home/NotYet"},
                     {"Torn", HomeCheck::Always, [] { return true; }, "Torn"},
                     Present()};
    Arrive(SceneType::Login);
    EXPECT_TRUE(Opened("Present"));
    Forgive(testing::HasSubstr("Home/NotYet"));
    Forgive(testing::HasSubstr("Torn"));
}

// He may be quicker than the home, which then goes on when he has closed what he looks at.
TEST_F(HomeVisitTest, NothingPopsUpOverWhatThePlayerHasOpened) {
    Home().Checks = {};
    Arrive(SceneType::Login);
    // The list was empty during the arrival, so the home has come to rest and the window can only
    // come from the searches started below.
    Home().Checks = {Present()};
    const auto tap = [](const char* button) {
        // The button is copied into the function, and the click happens only when the loop calls
        // it.
        return [=] { UIMainGroupController::Instance()->SimulateButtonClick(button); };
    };
    const std::pair<const char*, std::function<void()>> openings[] = {
        {"settings", tap("Root/RightButton/IntegrationUI/Set")},
        {"rooms", tap("Root/Bottom/MsgUI/BtnRoomList")},
        {"inventory", tap("Root/Bottom/MsgUI/BtnTheme")},
        {"the room alone", tap("Root/Bottom/MsgUI/BtnDisplayAll")},
        {"friends", [] { UIManager::Instance().OpenHomeWindow(UINameConst::FBLoginFirst); }},
        {"furniture",
         [] {
             UIManager::Instance().GetOpenedWindow<UIDecorationMainController>()->GuideClickBubble("400101");
         }},
    };
    for (const auto& [name, open] : openings) {
        // The search is asked for first and the player opens something before any time passes, so
        // the home has to look again before it shows its window.
        Home().ExternalCheck();
        open();
        Play(3);
        EXPECT_FALSE(Opened("Present")) << name;
        // Back has to find something to close in every case, and that close must set the home
        // going again.
        EXPECT_TRUE(UIManager::Instance().Back()) << name;
        EXPECT_TRUE(Comes([] { return Opened("Present"); })) << name;
        UIManager::Instance().CloseWindow("Present", true);
    }
}

TEST_F(HomeVisitTest, NothingPopsUpOnceThePlayerIsOnHisWay) {
    Home().Checks = {};
    Arrive(SceneType::Login);
    Home().Checks = {Present()};
    UITransitionController::Show({});
    Home().ExternalCheck();
    Play(1);
    EXPECT_FALSE(Opened("Present")) << "below a curtain";

    Leave();
    Home().ExternalCheck();
    Play(1);
    EXPECT_FALSE(Opened("Present")) << "in a level";
}

TEST_F(HomeVisitTest, WhoeverLeavesTakesNothingAlong) {
    Home().Checks = {Present(1)};
    bool hasOpened = false;
    // The stays grow from 0.1 seconds in steps of 0.2 until one is long enough for the window to
    // open. The player thus leaves at many points of the arrival, and at last with the window
    // open.
    for (float stay = 0.1f; !hasOpened; stay += 0.2f) {
        // Ends the loop with a failure if the window never opens.
        ASSERT_LT(stay, 5);
        Arrive(SceneType::TileGame, stay);
        hasOpened = Opened("Present");
        Leave();
        EXPECT_FALSE(Opened("Present")) << stay;
        EXPECT_FALSE(Opened(UINameConst::UITouchMask)) << stay;
    }
}

// An interstitial counts as something that sells.
TEST_F(HomeVisitTest, AnInterstitialAndItsOfferComeFirst) {
    const auto win = [](int levels) {
        StorageManager::Instance().GetStorage<StorageM3Game>()->PlayedLevelCount += levels;
    };
    Arrive(SceneType::Login);
    Leave();
    Home().Checks = {Present()};
    ads.playsInterstitials = true;
    // Three more levels make the interstitial due, as it keeps the same distance as other things
    // that sell.
    win(3);
    Arrive(SceneType::TileGame);
    EXPECT_FALSE(Opened("Present"));
    // The end of the video brings the offer, which still holds the home back; only closing the
    // offer lets the search go on.
    ads.running(true);
    Play(1);
    EXPECT_FALSE(Opened("Present"));
    offers.open();
    Play(1);
    EXPECT_TRUE(Opened("Present"));

    UIManager::Instance().CloseWindow("Present", true);
    Leave();
    win(3);
    Arrive(SceneType::TileGame);
    // The callback is copied, since it is to be called after the player has left and come home
    // again.
    const Callback<bool> late = ads.running;
    Leave();
    ads.playsInterstitials = false;
    Home().Checks = {};
    Arrive(SceneType::Login);
    // Emptied so that an offer made by the late callback would be noticed.
    offers.open = {};
    late(true);
    EXPECT_FALSE(offers.open) << "it belongs to an earlier visit";
}

TEST_F(HomeVisitTest, LettersThatAreStillWaitingAreOpened) {
    const auto letters = HomeDataConfigManager::Instance().GetRoomNodesRewards(4001);
    MailModel::Instance().SendRoomNodeRewardMail({letters.at(0)});
    Arrive(SceneType::Login);
    ASSERT_TRUE(Opened(UINameConst::Mail));
    // Added only once the mail is open, so it can come up only if claiming the last letter lets
    // the home search on.
    Home().Checks.push_back(Present());
    Opened(UINameConst::Mail)->SimulateButtonClick("Root/MailItem/RightGroup/ButtonClaim");
    EXPECT_FALSE(MailModel::Instance().HasUnReadMail());
    EXPECT_TRUE(Comes([] { return Opened("Present"); })) << "the home has more for him";
}

TEST_F(HomeVisitTest, TheDaysGiftComesOnceOnEachCalendarDay) {
    ads.hasGift = true;
    Home().Checks = {};
    Arrive(SceneType::TileGame);
    const auto comesAt = [](const DateTime& time) {
        SetDate(time);
        const bool comes = StateInHome::CheckDailyLoginPopup();
        // The answer and the window have to agree: true without a window would end the search for
        // nothing.
        EXPECT_EQ(Opened(UINameConst::UIDailyBonus) != nullptr, comes);
        UIManager::Instance().CloseWindow(UINameConst::UIDailyBonus, true);
        return comes;
    };
    EXPECT_TRUE(comesAt({2030, 12, 31, 0, 1}));
    EXPECT_FALSE(comesAt({2030, 12, 31, 23, 59}));
    // Just over a minute after the last look, but on a new date. What counts is the calendar day,
    // not 24 hours gone by.
    EXPECT_TRUE(comesAt({2031, 1, 1, 0, 0, 1}));
    EXPECT_FALSE(comesAt({2031, 1, 1, 12}));
    // An earlier date is also a different day, so a clock that was set back doesn't hold the gift
    // up.
    EXPECT_TRUE(comesAt({2030, 6, 1, 12})) << "the clock had been wrong";
    EXPECT_FALSE(comesAt({2030, 6, 1, 13}));
    Forgive(testing::HasSubstr("GetItem failed"));  // The small window has no gift in it.
}

TEST_F(HomeVisitTest, AGiftForAVideoAndThePigComeOnceADayAndNotTogether) {
    ads.hasGift = ads.hasAds = ads.hasPig = true;
    Home().Checks = {};
    Arrive(SceneType::TileGame);
    auto& saved = *StorageManager::Instance().GetStorage<StorageM3Game>();
    std::string came;
    for (int wins = 1; wins <= 12; ++wins) {
        saved.PlayedLevelCount = wins;
        // Wall time is in milliseconds, so this moves it on by exactly one day.
        if (wins == 8) Clock::SetWallTime(Clock::WallTime() + 24 * 3600 * 1000);
        if (!StateInHome::CheckDailyLoginPopup()) continue;
        came += std::to_string(wins) + (Opened(UINameConst::UISafeBox) ? "pig " : "gift ");
        UIManager::Instance().CloseWindow(UINameConst::UISafeBox, true);
        UIManager::Instance().CloseWindow(UINameConst::UIDailyBonus, true);
    }
    // On the first day the gift comes at 3 and the pig three wins later. The new day starts at 8,
    // but the distance of three holds the gift back until 9, and the pig follows at 12.
    EXPECT_EQ(came, "3gift 6pig 9gift 12pig ");
    Forgive(testing::HasSubstr("the template has no such child"));
    Forgive(testing::HasSubstr("GetItem failed"));
    Forgive(testing::HasSubstr("Can't find purchase item 0"));  // The small windows have nothing in them.
}

TEST_F(HomeVisitTest, BothShopsForVideosComeOnceADayAndNotTogether) {
    ads.hasAds = true;
    std::erase_if(Home().Checks, [](const HomeCheck& check) { return !check.tag.starts_with("CheckRV"); });
    Arrive(SceneType::Login);
    std::string came;
    // Steps of three keep the distance between things that sell, so from 74 on it is the day's
    // limit that keeps both shops away.
    for (int wins = 68; wins <= 80; wins += 3) {
        StorageManager::Instance().GetStorage<StorageM3Game>()->PlayedLevelCount = wins;
        Leave();
        Arrive(SceneType::TileGame);
        for (const char* shop : {UINameConst::UIRVShop, UINameConst::UIRVMarket}) {
            if (!Opened(shop)) continue;
            came += fmt::format("{} {}, ", wins, shop);
            UIManager::Instance().CloseWindow(shop, true);
        }
    }
    EXPECT_EQ(came, "68 Shop/UIRVShopPanel, 71 Shop/UIADSShopPanel, ");
}

TEST_F(HomeVisitTest, TheShopOfARoomWaitsForTheSecondLookOfSomebodyWhoHasSettledIn) {
    Home().Checks = {};
    Arrive(SceneType::Login);
    const auto comes = StateInHome::IsCurRoomShouldPopupFurnitureShop;
    auto& saved = *StorageManager::Instance().GetStorage<StorageM3Game>();
    saved.PlayedLevelCount = 40;
    // The second look is taken only if the first says no, so this expects two refusals in a row.
    EXPECT_FALSE(comes() || comes()) << "there is no store";
    const Store store;
    saved.PlayedLevelCount = 39;
    EXPECT_FALSE(comes() || comes()) << "he is new here";
    saved.PlayedLevelCount = 40;
    // The refused looks above haven't counted: at 40 levels and with a store, this is the first
    // look and the next one succeeds.
    EXPECT_FALSE(comes());
    EXPECT_TRUE(comes());
    auto& opened = StorageManager::Instance().GetStorage<StorageMain>()->HomeData.RoomFurnitureShopPopupTime;
    opened.Set(4001, CommonUtils::GetCurTime());
    EXPECT_FALSE(comes()) << "once a day";
    // Takes back the day's showing, so that the limit of once a day no longer answers for the
    // refusal below.
    opened.Set(4001, 0);
    FurnitureShop::Deliver({1, 400112, {}});
    EXPECT_FALSE(comes()) << "he has all of it";
}

}  // namespace
