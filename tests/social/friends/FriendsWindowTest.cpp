#include "engine/data/Preferences.h"
#include "engine/draw/Label.h"
#include "game/mainscreen/UIMainGroupController.h"
#include "network/account/AccountManager.h"
#include "plugins/FacebookSDKPlugin.h"
#include "plugins/SDK.h"
#include "plugins/local/LocalSocialNetwork.h"
#include "social/friends/InviteBackgroundController.h"
#include "social/friends/UIFriendItem.h"
#include "storage/resources/EnergyModel.h"
#include "support/OnlineGame.h"
#include "ui/popups/NoticeController.h"

namespace {

constexpr const char* all = "Store/Image/LayoutButton/SendallButton";

// Mia at home. The server plays her friends.
class FriendsWindowTest : public OnlineGameTest {
protected:
    FriendsWindowTest() {
        SDK::Instance().socialNetwork = std::make_unique<LocalSocialNetwork>();
        plugin_ = std::make_unique<FacebookSDKPlugin>(*SDK::Instance().socialNetwork);
        SDK::Instance().loginService = plugin_.get();
        Preferences::Open(server->Folder() / "device");
        Preferences::SetInt("GDPR", 1);
        Preferences::SetText("LocalSocialNetwork", "mia");
        TapPlay();
        EXPECT_TRUE(IsAnswered([] { return UIMainGroupController::Instance(); }));
        bool isBound = false;
        AccountManager::Instance().BindFacebook([&](bool isDone) { isBound = isDone; });
        EXPECT_TRUE(IsAnswered([&] { return isBound; }));
    }
    ~FriendsWindowTest() override {
        SDK::Instance().loginService = nullptr;
        SDK::Instance().socialNetwork = nullptr;
    }

    static UIWindow* Window() {
        return UIManager::Instance().GetOpenedWindowByPath(UINameConst::InviteBackground);
    }
    // What the button for all offers; empty when there is nobody.
    static std::string Offer() {
        const SceneObject* button = Window()->Owner().Find(all);
        return button->IsActive() ? button->GetAt<Label>("Text")->text : "";
    }

private:
    std::unique_ptr<FacebookSDKPlugin> plugin_;
};

TEST_F(FriendsWindowTest, WhatWaitsComesFirst) {
    EnergyModel::Instance().SetEnergy(3);
    InviteBackgroundController::Open(InviteBackgroundController::Ask);
    ASSERT_TRUE(IsAnswered([] { return Offer() == "Take all"; }));
    Window()->SimulateButtonClick(all);
    EXPECT_TRUE(IsAnswered([] { return Offer() == "Ask all"; }));
    EXPECT_EQ(EnergyModel::Instance().EnergyNumber(), 4);
    Window()->SimulateButtonClick(all);
    EXPECT_TRUE(IsAnswered([] { return Offer() == "Take all"; })) << "they have helped";

    Window()->SimulateButtonClick("Store/Image/StorButton");
    EXPECT_EQ(Offer(), "Give to all");
    const auto gives = [] {  // First to who has asked, then to the others.
        if (!Offer().empty()) Window()->SimulateButtonClick(all);
        return Offer().empty();
    };
    EXPECT_TRUE(IsAnswered(gives));
    EXPECT_FALSE(NoticeController::IsOpen());
}

TEST_F(FriendsWindowTest, AServerThatHasGoneHoldsNobody) {
    InviteBackgroundController::Open(InviteBackgroundController::Send);
    ASSERT_TRUE(IsAnswered([] { return Offer() == "Give to all"; }));
    server.reset();
    Window()->SimulateButtonClick(all);
    EXPECT_TRUE(IsAnswered([] { return NoticeController::IsOpen(); }));
    EXPECT_EQ(Offer(), "Give to all") << "he can try again";
}

TEST(FriendNameTest, HasRoomInItsRow) {
    EXPECT_EQ(UIFriendItem::ShownName("Zoë"), "Zoë");
    EXPECT_EQ(UIFriendItem::ShownName("Maximiliane Alexandra"), "Maximiliane Alexandr…");
    EXPECT_EQ(UIFriendItem::ShownName("ああああああああああああああああああああい"),
              "ああああああああああああああああああああ…");
    EXPECT_EQ(UIFriendItem::ShownName("Mia"), "Mia");
}

}  // namespace
