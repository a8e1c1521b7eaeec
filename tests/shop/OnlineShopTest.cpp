/*
 * Buys things in the running game, with a local server that confirms payments and a local store
 * that takes them, and reads what the windows tell the player. The fixture waits until he is at
 * home and logged in, and opens the shop; the helpers then tap the pack, answer notices and accept
 * rewards. A purchase goes from the store to the server's check and from there to the diamonds and
 * the reward window, and the tests disturb it on that way.
 */
#include <fstream>

#include "config/localization/LocalizationManager.h"
#include "engine/data/Preferences.h"
#include "engine/draw/Label.h"
#include "home/mainscreen/UIMainGroupController.h"
#include "network/account/AccountManager.h"
#include "plugins/SDK.h"
#include "shop/IapDataConfigManager.h"
#include "shop/PurchaseSubSystem.h"
#include "shop/iap/IAPManager.h"
#include "standins/LocalStore.h"
#include "storage/resources/DiamondModel.h"
#include "storage/resources/UserData.h"
#include "support/OnlineGame.h"
#include "ui/UIManager.h"
#include "ui/popups/NoticeController.h"

namespace {

// A player at home, with the store of trial and a server. He has opened the diamond shop, and buys 60 for
// 0.99.
class OnlineShopTest : public OnlineGameTest {
protected:
    OnlineShopTest() {
        std::ofstream(server->Folder() / "config/mails.json") << "{}";
        SDK::Instance().iapManager = std::make_unique<IAPManager>(std::make_unique<LocalStore>(
            server->Folder() / "store.json", [](const std::string&) { return 0.99; }));
        PurchaseSubSystem::Instance().Init();
        Preferences::Open(server->Folder() / "device");
        Preferences::SetInt("GDPR", 1);
        TapPlay();
        // Home, store and login come up at their own pace, and buying needs the three of them.
        EXPECT_TRUE(Comes([] {
            return UIMainGroupController::Instance() && SDK::Instance().iapManager->IsInitialized() &&
                   AccountManager::Instance().HasLogin();
        }));
        Play(2);
        PurchaseSubSystem::Instance().OpenShopPanel();
        Play(1);
    }
    // The manager belongs to a singleton and would outlast the test. Its store has a file in the
    // server's folder, so it goes here, before the base class's destructor runs.
    ~OnlineShopTest() override { SDK::Instance().iapManager.reset(); }

