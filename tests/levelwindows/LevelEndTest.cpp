/*
 * Plays what follows a level: the windows after a win, their rewards and videos, and the second
 * chances after a loss. Some tests just begin and end a level in LevelDataModel; others enter a
 * real one and can follow the player home. Press uses a button of a named window, and Comes waits
 * for a condition. Videos and Store keep the game's requests, which a test answers by hand, so it
 * decides when an answer comes and what has happened before it.
 */
#include <gmock/gmock.h>

#include "activity/ActivitySubSystem.h"
#include "config/tables/MainDataConfigManager.h"
#include "engine/data/Resources.h"
#include "engine/objects/Template.h"
#include "engine/ui/Touch.h"
#include "levelwindows/LevelWindow.h"
#include "levelwindows/revive/SecondChance.h"
#include "levelwindows/victory/AfterWin.h"
#include "scenes/ClientMgr.h"
#include "shop/IapDataConfigManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/DiamondModel.h"
#include "storage/resources/EnergyModel.h"
#include "storage/resources/UserData.h"
#include "support/Global.h"
#include "support/Levels.h"
#include "support/Store.h"
#include "support/Videos.h"
#include "tilegame/progression/LevelDataModel.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "util/CommonUtils.h"
#include "util/PathManager.h"

namespace {

// Takes the place of ActivitySubSystem while it exists and says whether an event shows the win by
// itself, in which case the usual windows have to stop.
class Events : public Global<ActivitySubSystem> {
public:
    bool PopActivityGameSuc() override { return takesOver; }
    bool takesOver = false;
};

// What follows a level, without its board.
class LevelEndTest : public LevelTest {
protected:
    static LevelDataModel& Level() { return LevelDataModel::Instance(); }
    static UIWindow* Shown(const char* path) { return UIManager::Instance().GetOpenedWindowByPath(path); }
    static int Coins() { return UserData::Instance().GetRes(ResourceId::Coin); }

    // Brings the model into a running level without a board. BeginPlay and GameStart work on the
    // level chosen by SetLevel, so that comes first.
    static void Begin() {
        Level().SetLevel(10001);
        Level().BeginPlay();
        Level().GameStart(false);
    }
    static void Win(bool hasChest = false) {
        Begin();
        // The chest belongs to the running level, so it is set after Begin and before the victory
        // that wins it.
        if (hasChest) Level().CurLevelChest = LevelChestData{.id = 1, .type = LevelChestType::RandomChest};
        Level().GameVictory();
    }

