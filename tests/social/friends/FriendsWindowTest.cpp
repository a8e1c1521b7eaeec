/*
 * Plays the window for friends in a whole game with a server, from the buttons a player taps to
 * what he then sees. GuestTest brings a guest home, with a social network of the test's own at
 * hand; FriendsWindowTest also signs him in as mia, so its tests start with friends. Steps that
 * need an answer wait with Comes, often until the one button for all shows the right words in
 * Offer. Some tests take away the server or the sign-in and check that he can go on.
 */
#include "engine/data/Preferences.h"
#include "engine/draw/Label.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "home/visit/StateInHome.h"
#include "network/account/AccountManager.h"
#include "social/friends/FBModel.h"
#include "social/friends/InviteBackgroundController.h"
#include "social/friends/UIFriendItem.h"
#include "storage/resources/EnergyModel.h"
#include "support/OnlineGame.h"
#include "support/OwnNetwork.h"
#include "ui/RedPointCenter.h"
#include "ui/UIManager.h"
#include "ui/popups/NoticeController.h"

namespace {

constexpr const char* all = "Store/Image/LayoutButton/SendallButton";

// A guest at home, who can sign in.
class GuestTest : public OnlineGameTest {
protected:
    // The preferences lie in the server's folder and are filled before TapPlay. network_ is a
    // member, so it already exists when this body runs.
    GuestTest() {
        Preferences::Open(server->Folder() / "device");
        Preferences::SetInt("GDPR", 1);
        TapPlay();
        EXPECT_TRUE(Comes([] { return UIMainGroupController::Instance(); }));
    }

private:
    OwnNetwork network_;
};

// Mia at home. The server plays her friends.
class FriendsWindowTest : public GuestTest {
protected:
    // With the name already set, BindFacebook comes through without a question that has to be
    // tapped away. The tests begin only when it is done.
    FriendsWindowTest() {
        Preferences::SetText("LocalSocialNetwork", "mia");
        bool isBound = false;
        AccountManager::Instance().BindFacebook([&](bool isDone) { isBound = isDone; });
        EXPECT_TRUE(Comes([&] { return isBound; }));
    }

    // Null while the window is closed.
    static UIWindow* Window() {
        return UIManager::Instance().GetOpenedWindowByPath(UINameConst::InviteBackground);
    }
    // What the button for all offers; empty when there is nobody.
    static std::string Offer() {
        // The window has to be open here. Where that isn't certain, a test asks Window() first.
        const SceneObject* button = Window()->Owner().Find(all);
        return button->IsActive() ? button->GetAt<Label>("Text")->text : "";
    }
};

// The button goes from taking to asking and back, as the friends answer his request with new
// gifts. The one gift that he takes lifts his energy from 3 to 4.
TEST_F(FriendsWindowTest, WhatWaitsComesFirst) {
    EnergyModel::Instance().SetEnergy(3);
    InviteBackgroundController::Open(InviteBackgroundController::Ask);
    ASSERT_TRUE(Comes([] { return Offer() == "Take all"; }));
    Window()->SimulateButtonClick(all);
    EXPECT_TRUE(Comes([] { return Offer() == "Ask all"; }));
    EXPECT_EQ(EnergyModel::Instance().EnergyNumber(), 4);
    Window()->SimulateButtonClick(all);
    EXPECT_TRUE(Comes([] { return Offer() == "Take all"; })) << "they have helped";

    // The other tab has its offer at once, without a wait. FBGifts(true) holds the friends'
    // wishes, FBGifts(false) the gifts that he can take.
    Window()->SimulateButtonClick("Store/Image/StorButton");
    EXPECT_EQ(Offer(), "Give to all");
    EXPECT_FALSE(FBModel::Instance().FBGifts(true).empty());
    Window()->SimulateButtonClick(all);
    EXPECT_TRUE(Comes([] { return Offer().empty(); })) << "also to those who haven't asked";
    EXPECT_FALSE(NoticeController::IsOpen());
}

// A gift waits that he has no room for. He can't take it, but ask for more.
TEST_F(FriendsWindowTest, WithFullEnergyHeCanStillAsk) {
    // At the maximum the gift stays in the list but no longer decides the offer. The red point,
    // too, follows only the friends' wishes here. Once energy drops to 1, the open window changes
    // its offer without being opened again.
    EnergyModel::Instance().SetEnergy(EnergyModel::Instance().MaxEnergy());
    InviteBackgroundController::Open(InviteBackgroundController::Ask);
    EXPECT_TRUE(Comes([] { return Offer() == "Ask all"; }));
    EXPECT_FALSE(FBModel::Instance().FBGifts(false).empty());
    const bool isWished = !FBModel::Instance().FBGifts(true).empty();
    EXPECT_EQ(RedPointCenter::Instance().Get("menu.mailbox.friend"), isWished);
    EnergyModel::Instance().SetEnergy(1);
    EXPECT_TRUE(Comes([] { return Offer() == "Take all"; }));
}

// ButtonAsk puts the window for friends in place of the one with the prices. Until it is there
// Window() is null, so it is checked before Offer.
TEST_F(FriendsWindowTest, WhoLacksEnergyFindsThemBesideItsPrice) {
    EnergyModel::Instance().SetEnergy(1);
    UIWindow* prices = UIManager::Instance().OpenWindow(UINameConst::UIBuyEnergy);
    Play(1);
    prices->SimulateButtonClick("Root/UI/ButtonAsk");
    EXPECT_TRUE(Comes([] { return Window() && Offer() == "Take all"; }));
    EXPECT_FALSE(UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIBuyEnergy));
}

