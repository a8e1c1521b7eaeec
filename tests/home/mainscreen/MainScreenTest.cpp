/*
 * Taps the real buttons of the home's main screen and checks where they lead: to a level, a
 * window, a notice or a changed setting. The fixture brings the player home; the tests then click
 * by window and button path, let time pass, and read the window manager, the scene or the height
 * of the bottom group. That height tells whether the screen stands in its place, at 0, or has made
 * room for a window, at -260. A window has to be open before it is tapped, as the lookup is
 * dereferenced at once.
 */
#include <gmock/gmock.h>

#include "ads/AdDataConfigManager.h"
#include "config/tables/MainDataConfigManager.h"
#include "core/audio/AudioManager.h"
#include "engine/objects/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/UIRect.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "home/rooms/RoomManager.h"
#include "scenes/Main.h"
#include "scenes/SceneFsm.h"
#include "scenes/spare/StateLoading.h"
#include "scenes/spare/StateLogin.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageM3Game.h"
#include "storage/resources/UserData.h"
#include "support/Game.h"
#include "support/Videos.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/settings/SetModel.h"
#include "util/DebugSwitches.h"

namespace {

// The real screen, at home.
class MainScreenTest : public GameTest {
protected:
    MainScreenTest() { ComeHome(); }

    static void Tap(const char* window, const char* button) {
        UIManager::Instance().GetOpenedWindowByPath(window)->SimulateButtonClick(button);
    }
    // How far the play button's group stands above its hiding place.
    static float Height() {
        return UIMainGroupController::Instance()->Owner().Find("Root/Bottom")->Rectangle()->Anchored().y;
    }
    static bool IsInLevel() { return SceneFsm::Instance().GetCurrSceneType() == SceneType::TileGame; }
};

TEST_F(MainScreenTest, PlayLeadsToALevelOnceThePlayerHasArrived) {
    // The switch belongs to the class and not to this screen, so it must be turned on again before
    // the taps that should work.
    UIMainGroupController::ButtonClickEnable = false;
    Tap(UINameConst::UIMainGroup, "Root/Bottom/MsgUI/BtnNextGoToLevel");
    Play(2);
    EXPECT_FALSE(IsInLevel());
    UIMainGroupController::ButtonClickEnable = true;
    Tap(UINameConst::UIMainGroup, "Root/Bottom/MsgUI/BtnNextGoToLevel");
    EXPECT_TRUE(UIManager::Instance().GetOpenedWindowByPath(UINameConst::UINotice)) << "he has no sofa yet";
    UIManager::Instance().CloseWindow(UINameConst::UINotice, true);
    // Owning node 400101 is what lets the play button lead past the notice, which is why other
    // tests buy it before they tap.
    RoomManager::Instance().CurrentInRoom()->BuyNode(400101, {});
    Tap(UINameConst::UIMainGroup, "Root/Bottom/MsgUI/BtnNextGoToLevel");
    UIMainGroupController::PlayGame();  // A second tap changes nothing.
    EXPECT_TRUE(Comes(IsInLevel));
    Play(2);
    // In the level the screen is gone, and asking it to show itself must answer false instead of
    // reaching for an instance.
    EXPECT_FALSE(UIMainGroupController::Instance());
    EXPECT_FALSE(UIMainGroupController::TryAnimShow()) << "it belongs to the home";
}

TEST_F(MainScreenTest, WhoHasWonAllLevelsIsToldSoOnceAndPlaysOn) {
    RoomManager::Instance().CurrentInRoom()->BuyNode(400101, {});
    // A count equal to the limit is already enough for the window to come up instead of the level;
    // its button then leads on.
    StorageManager::Instance().GetStorage<StorageM3Game>()->PlayedLevelCount =
        MainDataConfigManager::Instance().GlobalConfig().Max_Level_Limit;
    Tap(UINameConst::UIMainGroup, "Root/Bottom/MsgUI/BtnNextGoToLevel");
    Play(1);
    EXPECT_FALSE(IsInLevel());
    Tap(UINameConst::UIComingSoon, "Root/OkButton");
    EXPECT_TRUE(Comes(IsInLevel));
}

TEST_F(MainScreenTest, MakesRoomForAWindowAndComesBack) {
    EXPECT_EQ(Height(), 0);
    Tap(UINameConst::UIMainGroup, "Root/RightButton/IntegrationUI/Set");
    Play(1);
    EXPECT_EQ(Height(), -260);
    // A refresh while the screen is away must not disturb its way back to 0.
    UIMainGroupController::RefreshUI();
    Tap(UINameConst::Settings, "Root/CloseButton");
    Play(1);
    EXPECT_EQ(Height(), 0);
}

TEST_F(MainScreenTest, StaysAwayUntilTheLastWindowHasGone) {
    auto& windows = UIManager::Instance();
    windows.OpenWindow(UINameConst::UIChoseRoom);
    // Closed without true, this window stays behind hidden. It must not count as open, or the
    // screen would still be away at the end.
    windows.CloseWindow(UINameConst::UIChoseRoom);  // It is hidden, and may come again.
    for (const char* path : {UINameConst::UIInventory, UINameConst::UINewTilePreview})
        windows.OpenWindow(path);
    Play(1);
    // One of the two windows is left, so the screen has to stay at -260.
    windows.CloseWindow(UINameConst::UINewTilePreview, true);
    Play(1);
    EXPECT_EQ(Height(), -260);
    windows.OpenHomeWindow(UINameConst::UIBuyEnergy);
    windows.CloseWindow(UINameConst::UIBuyEnergy, true);
    Play(1);
    EXPECT_EQ(Height(), -260) << "a question over a window";
    windows.CloseWindow(UINameConst::UIInventory, true);
    Play(1);
    EXPECT_EQ(Height(), 0);
}

// The pieces of a room are drawn for the room.
TEST_F(MainScreenTest, TheVideoShopsButtonShowsWhatTheTableHasForIt) {
    Videos videos;
    StorageManager::Instance().GetStorage<StorageM3Game>()->PlayedLevelCount = 100;
    // All rows get the same reward, so it doesn't matter which of them the button shows. The new
    // row is built before it is assigned, so the id is kept while fields not named here fall back
    // to their defaults.
    for (RVShopResDataJson& row : AdDataConfigManager::Instance().table.rvshopresource)
        row = {.id = row.id, .rewardType = 3, .rewardID = "400101_blue,1", .icon = "icon_energy"};
    Play(2);
    const SceneObject* button = UIMainGroupController::Instance()->Owner().Find(
        "Root/RightGroup/UIBg/Scroll View/Viewport/Content/ButtonRvShop");
    ASSERT_TRUE(button->IsActiveSelf());
    EXPECT_EQ(button->GetAt<Image>("HintTag/Icon")->sprite.Text(), "UICommonAtlas/icon_energy");
}

TEST_F(MainScreenTest, MakersMaySeeTheFriendsAgainAndAgain) {
    const auto isOpen = [](const char* path) { return UIManager::Instance().GetOpenedWindowByPath(path); };
    DebugSwitches::isFBVersion = true;
    // The second round proves that closing the window isn't remembered as having seen it.
    for (int time = 0; time < 2; ++time) {
        EXPECT_TRUE(Comes([&] { return isOpen(UINameConst::FBLoginFirst); })) << "he hasn't signed in";
        UIManager::Instance().CloseWindow(UINameConst::FBLoginFirst, true);
    }
}

// Its template is missing or damaged: one line in the log, and the player stays where he is.
TEST_F(MainScreenTest, ATapThatCannotOpenItsWindowChangesNothing) {
    RoomManager::Instance().CurrentInRoom()->BuyNode(400101, {});
    // Without energy the play button asks for the energy window instead of starting a level.
    UserData::Instance().SetRes(ResourceId::Energy, 0);
    const std::pair<std::string, const char*> taps[] = {
        {UINameConst::UIChoseRoom, "Root/Bottom/MsgUI/BtnRoomList"},
        {UINameConst::UIBuyEnergy, "Root/Bottom/MsgUI/BtnNextGoToLevel"},
    };
    for (const auto& [window, button] : taps) {
        // The lone brace makes a template that exists but can't be read. The cache has to be
        // cleared afterwards, or a copy read earlier could still open the window.
        files["Prefabs/UI/" + window] = "{";
        Templates::ClearCache();
        Tap(UINameConst::UIMainGroup, button);
        Play(1);
        EXPECT_THAT(Errors(),
                    testing::AllOf(testing::HasSubstr(window), testing::Not(testing::HasSubstr("\n"))));
        EXPECT_EQ(Height(), 0) << window;
        // A touch mask left behind would keep the player from tapping anything else.
        EXPECT_FALSE(UIManager::Instance().GetOpenedWindowByPath(UINameConst::UITouchMask)) << window;
    }
}

TEST_F(MainScreenTest, ItStaysAtHome) {
    Game& game = Main::Game();
    EXPECT_TRUE(game.IsInHome() && !game.IsInTileGame());
    game.ChangeState(&StateLogin::Instance(), false, {});
    Play(1);
    EXPECT_FALSE(UIMainGroupController::Instance());
    game.ChangeState(&StateLoading::Instance(), false, {});
    Play(1);
    // The state before is the one left last, so it is the login and no longer the home.
    EXPECT_EQ(game.GetPreviousState(), &StateLogin::Instance());
}

TEST_F(MainScreenTest, MusicAndSoundStayAsThePlayerWantsThem) {
    const auto heard = [] {
        const auto& audio = Velmora::AudioManager::Instance();
        // The manager answers whether each is closed; turned round, the pair reads as music heard,
        // sound heard.
        return std::pair{!audio.MusicClose(), !audio.SoundClose()};
    };
    EXPECT_EQ(heard(), std::pair(true, true));
    Tap(UINameConst::UIMainGroup, "Root/RightButton/IntegrationUI/Set");
    Tap(UINameConst::Settings, "Root/ButtonGroupBottom/MusicButton");
    EXPECT_EQ(heard(), std::pair(false, true));
    Tap(UINameConst::Settings, "Root/ButtonGroupBottom/SoundButton");
    EXPECT_EQ(heard(), std::pair(false, false));
    // Music is on again and sound stays off. This mixture differs from the start, where both are
    // on, so after End and Begin it can only come from what was saved.
    Tap(UINameConst::Settings, "Root/ButtonGroupBottom/MusicButton");
    Play(2);  // It is saved by then.
    End();
    Begin();
    ComeHome();
    EXPECT_EQ(heard(), std::pair(true, false));
}

}  // namespace