    // Goes through the windows, each by its usual way on, and gives their names.
    static std::string WayOn() {
        // An empty path clicks on the window itself. If two of them were open, the upper row would
        // be served first.
        static const std::pair<const char*, const char*> ways[] = {
            {UINameConst::UITreasureReward, ""},
            {UINameConst::UILevelWinRVBox, "Root/ButtonGiveUp"},
            {UINameConst::UIGameOpenBox, "Root/ButtonPlay"},
            {UINameConst::UIGameNormalReward, "Root/ButtonPlay"}};
        std::string names;
        // Clicks on at most one window each second and stops after five rounds. The longest way
        // expected is two windows, so one that stays or comes back shows up as a repeated name.
        for (int step = 0; step < 5; ++step) {
            Play(1);
            for (const auto& [path, button] : ways) {
                UIWindow* window = Shown(path);
                if (!window) continue;
                // Cuts off the five characters of the folder: "Tile/UIGameGetReward" becomes
                // "UIGameGetReward".
                names += (names.empty() ? "" : " ") + std::string(path).substr(5);
                window->SimulateButtonClick(button);
                break;
            }
        }
        return names;
    }
};

TEST_F(LevelEndTest, AWinLeadsThroughWhatItHasBrought) {
    const struct {
        const char* when;
        bool hasTreasure, hasChest, hasBox, takesOver;
        // These are names from the paths, which differ from the constants: UITreasureReward
        // appears as UIChestLevelReward, UIGameOpenBox as UIGameGetBoxReward, UILevelWinRVBox as
        // UIGameGetExtraBoxReward and UIGameNormalReward as UIGameGetReward.
        const char* windows;
    } cases[] = {
        {"a plain win", false, false, false, false, "UIGameGetReward"},
        {"with a treasure", true, false, false, false, "UIChestLevelReward UIGameGetReward"},
        {"with a chest", false, true, true, false, "UIGameGetBoxReward"},
        {"with a box for a video", false, false, true, false, "UIGameGetExtraBoxReward UIGameGetReward"},
        {"of an event that shows it by itself", true, false, true, true, "UIChestLevelReward"}};
    Videos videos;
    Events events;
    for (const auto& [when, hasTreasure, hasChest, hasBox, takesOver, windows] : cases) {
        SCOPED_TRACE(when);
        videos.hasBox = hasBox;
        events.takesOver = takesOver;
        Win(hasChest);
        Level().LevelActivityType = takesOver ? ActivityType::SummerBeach : ActivityType::ActivityNone;
        if (hasTreasure)
            Level().Winnings().GiveTreasures(10001, CommonUtils::ConvertString2CommonResData("101,4"));
        // Treasure and activity must be set by now, because the choice of windows starts here.
        AfterWin::Begin();
        EXPECT_EQ(WayOn(), windows);
    }
    // The last case leaves an event in the shared model, which would make the next level one of
    // that event.
    Level().LevelActivityType = ActivityType::ActivityNone;
}

// One request at a time, and what was watched is paid: also when the player has gone on meanwhile.
TEST_F(LevelEndTest, AVideoDoublesTheCoinsOnce) {
    Videos videos;
    for (const bool isWatched : {false, true}) {
        Win();
        // Read after the win, so the usual coins are in it already. The difference below is what
        // the video adds: the winnings once more, or nothing.
        const int before = Coins();
        AfterWin::Begin();
        Play(2);
        // Both taps are accepted by the window, yet a single request may come of them.
        for (int tap = 0; tap < 2; ++tap)
            ASSERT_TRUE(Press(UINameConst::UIGameNormalReward, "Root/ButtonDouble"));
        ASSERT_EQ(videos.asked.size(), 1u);
        ASSERT_TRUE(Press(UINameConst::UIGameNormalReward, "Root/ButtonPlay"));
        Play(1);
        // The answer comes when the player has already left the window; a watched video is still
        // paid.
        videos.asked[0](isWatched);
        EXPECT_EQ(Coins() - before, isWatched ? Level().Winnings().Coins() : 0);
        // Makes asked[0] the request of the next round.
        videos.asked.clear();
    }
}

// Whoever waits for it sees it, and takes both home.
TEST_F(LevelEndTest, ADoubledRewardGoesHomeWithHim) {
    Videos videos;
    for (const bool hasChest : {false, true}) {
        SCOPED_TRACE(hasChest ? "with a chest" : "coins alone");
        const char* window = hasChest ? UINameConst::UIGameOpenBox : UINameConst::UIGameNormalReward;
        Enter(10001);
        ASSERT_TRUE(Comes(CanPlay));
        if (hasChest) Level().CurLevelChest = LevelChestData{.id = 1, .type = LevelChestType::RandomChest};
        const int before = Coins();
        Level().GameVictory();
        const int won = Level().Winnings().Coins();
        // The button for the video is there once the chest has been opened by a tap.
        if (hasChest) ASSERT_TRUE(Press(window, ""));
        ASSERT_TRUE(Press(window, "Root/ButtonDouble"));
        videos.asked.back()(true);
        // Here the coins were read before the victory, so the win and its double both count: 30
        // won would make 60 more.
        EXPECT_EQ(Coins(), before + 2 * won);
        Play(1);
        EXPECT_FALSE(Shown(window)->Owner().Find("Root/ButtonDouble")->IsActive());
        ASSERT_TRUE(Press(window, ""));
        // A reference, so it follows the trip that is set later. It is empty until the way home
        // begins, hence the check before its coins are read.
        const auto& trip = ClientMgr::Instance().WorldParm;
        EXPECT_TRUE(Comes([&] { return trip && trip->UnPlayedRewardCoins == 2 * won; }));
        ASSERT_TRUE(Comes(IsAtHome));
    }
}

// A finger is on its way there while the video's button comes.
TEST_F(LevelEndTest, TheWayToTheNextLevelStaysWhereItIs) {
    const Videos videos;
    for (const char* path : {UINameConst::UIGameNormalReward, UINameConst::UIGameOpenBox}) {
        // Compares pointers, which is enough because the loop runs over the very same constants.
        Win(path == UINameConst::UIGameOpenBox);
        AfterWin::Begin();
        ASSERT_TRUE(Comes([&] { return Shown(path); }));
        if (path == UINameConst::UIGameOpenBox) ASSERT_TRUE(Press(path, ""));
        const SceneObject& window = Shown(path)->Owner();
        const SceneObject *next = window.Find("Root/ButtonPlay"), *video = window.Find("Root/ButtonDouble");
        ASSERT_TRUE(Comes([&] { return next->IsActive(); }));
        // Has to be read before the video's button appears, as that is what could push this one
        // aside. The half second below leaves time for such a move to show.
        const float place = next->LocalPosition().x;
        ASSERT_TRUE(Comes([&] { return video->IsActive(); }));
        Play(0.5f);
        EXPECT_EQ(next->LocalPosition().x, place) << path;
        UIManager::Instance().CloseAllWindows();
    }
}

// What is in it is his when he has watched, also when its window has gone by then.
TEST_F(LevelEndTest, ABoxOpensForAVideo) {
    const struct {
        const char* when;
        bool isWatched, hasWindow;
    } cases[] = {{"he sees it open", true, true},
                 {"the video fails", false, true},
                 {"the window has gone", true, false}};
    constexpr const char* cells = "Root/Box/UIVisitGetBox/VisitReawrdContentGroup/RewardGroup";
    // A reference into the saved record. A box sets it above 0 and so keeps further boxes away;
    // the loop puts it back to 0, or the next case would get none.
    auto& rest = StorageManager::Instance().GetStorage<StorageMain>()->AdData.LevelWinRVCDRound;
    Videos videos;
    videos.hasBox = true;
    for (const auto& [when, isWatched, hasWindow] : cases) {
        SCOPED_TRACE(when);
        Win();
        const int before = Coins();
        AfterWin::Begin();
        ASSERT_TRUE(Press(UINameConst::UILevelWinRVBox, "Root/ButtonPlayOn"));
        UIManager::Instance().Back();  // He can't leave it before its answer.
        // Closes the box from outside, where the player's own Back had no effect, so that the
        // answer finds no window.
        if (!hasWindow) UIManager::Instance().CloseAllWindows();
        videos.asked.back()(isWatched);
        EXPECT_EQ(Coins() > before, isWatched);
        // Holds for a failed video too: the pause between boxes begins with the offer and not with
        // the reward.
        EXPECT_GT(rest, 0) << "there is none in the next levels";
        rest = 0;
        // Without its own window the content is shown in UIGetReward; with it, nothing else may
        // come up.
        EXPECT_EQ(Shown(UINameConst::UIGetReward) != nullptr, !hasWindow);
        if (!hasWindow) continue;
        if (isWatched) {
            Play(3);
            EXPECT_EQ(Shown(UINameConst::UILevelWinRVBox)->Owner().Find(cells)->ChildCount(), 1 + 2);
            ASSERT_TRUE(Press(UINameConst::UILevelWinRVBox, ""));
        }
        ASSERT_TRUE(Press(UINameConst::UIGameNormalReward, "Root/ButtonPlay"));
        Play(1);
    }
    Win();
    AfterWin::Begin();
    ASSERT_TRUE(Comes([] { return Shown(UINameConst::UILevelWinRVBox) != nullptr; }));
    // Before a video is asked for, Back does count, and leads on to the coins.
    UIManager::Instance().Back();  // No, thanks.
    EXPECT_TRUE(Press(UINameConst::UIGameNormalReward, "Root/ButtonPlay"));
}

// With exactly enough diamonds, and with one less: then he is told so, and asked no more.
TEST_F(LevelEndTest, APriceAndItsGoodsComeTogether) {
    const struct {
        const char* window;
        const char* button;
        int price;
        // Looks at the goods themselves: a revive that is counted for the level, or full energy.
        std::function<bool()> isBought;
    } cases[] = {{UINameConst::UIResurrect, "Root/UI/ButtonResurgence", 10,
                  [] { return Level().LevelRuntime().ResurrectTimes == 1; }},
                 {"Tile/UIGameGetResurgenceProps", "Root/UI/ButtonBuy", 10,
                  [] { return Level().LevelRuntime().ResurrectTimes == 1; }},
                 {UINameConst::UIRetry, "Root/UI/DontHaveEnergyGroup/ButtonGroup/ButtonPlayOn", 20,
                  [] { return EnergyModel::Instance().IsEnergyFull(); }}};
    // Without an item to revive, diamonds are the one way to pay.
    UserData::Instance().SetRes(ResourceId::RESOURCE_ITEM_REVIVE_ID, 0);
    for (const auto& [window, button, price, isBought] : cases) {
        for (const int missing : {0, 1}) {
            SCOPED_TRACE(testing::Message() << window << " without " << missing);
            // Begins anew for each try, so a revive bought in the round before isn't counted
            // again.
            Begin();
            EnergyModel::Instance().SetEnergy(0);
            // For a price of 10 he has 10 and ends with 0, or has 9, gets nothing and keeps his 9.
            DiamondModel::Instance().SetDiamondNumber(price - missing);
            LevelWindow::OpenThen(window, {});
            ASSERT_TRUE(Press(window, button));
            EXPECT_EQ(isBought(), missing == 0);
            EXPECT_EQ(DiamondModel::Instance().DiamondNumber(), missing == 0 ? 0 : price - 1);
            if (missing == 0) continue;
            // There is no Store in this test, so a message tells him that he has too few. Its
            // button leads to UIRetry and not back to the offer.
            ASSERT_TRUE(Press(UINameConst::UIMsgBox, "GeneralPopupContent/ButtonGroup/ButtonOK"));
            EXPECT_TRUE(Comes([] { return Shown(UINameConst::UIRetry); }));
            UIManager::Instance().CloseAllWindows();
        }
    }
}

// Nobody pays for energy that has come while he thought about it.
TEST_F(LevelEndTest, EnergyThatComesMeanwhileIsEnoughForAnotherTry) {
    Begin();
    EnergyModel::Instance().SetEnergy(0);
    LevelWindow::OpenThen(UINameConst::UIRetry, {});
    const auto canRetry = [] {
        return Shown(UINameConst::UIRetry)->Owner().Find("Root/UI/ButtonRetry")->IsActive();
    };
    EXPECT_FALSE(canRetry());
    // The window is open already, so it has to notice the new energy by itself and bring up the
    // button.
    EnergyModel::Instance().SetEnergy(1);
    EXPECT_TRUE(Comes(canRetry));
}

// Nobody has to look at an offer that he can't take; a heart is enough for one.
TEST_F(LevelEndTest, OnlyWhoeverCanPayIsOfferedASecondChance) {
    // One less than the 10 that a revive costs, so just an item can pay for it.
    DiamondModel::Instance().SetDiamondNumber(9);
    for (const int hearts : {0, 1}) {
        Enter(10001);
        ASSERT_TRUE(Comes(IsPlaying));
        UserData::Instance().SetRes(ResourceId::RESOURCE_ITEM_REVIVE_ID, hearts);
        SecondChance::OfferRevive();
        ASSERT_TRUE(Comes([&] { return Shown(hearts ? UINameConst::UIResurrect : UINameConst::UIRetry); }));
        // Without an offer the level is over at once; with one it stays open until he has decided.
        EXPECT_EQ(Level().IsOver(), hearts == 0);
        ASSERT_TRUE(hearts ? Press(UINameConst::UIResurrect, "Root/UI/ButtonResurgence")
                           : Press(UINameConst::UIRetry, "Root/UI/ButtonClose"));
        Play(3);
        // 0 both times: either there was none, or the single one was spent on going on.
        EXPECT_EQ(UserData::Instance().GetRes(ResourceId::RESOURCE_ITEM_REVIVE_ID), 0);
        EXPECT_EQ(Place(), hearts ? "TileGame TileGameScene" : "Home DecorationStart");
    }
}

// There is no other try at it: the event says what comes next.
TEST_F(LevelEndTest, WhoeverGivesUpAnEventsLevelComesHome) {
    // A full row and a clock that has run out. After either one he comes home without a single
    // tap, so UIRetry can't have stood in the way.
    for (const auto giveUp : {SecondChance::GiveUpRow, SecondChance::GiveUpTime}) {
        Enter(10001);
        ASSERT_TRUE(Comes(IsPlaying));
        Level().LevelActivityType = ActivityType::SummerBeach;
        giveUp();
        EXPECT_TRUE(Comes(IsAtHome));
    }
}

// The player had given up on his video, and then it came. Whoever has chosen another way stays on that.
TEST_F(LevelEndTest, AVideoThatComesAfterAllIsHisSecondChance) {
    for (const bool hasLeft : {false, true}) {
        const Videos videos;
        Begin();
        LevelWindow::OpenThen(UINameConst::UIResurrect, {});
        ASSERT_TRUE(Press(UINameConst::UIResurrect, "Root/UI/ButtonGroup/ButtonWatch"));
        // The same request is answered twice: first with a failure, then, a second later, with
        // success.
        videos.asked.at(0)(false);
        if (hasLeft) UIManager::Instance().CloseAllWindows();
        Play(1);
        videos.asked.at(0)(true);
        Play(1);
        // With the question still open the late video revives him. Where it had been closed, the
        // level stays as it was.
        EXPECT_EQ(Level().LevelRuntime().ResurrectTimes, hasLeft ? 0 : 1);
        EXPECT_FALSE(Shown(UINameConst::UIResurrect));
    }
}

// He taps on "Free" again, and must not pay for it.
TEST_F(LevelEndTest, NoPriceComesUpWhereAVideoWasFree) {
    constexpr const char *group = "Root/UI/ButtonGroup", *energy = "Root/UI/DontHaveEnergyGroup/ButtonGroup";
    const struct {
        const char* window;
        std::string buttons;
        const char* price;
    } cases[] = {{UINameConst::UIResurrect, group, "/ButtonResurgence"},
                 {UINameConst::UIRetry, energy, "/ButtonPlayOn"},
                 {UINameConst::UIFREEPROPS, group, "/ButtonPlayOn"}};
    DiamondModel::Instance().SetDiamondNumber(100);
    for (const auto& [path, buttons, price] : cases) {
        SCOPED_TRACE(path);
        Videos videos;
        Begin();
        EnergyModel::Instance().SetEnergy(0);
        UIWindow* window =
            UIManager::Instance().OpenWindow(path, {*MainDataConfigManager::Instance().GetBoost(2)});
        ASSERT_TRUE(window);
        Play(1);
        const SceneObject* free = window->Owner().Find(buttons + "/ButtonWatch");
        // Taken while the free button can be seen. The second tap goes to the same place, whatever
        // is there by then.
        const Vec2 place = *Touch::PlaceOn(*free);
        const Vec3 before = window->Owner().Find(buttons + price)->Position();
        Tap(place);
        ASSERT_EQ(videos.asked.size(), 1u);
        // Set before the answer, so that the failed request finds no other video and the free
        // button has to go.
        videos.isReady = false;
        videos.asked[0](false);
        Play(1);
        Tap(place);
        Play(1);
        // 100 would be enough for a price, so an unwanted purchase would show here. The price must
        // not have moved under his finger either.
        EXPECT_EQ(DiamondModel::Instance().DiamondNumber(), 100);
        EXPECT_EQ(window->Owner().Find(buttons + price)->Position(), before);
        EXPECT_FALSE(free->IsActive());
        // The button has to come back by itself as soon as there is a video again, in the window
        // that is still open.
        videos.isReady = true;
        EXPECT_TRUE(Comes([&] { return free->IsActive(); }));
        UIManager::Instance().CloseAllWindows();
    }
}

// Somebody without diamonds, where there is a store. Once he has said no in it, two more taps are the most
// that lead to another try, whichever window he has come to.
TEST_F(LevelEndTest, WhoeverDoesntPayIsntLedInACircle) {
    using Tap = std::pair<const char*, const char*>;
    const char* close = "Root/UI/ButtonClose";
    // The button to play on has two paths: it sits in a group of its own when a video is offered
    // beside it.
    const Tap playOn{UINameConst::UIResurrect, "Root/UI/ButtonResurgence"},
        playOnOrWatch{UINameConst::UIResurrect, "Root/UI/ButtonGroup/ButtonResurgence"},
        moreTime{UINameConst::UITimeUp, "Root/UI/ButtonPlayOn"}, noOffer{"Shop/UIGift6", "Root/CloseButton"},
        noShop{UINameConst::GameShopPanel, "Root/ButtonClose"}, noRevive{UINameConst::UIResurrect, close},
        noTime{UINameConst::UITimeUp, close};
    // The order of the rows matters. The second one meets the first-time offer, and after that the
    // same tap leads to the shop in the third.
    const struct {
        const char* when;
        void (*offer)();
        int diamonds;
        bool hasVideo;
        std::vector<Tap> taps;
    } cases[] = {
        {"he just leaves", SecondChance::OfferRevive, 0, false, {noRevive, noRevive}},
        {"the first time there is an offer", SecondChance::OfferRevive, 0, false, {playOn, noOffer}},
        {"then the shop", SecondChance::OfferRevive, 0, false, {playOn, noShop}},
        {"a video is left to him", SecondChance::OfferRevive, 0, true, {playOnOrWatch, noShop, noRevive}},
        {"he keeps his diamonds", SecondChance::OfferRevive, 10, false, {noRevive, noRevive}},
        {"time is up", SecondChance::OfferTime, 0, false, {moreTime, noShop}},
        {"he has had enough", SecondChance::OfferTime, 0, false, {noTime, noTime}}};
    const Store store;
    Videos videos;
    UserData::Instance().SetRes(ResourceId::RESOURCE_ITEM_REVIVE_ID, 0);
    for (const auto& [when, offer, diamonds, hasVideo, taps] : cases) {
        SCOPED_TRACE(when);
        DiamondModel::Instance().SetDiamondNumber(diamonds);
        videos.isReady = hasVideo;
        Enter(10001);
        ASSERT_TRUE(Comes(IsPlaying));
        // Set after the level has begun to play and before the offer, which has to take the chest
        // into account.
        Level().CurLevelChest = LevelChestData{.id = 1, .type = LevelChestType::RandomChest};
        offer();
        for (const auto& [window, button] : taps) {
            // The level may end with the last tap and not before, for until then he could still go
            // on.
            EXPECT_FALSE(Level().IsOver());
            ASSERT_TRUE(Press(window, button)) << window;
        }
        EXPECT_TRUE(Comes([] { return Shown(UINameConst::UIRetry); }));
        EXPECT_TRUE(Level().IsOver());
        // Brings him home, so that the next case can enter its level from there.
        ASSERT_TRUE(Press(UINameConst::UIRetry, close));
        ASSERT_TRUE(Comes(IsAtHome));
    }
}

// An offer for whoever loses for the first time. With what it brings he can go on, and is asked once more.
TEST_F(LevelEndTest, AFirstOfferLeadsBackToTheQuestion) {
    std::string table = *Resources::Read(PathManager::IapDataConfigPath, ResourceKind::Table);
    const std::string usual = R"("openType":[8])", firstLoss = R"("openType":[2])";
    // Replaces the first match. If the table has no such text, find gives npos and replace throws,
    // so the test stops right here.
    table.replace(table.find(usual), usual.size(), firstLoss);
    files[PathManager::IapDataConfigPath] = table;
    // The changed table counts after it has been read again, so this has to come before the loss.
    IapDataConfigManager::Instance().InitConfigs();
    Store store;
    DiamondModel::Instance().SetDiamondNumber(0);
    UserData::Instance().SetRes(ResourceId::RESOURCE_ITEM_REVIVE_ID, 0);
    Enter(10001);
    ASSERT_TRUE(Comes(IsPlaying));
    SecondChance::OfferRevive();
    ASSERT_TRUE(Press(UINameConst::UIResurrect, "Root/UI/ButtonClose"));
    ASSERT_TRUE(Press("Shop/UIGift6", "Root/BuyButton"));
    // Answers the latest purchase by hand. The reward window that follows has to be closed before
    // the question returns.
    store.answer(true, store.asked.back());
    Play(3);
    ASSERT_TRUE(Press(UINameConst::UIGetReward, ""));
    // He began with neither diamonds nor items, so what he has just bought must pay for this.
    ASSERT_TRUE(Press(UINameConst::UIResurrect, "Root/UI/ButtonResurgence"));
    EXPECT_TRUE(Comes(CanPlay));
    EXPECT_EQ(Level().LevelRuntime().ResurrectTimes, 1);
}

// A damaged window is one error line, and the player comes home.
class DamagedWindowTest : public LevelEndTest, public testing::WithParamInterface<const char*> {};

TEST_P(DamagedWindowTest, CountsAsClosed) {
    const std::string path = GetParam();
    // A lone bracket can't be read as a window, which is the damage that each case needs.
    files["Prefabs/UI/" + path] = "{";
    // A window kept from an earlier load would hide the damage, so the cache goes before the level
    // is entered.
    Templates::ClearCache();
    Enter(10001);
    ASSERT_TRUE(Comes(IsPlaying));
    // UIRetry comes after a loss, the other two after a win.
    path == UINameConst::UIRetry ? SecondChance::GiveUpRow() : Level().GameVictory();
    // The damaged window is skipped, and the one after it still appears. Back then takes the usual
    // way on from there.
    if (path == UINameConst::UIGameSuccess) {
        ASSERT_TRUE(Comes([] { return Shown(UINameConst::UIGameNormalReward); }));
        Play(1);
        UIManager::Instance().Back();
    }
    EXPECT_TRUE(Comes(IsAtHome));
    Forgive(testing::HasSubstr(path));
}
INSTANTIATE_TEST_SUITE_P(Windows, DamagedWindowTest,
                         testing::Values(UINameConst::UIGameSuccess, UINameConst::UIGameNormalReward,
                                         UINameConst::UIRetry));

}  // namespace