    static void TapPack() {
        Opened(UINameConst::GameShopPanel)
            ->SimulateButtonClick("Root/UI/Scroll View/Viewport/Content/ShopSmallItem/Button");
    }
    // What the game or the store says to him, once he has read it and tapped "yes", "OK" or "no".
    static std::string Answer(bool yes = true) {
        // A missing notice becomes a word of its own, so that a failed comparison shows at once
        // that no window came.
        if (!Comes(NoticeController::IsOpen)) return "nothing";
        Play(1);
        const std::string words = Opened(UINameConst::UINotice)->Owner().GetAt<Label>("Root/Text")->text;
        Opened(UINameConst::UINotice)
            ->SimulateButtonClick(yes ? "Root/ButtonObject/RetryButton" : "Root/ButtonObject/MapButton");
        Play(1);
        return words;
    }
    static std::string Words(const std::string& key) {
        return LocalizationManager::Instance().GetLocalizedString("&key.UI_" + key);
    }
    // The store's price, as if it were already reduced by so many percent.
    static std::string PriceBefore(int discount) {
        const auto& pack = *IapDataConfigManager::Instance().GetPurchaseItem(
            IapDataConfigManager::Instance().GetAllShopItems().front().shopItemId);
        return PurchaseSubSystem::Instance().GetLocalizedPriceString(pack.product_id, discount);
    }
    static int Diamonds() { return DiamondModel::Instance().DiamondNumber(); }
    static bool SeesReward() {
        if (!Comes([] { return Opened(UINameConst::UIGetReward); })) return false;
        Play(3);
        Opened(UINameConst::UIGetReward)->SimulateButtonClick("");
        Play(1);
        return true;
    }
};

TEST_F(OnlineShopTest, APriceWasHigherBeforeItsDiscount) {
    EXPECT_EQ(PriceBefore(0), "$0.99");
    // 0.99 is what remains when half is taken off, so the price before was 0.99 / (1 - 0.5) =
    // 1.98.
    EXPECT_EQ(PriceBefore(50), "$1.98");
}

TEST_F(OnlineShopTest, HeHearsWhatHasBecomeOfHisPurchase) {
    const int before = Diamonds();
    TapPack();
    EXPECT_NE(Answer(false).find("$0.99"), std::string::npos);
    Play(1);
    EXPECT_FALSE(NoticeController::IsOpen()) << "he knows that he has said no";

    // In this mood the store refuses without asking first, so the first notice is already the
    // failure.
    LocalStore::behaviour.LocalStoreMood = StoreMood::Refuses;
    TapPack();
    EXPECT_EQ(Answer(), Words("purchase_failed"));
    LocalStore::behaviour.LocalStoreMood = StoreMood::Sells;

    // Status 500 leaves a payment that is made but not confirmed. The first Answer agrees to the
    // price, the second reads that the purchase is under way, and the diamonds stay as they were.
    server->Misbehave({.status = 500}, 4, "CVerifyPayment");
    TapPack();
    Answer();
    EXPECT_EQ(Answer(), Words("purchase_under_way"));
    EXPECT_EQ(Diamonds(), before);
    // The payment is still open, so this tap gets it confirmed instead of buying again: no
    // question comes, and he gains 60 diamonds, not 120.
    TapPack();
    EXPECT_TRUE(SeesReward()) << "it is paid, and he isn't asked again";
    EXPECT_EQ(Diamonds(), before + 60);

    PurchaseSubSystem::Instance().PurchaseItem("a pack of tomorrow", {});
    EXPECT_EQ(Answer(), Words("cannot_connect_to_google_play"));
}

TEST_F(OnlineShopTest, WhatComesAfterHeHasGivenUpIsShownToHimAtHome) {
    const int before = Diamonds();
    LocalStore::behaviour.LocalStoreMood = StoreMood::DeliversLater;
    IAPManager& store = *SDK::Instance().iapManager;
    TapPack();
    Answer();
    // Ends the game's wait for the store by hand. The purchase itself isn't given up, and the
    // notice says so.
    store.StopWaiting();
    EXPECT_EQ(Answer(), Words("purchase_under_way"));
    // Now the store delivers, by a direct call. The diamonds arrive while the shop is still open,
    // but the reward window waits until he closes the shop, and then comes once.
    store.ProcessPurchase(*store.GetProduct("com.tarnwick.rovanti.diamond1"));
    EXPECT_TRUE(Comes([&] { return Diamonds() == before + 60; }));
    EXPECT_FALSE(Opened(UINameConst::UIGetReward));
    Opened(UINameConst::GameShopPanel)->SimulateButtonClick("Root/ButtonClose");
    EXPECT_TRUE(SeesReward());
    Play(3);
    EXPECT_FALSE(Opened(UINameConst::UIGetReward));
}

TEST_F(OnlineShopTest, TheSettingsBringBackWhatLasts) {
    const auto restore = [] {
        UIManager::Instance().OpenWindow(UINameConst::Settings);
        Play(1);
        Opened(UINameConst::Settings)->SimulateButtonClick("Root/ButtonGroupTop/RestorePurchaseButton");
        return Answer();
    };
    EXPECT_EQ(restore(), Words("store_common_restore_purchase_notice1"));
    // Without the store's question the reward is the first window to come, so SeesReward needs no
    // Answer before it.
    LocalStore::behaviour.LocalStoreAsks = false;
    bool isPaid = false;
    PurchaseSubSystem::Instance().PurchaseItem("com.tarnwick.rovanti.offer2",
                                               [&](bool isDone, const std::string&) { isPaid = isDone; });
    EXPECT_TRUE(SeesReward());
    EXPECT_TRUE(isPaid);
    // Takes away what the purchase brought, to see it come back. The first restore meets the
    // status 500 and reports it; the second gets through and sets the resource to 1 again.
    UserData::Instance().SetRes(ResourceId::RemoveAd, 0);
    server->Misbehave({.status = 500}, 1, "CCheckSubPayments");
    EXPECT_EQ(restore(), Words("cannot_connect_to_google_play"));
    EXPECT_EQ(restore(), Words("store_common_restore_purchase_notice"));
    EXPECT_EQ(UserData::Instance().GetRes(ResourceId::RemoveAd), 1);
}

}  // namespace