// His sixty days are over, or he has changed his password meanwhile.
class ExpiredSignInTest : public FriendsWindowTest, public testing::WithParamInterface<SignInMood> {};

TEST_P(ExpiredSignInTest, KeepsHisFriendsAndLetsHimSignInAgain) {
    const char* login = "Store/Image/LayoutButton/LoginButton";
    const auto asksHim = [login] { return Window()->Owner().Find(login)->IsActive(); };
    InviteBackgroundController::Open(InviteBackgroundController::Send);
    ASSERT_TRUE(Comes([] { return Offer() == "Give to all"; }));
    const std::size_t friends = FBModel::Instance().FBFriends().size();
    // The mood changes only after the first list has come, so that there are friends he could
    // lose. For Asks the stored day is set back as well.
    LocalSocialNetwork::mood = GetParam();
    if (GetParam() == SignInMood::Asks) Preferences::SetInt("LocalSocialNetworkDay", 1);
    Play(11);
    Window()->SimulateButtonClick("Store/Image/DiamondButton");
    ASSERT_TRUE(Comes(asksHim));
    EXPECT_EQ(FBModel::Instance().FBFriends().size(), friends);
    // Only the changed password leaves a mark in the preferences: 1 for HasNewPassword, 0 for
    // Asks, as the bool is compared as a number.
    const bool isRefused = GetParam() == SignInMood::HasNewPassword;
    EXPECT_EQ(Preferences::GetInt("FBAccessTokenReauth"), isRefused) << "the title asks him, too";

    Window()->SimulateButtonClick(login);
    // Signing in again has to hide the login button, bring an offer back and clear the mark, all
    // in the same window.
    ASSERT_TRUE(Press(OwnNetwork::question, OwnNetwork::fox));
    EXPECT_TRUE(Comes([&] { return !asksHim() && !Offer().empty(); }));
    EXPECT_EQ(Preferences::GetInt("FBAccessTokenReauth"), 0);
}
INSTANTIATE_TEST_SUITE_P(Reasons, ExpiredSignInTest,
                         testing::Values(SignInMood::Asks, SignInMood::HasNewPassword));

TEST_F(FriendsWindowTest, AServerThatHasGoneHoldsNobody) {
    InviteBackgroundController::Open(InviteBackgroundController::Send);
    ASSERT_TRUE(Comes([] { return Offer() == "Give to all"; }));
    server.reset();
    Window()->SimulateButtonClick(all);
    EXPECT_TRUE(Comes([] { return NoticeController::IsOpen(); }));
    EXPECT_EQ(Offer(), "Give to all") << "he can try again";
}

// He is asked to sign in, taps that and chooses his face. The server goes after so many of these steps.
class SignInQuestionTest : public GuestTest, public testing::WithParamInterface<int> {};

// Range(0, 3) gives 0, 1 and 2. With 0 the server is gone before the first tap, with 1 between the
// two taps, with 2 after both.
TEST_P(SignInQuestionTest, EndsAlsoWithoutAServer) {
    const std::pair<const char*, const char*> taps[] = {
        {UINameConst::FBLoginFirst, "FBLoginFirst/FirstButton"}, {OwnNetwork::question, OwnNetwork::fox}};
    InviteBackgroundController::Open(InviteBackgroundController::Send);
    int step = 0;
    for (const auto& [window, button] : taps) {
        // The step is compared before it is counted up, so 0 belongs to the first tap.
        if (step++ == GetParam()) server.reset();
        ASSERT_TRUE(Press(window, button));
    }
    // The server is still there only for 2; otherwise the pointer is empty already and this
    // changes nothing.
    server.reset();
    ASSERT_TRUE(Comes([] { return NoticeController::IsOpen(); }));
    EXPECT_FALSE(UIManager::Instance().GetOpenedWindowByPath(UINameConst::UIWaiting));
    // Two steps back have to be enough, so no other window may be left open above the home.
    for (int times = 0; times < 2; ++times) {
        EXPECT_TRUE(UIManager::Instance().Back()) << "out of the notice, and out of the question";
        Play(1);
    }
    EXPECT_TRUE(StateInHome::Instance().MayPopUp()) << "he is at home again";
}
INSTANTIATE_TEST_SUITE_P(Moments, SignInQuestionTest, testing::Range(0, 3));

// Twenty characters fit; a longer name keeps its first twenty and gets an ellipsis. "Maximiliane
// Alexandra" has 21 and loses one. Characters count, not bytes: each of the Japanese ones takes
// three bytes in UTF-8, so a limit of twenty bytes would cut within the seventh.
TEST(FriendNameTest, HasRoomInItsRow) {
    EXPECT_EQ(UIFriendItem::ShownName("Zoë"), "Zoë");
    EXPECT_EQ(UIFriendItem::ShownName("Maximiliane Alexandra"), "Maximiliane Alexandr…");
    EXPECT_EQ(UIFriendItem::ShownName("ああああああああああああああああああああい"),
              "ああああああああああああああああああああ…");
    EXPECT_EQ(UIFriendItem::ShownName("Mia"), "Mia");
}

}  // namespace
