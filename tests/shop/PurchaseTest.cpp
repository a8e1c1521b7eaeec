/*
 * Plays purchases from the tap to the diamonds, against a store and a server that are told to fail
 * in chosen ways. The fixture writes the product tables, starts the game on a store kept in a
 * file, and counts what the player owns. A purchase is paid in the store, verified by the server,
 * given to the player, and then ended with both. Until that end it stays open in the store's file,
 * in the book of payments in the preferences, or in both, which is how it outlives a restart. So
 * most tests break one step, start again with Begin, let ComeHome finish the rest, and compare
 * diamonds. The last tests need no game: they check how two books merge and how prices are
 * written.
 */
#include <gmock/gmock.h>
#include <sys/resource.h>

#include <csignal>
#include <filesystem>

#include "ads/AdSubSystem.h"
#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "engine/data/Preferences.h"
#include "network/account/AccountManager.h"
#include "plugins/SDK.h"
#include "protocol/error_code.pb.h"
#include "protocol/payment.pb.h"
#include "shop/IapDataConfigManager.h"
#include "shop/PurchaseSubSystem.h"
#include "shop/iap/IAPManager.h"
#include "shop/iap/IAPUtils.h"
#include "shop/packs/PackGroupSubSystem.h"
#include "standins/LocalSocialNetwork.h"
#include "standins/LocalStore.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/DiamondModel.h"
#include "storage/resources/UserData.h"
#include "support/Global.h"
#include "support/Server.h"
#include "util/Utils.h"

namespace {

using namespace QuorraKit::Network::API::Protocol;
using testing::Each;
using testing::HasSubstr;
using testing::Not;

// One that may be closed at first, and may not hear that a purchase is over.
class MoodyStore : public LocalStore {
public:
    using LocalStore::LocalStore;
    // A closed store answers at once through the listener and never passes the products on, so
    // nothing can be bought from this object until Initialize is called again with isClosed off.
    void Initialize(const std::vector<Definition>& products, IAPStoreListener& listener) override {
        if (isClosed) return listener.OnInitializeFailed(StoreInitFailure::PurchasingUnavailable, "closed");
        LocalStore::Initialize(products, listener);
    }
    // A deaf store swallows the confirmation: the purchase stays open in its list although the
    // game has finished with it.
    void ConfirmPendingPurchase(const StoreProduct& purchase) override {
        if (!isDeaf) LocalStore::ConfirmPendingPurchase(purchase);
    }

    // Static, because Begin makes a new store and initializes it before a test could reach the
    // object. It outlives the store and the test, so whoever sets it has to clear it again.
    static inline bool isClosed = false;
    // Belongs to one store object, so the next Begin brings a store that hears again.
    bool isDeaf = false;
};

// A player with a store and a server, who buys 60 diamonds for 0.99.
class PurchaseTest : public ServerTest {
protected:
    // The tables have to be there before the game starts, as Begin builds the shop and the manager
    // on what Sell has written.
    PurchaseTest() {
        Sell("gems");
        Begin();
    }
    // The manager lives in a singleton and would outlast the fixture. This body runs before the
    // members are destroyed, so it is gone while the shop and the purse still exist. The store
    // goes with it.
    ~PurchaseTest() override { SDK::Instance().iapManager.reset(); }

    // What can be bought from now on: diamonds under this name, two other things, and more rows.
    static void Sell(const std::string& gems, const std::string& more = {}) {
        files["Settings/LocalStore"] = R"({"LocalStoreAsks": false})";
        files["ActivityConfig/activitydata"] = "{}";
        // Three kinds of product: a row without purchaseType can be bought again and again, 1 is
        // bought for good, 2 is a subscription. The club has no bundle, so it brings no goods. The
        // text in more is put right behind the last row and therefore has to start with a comma.
        files["Configs/Home/iapdata"] = R"({"all": [{"id": 1, "price": 0.99, "bundleItemList": [101],
                                    "bundleItemCountList": [60], "product_id": ")" +
                                        gems + R"("},
                                   {"id": 2, "product_id": "no_ads", "price": 3, "purchaseType": 1,
                                    "bundleItemList": [700], "bundleItemCountList": [1]},
                                   {"id": 3, "product_id": "club", "price": 5, "purchaseType": 2})" +
                                        more + "]}";
        // Only the tables are read anew here. A running game takes them over when the test calls
        // shop.Init() or Begin() afterwards.
        IapDataConfigManager::Instance().InitConfigs();
    }

    // Starts the game, also after a kill: nobody has said goodbye.
    void Begin() {
        // The old manager and its store go before anything is restarted, so no late answer of
        // theirs reaches the new game.
        SDK::Instance().iapManager.reset();
        Restart();
        // It is the same file at each start, so purchases that were open before are still open
        // now. Every product costs 0.99 in this store, whatever the table says.
        auto own =
            std::make_unique<MoodyStore>(folder / "store.json", [](const std::string&) { return 0.99; });
        // The manager takes the ownership in the next line, so this plain pointer is valid only
        // until the next Begin or the destructor.
        store = own.get();
        SDK::Instance().iapManager = std::make_unique<IAPManager>(std::move(own));
        shop.Init();
        AccountManager::Instance().Login([](bool) {});
        // An open store must become initialized. A closed one must not, which is true from the
        // start, so then only the login is waited for.
        ASSERT_TRUE(Comes([] {
            return Iap().IsInitialized() != MoodyStore::isClosed && AccountManager::Instance().HasLogin();
        }));
    }
    // The home looks for news, and whatever is open comes to its end.
    void ComeHome() {
        shop.CheckUnfulfilledPayments();
        // The result is left unchecked, because in some tests a payment has to stay open, and then
        // the wait simply runs out.
        Comes([this] { return IsOver(); }, 2);
    }
    // Both sides have to agree. A deaf store keeps a purchase open while the book is empty, and a
    // lost CFulfillPayment leaves an entry in the book after the store has closed its own. It is
    // also true before anything is bought, so tests wait for the answer or for a purchase as well.
    bool IsOver() const {
        return std::ranges::none_of(store->Purchases(), &LocalStore::Purchase::isOpen) && IsBookEmpty();
    }
    // Looks at what is stored, not at what the manager remembers. A key that is missing counts as
    // empty, like a stored "{}".
    static bool IsBookEmpty() {
        return Utils::ReadFromLocal(PaymentBook::UNFULFILLED_PAYMENTS_KEY, "{}") == "{}";
    }
    // Returns before the purchase is over. The answer is appended to heard, not assigned, so a
    // callback that is called twice gives "yesyes" and fails the comparison.
    void Buy(const std::string& product = "gems", const std::string& delivery = "") {
        heard.clear();
        Iap().PurchaseProduct(
            product,
            [this](bool isPaid, const std::string&, const Delivery&, StoreFailureReason reason) {
                heard += isPaid ? "yes" : std::string(NameOf(reason));
            },
            "", delivery);
    }
    static IAPManager& Iap() { return *SDK::Instance().iapManager; }
    static int Diamonds() { return DiamondModel::Instance().DiamondNumber(); }

    // Buys it, and says how that has ended.
    std::string Bought(const std::string& product = "gems", const std::string& delivery = "") {
        // The answer comes before the end: the store and the book may still hold the purchase when
        // this returns, hence the separate waits for IsOver. If no answer comes in time, the
        // result is "".
        Buy(product, delivery);
        Comes([this] { return !heard.empty(); });
        return heard;
    }

    // So much game time, of which a single frame brings a tenth of a second at most.
    static void Wait(int seconds) {
        // Wait(6) therefore makes 60 frames.
        for (int i = 0; i < 10 * seconds; ++i) Frame(0.1);
    }
    // Whether the server is asked this, from now on or since the last call.
    bool IsAsked(const std::string& request) {
        // Each call of Requests() hands out only what is new, so the flag has to remember a hit
        // from an earlier look. Other requests seen on the way are used up too, and a later call
        // won't find them.
        bool isAsked = false;
        return Comes([&] { return isAsked |= std::ranges::count(server.Requests(), request) > 0; });
    }

    Global<PurchaseSubSystem> shop;
    MoodyStore* store = nullptr;
    std::string heard;

private:
    // No test names these three. As members they exist before the constructor calls Begin, and
    // still do when the destructor drops the manager.
    Global<UserData> purse_;
    Global<AdSubSystem> ads_;
    Global<PackGroupSubSystem> offers_;
};

// Each case breaks one step, looks at the answer and the diamonds, restarts, looks again, and then
// buys once more. The last purchase shows that nothing of the trouble stands in the way of the
// next one.
TEST_F(PurchaseTest, WhatIsPaidArrivesOnceWhateverGoesWrong) {
    using Mood = StoreMood;
    // The server can stay mute, answer with a code of its own, or fail as a whole. The game has to
    // tell these apart: only the refusal ends a payment for good, the others leave it to be tried
    // again.
    const GameServer::Fault silence{.isLost = true}, pending{.code = 68}, refusal{.code = 66},
        broken{.status = 500};
    // One fault is overcome by asking again, and the buyer hears "yes". Four in a row are enough
    // to make him hear a failure. They are used up then, so the next start gets a proper verdict
    // and the diamonds arrive later: 0 now, 60 afterwards.
    const struct {
        const char* name;
        Mood mood;
        const char* request;  // That goes wrong,
        GameServer::Fault fault;
        int times;
        const char* heard;  // "" for a seller who had to give up.
        int now, later;     // Diamonds, at once and after the next start.
    } cases[] = {
        {"all is well", Mood::Sells, "", {}, 0, "yes", 60, 60},
        {"the store refuses", Mood::Refuses, "", {}, 0, "PaymentDeclined", 0, 0},
        {"nothing is prepared", Mood::Sells, "CPreparePayment", broken, 1, "ProductUnavailable", 0, 0},
        {"one verdict is lost", Mood::Sells, "CVerifyPayment", silence, 1, "yes", 60, 60},
        {"all verdicts are lost", Mood::Sells, "CVerifyPayment", silence, 4, "Unknown", 0, 60},
        {"the server is down", Mood::Sells, "CVerifyPayment", broken, 4, "Unknown", 0, 60},
        {"the bank thinks", Mood::Sells, "CVerifyPayment", pending, 4, "ExistingPurchasePending", 0, 60},
        {"the receipt is false", Mood::Sells, "CVerifyPayment", refusal, 1, "PaymentDeclined", 0, 0},
        {"the end is lost", Mood::Sells, "CFulfillPayment", silence, 1, "yes", 60, 60},
        {"the end isn't heard", Mood::Sells, "CFulfillPayment", broken, 1, "yes", 60, 60},
        {"two deliveries", Mood::DeliversTwice, "", {}, 0, "yes", 60, 60},
        {"a late delivery", Mood::DeliversLater, "", {}, 0, "", 0, 60},
        {"a silent store", Mood::IsSilent, "", {}, 0, "", 0, 0},
        {"a silent server", Mood::Sells, "CPreparePayment", {.delay = LocalServer::forEver}, 1, "", 0, 0}};
    for (const auto& test : cases) {
        SCOPED_TRACE(test.name);
        // The purse is shared by all the cases and keeps growing, so only differences mean
        // anything.
        const int before = Diamonds();
        if (test.times) server.Misbehave(test.fault, test.times, test.request);
        store->behaviour.LocalStoreMood = test.mood;
        Buy();
        // Where silence is expected there is nothing to wait for, so a short limit does. The other
        // cases leave early, as soon as they have heard something.
        Comes([this] { return !heard.empty(); }, *test.heard ? 10 : 1);
        if (!*test.heard) {
            EXPECT_EQ(heard, "");
            // Giving up has to answer the buyer in his place, and the reason depends on how far it
            // got. Once the store was asked he may have paid, so it is "ExistingPurchasePending".
            // While the server still prepares, nothing can have been paid, so it is
            // "ProductUnavailable".
            Iap().StopWaiting();
        }
        const bool isAsked = std::string_view(test.request) != "CPreparePayment";
        EXPECT_EQ(heard, *test.heard ? test.heard
                         : isAsked   ? "ExistingPurchasePending"
                                     : "ProductUnavailable");
        EXPECT_EQ(Diamonds() - before, test.now);
        // Gives the end of the purchase a chance before the kill. It may fail, since several cases
        // leave something open on purpose.
        Comes([this] { return IsOver(); }, 1);

        // The new store has its usual mood again, on which the purchase at the end of the loop
        // relies.
        Begin();
        ComeHome();
        EXPECT_EQ(Diamonds() - before, test.later);
        // Holds for the false receipt too: it brings nothing, yet the store must not offer it for
        // ever.
        EXPECT_TRUE(std::ranges::none_of(store->Purchases(), &LocalStore::Purchase::isOpen));
        Buy();
        EXPECT_TRUE(Comes([this] { return heard == "yes"; })) << "and he can go on buying: " << heard;
        // With all verdicts lost this is 0 at first, 60 after the start and 120 now.
        EXPECT_EQ(Diamonds() - before, test.later + 60);
        EXPECT_TRUE(Comes([this] { return IsOver(); }));
        // Counted once more after everything has ended, so that a second delivery that comes late
        // would show.
        EXPECT_EQ(DiamondModel::Instance().DiamondNumber() - before, test.later + 60);
    }
}

TEST_F(PurchaseTest, ASecondTapBuysNothing) {
    Buy();
    std::string second;
    // No frame has passed since the first tap. The second one is refused before the call returns,
    // and the first goes on undisturbed.
    Iap().PurchaseProduct(
        "gems", [&](bool, const std::string&, auto&, StoreFailureReason reason) { second = NameOf(reason); },
        "", "");
    EXPECT_EQ(second, "DuplicateTransaction");
    EXPECT_TRUE(Comes([this] { return heard == "yes" && IsOver(); }));
    EXPECT_EQ(store->Purchases().size(), 1);
    EXPECT_EQ(Diamonds(), 60);
    EXPECT_TRUE(shop.HasBoughtProduct("gems"));
    EXPECT_FALSE(shop.HasBoughtProduct("club"));
}

TEST_F(PurchaseTest, WhatIsOfAnUnknownKindIsntSold) {
    Sell("gems", R"(, {"id": 9, "product_id": "mystery", "purchaseType": 3})");
    Begin();
    // The row is reported and left out, so to a buyer it is the same as a product that doesn't
    // exist.
    EXPECT_EQ(Errors(), "Unknown purchase type 3 for mystery");
    EXPECT_EQ(Bought("mystery"), "ProductUnavailable");
}

TEST_F(PurchaseTest, AStoreThatNeverAnswersKeepsNobodyFromBuying) {
    store->behaviour.LocalStoreMood = StoreMood::IsSilent;
    Buy();
    Settles();
    EXPECT_EQ(heard, "");
    // Until the patience is used up the buyer hears nothing. Then the manager gives up by itself,
    // with the same answer as StopWaiting, and the next purchase needs no restart.
    Frame(IAPManager::patience);
    EXPECT_EQ(heard, "ExistingPurchasePending");
    store->behaviour.LocalStoreMood = StoreMood::Sells;
    Buy();
    EXPECT_TRUE(Comes([this] { return heard == "yes" && IsOver(); })) << heard;
}

TEST_F(PurchaseTest, AStoreThatIsClosedAtFirstIsAskedAgain) {
    MoodyStore::isClosed = true;
    // Begin is content here although the store has failed, as it expects IsInitialized to be false
    // while isClosed is set.
    Begin();
    EXPECT_EQ(Bought(), "PurchasingUnavailable");
    MoodyStore::isClosed = false;
    // The manager has to try again by itself within this time. The flag is cleared first, so that
    // the new attempt finds the store open.
    Wait(6);
    EXPECT_TRUE(Comes([] { return Iap().IsInitialized(); }));
    // "pearls" is in no table. The reason is now about the product and no longer about the store.
    EXPECT_EQ(Bought("pearls"), "ProductUnavailable");
    EXPECT_EQ(Bought(), "yes");
    EXPECT_EQ(Diamonds(), 60);
}

// He has paid and heard no, so he taps once more.
TEST_F(PurchaseTest, ASecondTryFinishesWhatIsPaidAndBuysNothing) {
    // Leaves a purchase that is paid in the store and unproved by the server. All four faults are
    // spent on it, so the next try gets a true verdict.
    const auto waitInVain = [this](const GameServer::Fault& fault = {.status = 500}) {
        server.Misbehave(fault, 4, "CVerifyPayment");
        EXPECT_EQ(Bought(), "Unknown");
    };
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"the server was down", [&] { waitInVain(); }},
        {"somebody had to agree first",
         [this] {
             // The purchase is in the store's list but not delivered. The buyer is released, and
             // the store sells normally again, so a second tap that wrongly bought something would
             // make the list longer.
             store->behaviour.LocalStoreMood = StoreMood::DeliversLater;
             const std::size_t before = store->Purchases().size();
             Buy();
             EXPECT_TRUE(Comes([&] { return store->Purchases().size() > before; }));
             Iap().StopWaiting();
             store->behaviour.LocalStoreMood = StoreMood::Sells;
         }},
        {"the store repeats an old purchase first",
         [&] {
             // Needs the cases before it: the first purchase in the list was given and closed long
             // ago. Repeating it must not pass for the one that is still owed, or the next tap
             // would bring nothing.
             StoreProduct old = *Iap().GetProduct("gems");
             old.transactionID = store->Purchases().front().transaction;
             waitInVain({.isLost = true});
             Iap().ProcessPurchase(old);
         }},
        {"the store has forgotten it meanwhile", [&] {
             waitInVain();
             // Now the book alone holds the receipt, and it has to be enough to get the diamonds.
             std::filesystem::remove(folder / "store.json");
             Begin();
         }}};
    for (const auto& [name, pay] : cases) {
        SCOPED_TRACE(name);
        const int before = Diamonds();
        pay();
        EXPECT_EQ(Diamonds(), before);
        // Taken after the payment and before the second tap. That tap must bring 60 diamonds and
        // leave this number as it is.
        const std::size_t purchases = store->Purchases().size();
        EXPECT_EQ(Bought(), "yes");
        EXPECT_TRUE(Comes([this] { return IsOver(); }));
        EXPECT_EQ(Diamonds(), before + 60);
        EXPECT_EQ(store->Purchases().size(), purchases);
    }
}

// He has the goods, and one of the others doesn't know. That costs him neither money nor the next purchase.
TEST_F(PurchaseTest, WhatOnlyTheStoreOrTheServerDoesntKnowKeepsNobodyFromBuying) {
    store->isDeaf = true;
    // The running count in this test is 60 here, 120 and 180 around the restart, then 240, 300 and
    // 360. The two tries that are refused add nothing.
    EXPECT_EQ(Bought(), "yes");
    EXPECT_TRUE(Comes(IsBookEmpty));
    store->isDeaf = false;
    // The store still holds the first purchase open and refuses another. That refusal makes the
    // game confirm the old one again, which the store hears this time.
    EXPECT_EQ(Bought(), "DuplicateTransaction");
    EXPECT_TRUE(Comes([this] { return !store->Purchases()[0].isOpen; }));
    EXPECT_EQ(Diamonds(), 60);

    store->isDeaf = true;
    EXPECT_EQ(Bought(), "yes");
    EXPECT_TRUE(Comes(IsBookEmpty));
    Begin();
    EXPECT_EQ(Bought(), "yes") << "the store has told it again in time";
    EXPECT_EQ(Diamonds(), 180);
    EXPECT_TRUE(Comes([this] { return IsOver(); }));

    // The first fault hits the end of the next purchase, whose goods are given already. The second
    // hits the try after it, which has to end the old payment first and can't. The third try ends
    // it and buys.
    server.Misbehave({.status = 500}, 2, "CFulfillPayment");
    EXPECT_EQ(Bought(), "yes");
    EXPECT_EQ(Bought(), "ProductUnavailable") << "while it can't be reached";
    EXPECT_EQ(Bought(), "yes");
    EXPECT_TRUE(Comes([this] { return IsOver(); }));
    // Even this answer closes the entry in the book. The diamonds stay, because they were given
    // before.
    server.Misbehave({.code = PAYMENT_VERIFY_PURCHASE_CANCELED}, 1, "CFulfillPayment");  // Paid back.
    EXPECT_EQ(Bought(), "yes");
    EXPECT_TRUE(Comes([this] { return IsOver(); }));
    EXPECT_EQ(Diamonds(), 360);
}

TEST_F(PurchaseTest, TheEndOfATryThatHeHasGivenUpIsNoAnswerToTheNext) {
    server.Misbehave({.status = 500}, 1, "CFulfillPayment");
    EXPECT_EQ(Bought(), "yes");
    EXPECT_TRUE(IsAsked("CFulfillPayment"));
    Settles();
    // The next try begins by ending the old payment, and this makes that request fail, half a
    // second late.
    server.Misbehave({.delay = std::chrono::milliseconds(500), .status = 500}, 1, "CFulfillPayment");
    Buy();
    EXPECT_TRUE(IsAsked("CFulfillPayment"));
    Iap().StopWaiting();
    // A silent store gives no answer of its own, so anything heard from now on would come from the
    // try that was given up.
    store->behaviour.LocalStoreMood = StoreMood::IsSilent;
    Buy();
    Settles();
    EXPECT_EQ(heard, "");
    Iap().StopWaiting();

    store->behaviour.LocalStoreMood = StoreMood::Sells;
    Buy();
    // Comes right after the tap, before the store can have been asked for this purchase. Such a
    // failure belongs to an older try and must not end the new one.
    Iap().OnPurchaseFailed(*Iap().GetProduct("gems"), StoreFailureReason::PaymentDeclined);
    EXPECT_TRUE(Comes([this] { return heard == "yes"; })) << heard;
}

// The store has taken the money back by itself, and says nothing of it.
TEST_F(PurchaseTest, WhatIsPaidBackUnprovedDoesntStandBeforeTheNext) {
    server.Misbehave({.status = 500}, 4, "CVerifyPayment");
    EXPECT_EQ(Bought(), "Unknown");
    // Called on the store itself, past the manager: the purchase is closed there while the game
    // still has it down as unproved.
    store->ConfirmPendingPurchase({.transactionID = store->Purchases().front().transaction});
    Begin();
    ComeHome();
    server.Misbehave({.code = PAYMENT_VERIFY_PURCHASE_CANCELED}, 1, "CVerifyPayment");
    // Starts a purchase that nobody here has tapped for. One verdict says canceled, so of the two
    // purchases exactly one may bring its 60 diamonds.
    store->InitiatePurchase("gems");
    EXPECT_TRUE(Comes([] { return Diamonds() == 60; }));
    EXPECT_TRUE(Comes([this] { return IsOver(); }));
    EXPECT_EQ(Diamonds(), 60);
}

// It has the same store, and what it buys there is delivered here as well.
TEST_F(PurchaseTest, WhatAnotherDeviceHasPaidForGetsANumberHere) {
    ComeHome();
    // The first purchase is given but not ended, so the book still holds an entry for the same
    // product when the foreign one arrives.
    server.Misbehave({.status = 500}, 1, "CFulfillPayment");
    EXPECT_EQ(Bought(), "yes");
    EXPECT_TRUE(IsAsked("CFulfillPayment"));
    Settles();
    SListUnfulfilledPayments nameless;
    // Only the product is set, not the number of the payment, so this entry can't serve as the
    // number that the new purchase needs.
    nameless.add_payments()->set_product_id("gems");
    server.Misbehave({.code = SUCCESS, .message = nameless.SerializeAsString()}, 1,
                     "CListUnfulfilledPayments");
    store->InitiatePurchase("gems");
    // 60 for each of the two. It would stay at 60 if the second were taken for the one that is
    // still in the book.
    EXPECT_TRUE(Comes([] { return Diamonds() == 120; }));
    EXPECT_TRUE(Comes([this] { return IsOver(); }));

    store->InitiatePurchase("no_ads");
    EXPECT_TRUE(Comes([this] { return store->Purchases().size() == 3 && IsOver(); }));
    EXPECT_TRUE(shop.HoldsForGood(*IapDataConfigManager::Instance().GetPurchaseItem("no_ads")));
}

// A store that says everything twice, and the second time much too late.
TEST_F(PurchaseTest, AnOldPurchaseDoesntTakeTheNewOnesPlace) {
    Buy();
    EXPECT_TRUE(Comes([this] { return heard == "yes" && IsOver(); }));
    StoreProduct old = *Iap().GetProduct("gems");
    old.transactionID = store->Purchases().front().transaction;
    // The same transaction with another receipt, so it can be recognized only by the store's name
    // for it.
    old.receipt = "old";
    store->behaviour.LocalStoreMood = StoreMood::DeliversLater;
    Buy("gems", "Nothing more");
    EXPECT_TRUE(Comes([this] { return store->Purchases().size() == 2; }));
    Iap().ProcessPurchase(old);
    Settles();
    // The repeated purchase is for the same product, and still it is no answer to the buyer who
    // waits for the new one.
    EXPECT_EQ(heard, "");
    Begin();
    ComeHome();
    EXPECT_EQ(Diamonds(), 120);
    // The first word of the delivery names the rule, here one that doesn't exist. The complaint
    // shows that the text stayed with the second purchase across the restart, and its diamonds are
    // given all the same.
    EXPECT_EQ(Errors(), "gems: nobody knows how to give \"Nothing\"") << "it has kept what came with it";
}

// The store forgets a purchase only when the progress that holds it can't be lost any more.
TEST_F(PurchaseTest, OtherProgressGetsItToo) {
    // The progress before the purchase, with no diamonds in it. Put back with a version far above
    // the current one, it counts as the newer progress.
    const std::string other = Manager().ToJson();
    Iap().PurchaseProduct(
        "gems",
        [&](bool, const std::string&, auto&, auto) {
            EXPECT_EQ(Diamonds(), 60);
            // At this moment the diamonds are given, but the store hasn't been told. The exchange
            // takes them away, and since the purchase is still open it has to be given again, to
            // the new progress.
            EXPECT_TRUE(Manager().ReplaceTree(other, Manager().LocalVersion + 100));
            EXPECT_EQ(Diamonds(), 0);
        },
        "", "");
    // IsOver alone would be true before the store has recorded anything.
    EXPECT_TRUE(Comes([this] { return !store->Purchases().empty() && IsOver(); }));
    EXPECT_EQ(Diamonds(), 60);
}

// The store repeats a purchase while the server hasn't heard the end of the next one.
TEST_F(PurchaseTest, OtherProgressGetsAnOldPurchaseOnceThoughANewerOneIsInTheBook) {
    const std::string other = Manager().ToJson();
    Buy();
    EXPECT_TRUE(Comes([this] { return heard == "yes" && IsOver(); }));
    StoreProduct old = *Iap().GetProduct("gems");
    old.transactionID = store->Purchases().front().transaction;
    // Enough faults for the whole test: the second payment stays in the book, although its goods
    // are given and the store has closed it.
    server.Misbehave({.status = 500}, 100, "CFulfillPayment");
    Buy();
    EXPECT_TRUE(Comes([this] { return heard == "yes" && !store->Purchases().back().isOpen; }));
    shop.CheckUnfulfilledPayments();
    Settles();
    EXPECT_EQ(Diamonds(), 120);

    Iap().ProcessPurchase(old);
    Frame();
    EXPECT_TRUE(Manager().ReplaceTree(other, Manager().LocalVersion + 100));
    Settles();
    // The exchanged progress begins at 0 and gets exactly one purchase, neither nothing nor 120.
    EXPECT_EQ(Diamonds(), 60);
}

// The server needs no second proof.
TEST_F(PurchaseTest, OtherProgressGetsWhatWasVerifiedWithoutItsPrice) {
    const std::string other = Manager().ToJson();
    // With both ends lost, the purchase is open in the store and verified in the book when the
    // progress is exchanged.
    store->isDeaf = true;
    server.Misbehave({.status = 500}, 1, "CFulfillPayment");
    EXPECT_EQ(Bought(), "yes");
    EXPECT_TRUE(IsAsked("CFulfillPayment"));
    EXPECT_TRUE(Manager().ReplaceTree(other, Manager().LocalVersion + 100));
    Begin();
    EXPECT_EQ(Diamonds(), 0);
    // Throws away what was asked so far, so that the last check sees only the requests made since
    // ComeHome.
    server.Requests();
    ComeHome();
    EXPECT_EQ(Diamonds(), 60);
    // The price of 0.99 in cents, counted once although the purchase was given to two states of
    // progress.
    EXPECT_EQ(Common().RevenueUSDCents, 99u);
    EXPECT_THAT(server.Requests(), Not(testing::Contains("CVerifyPayment")));
}

// Being global, the rule is there before any test runs. It is chosen by the first word of a
// delivery, as in "LostRoom 5", and fails each time it has to give something.
const DeliveryRule lostRoom{"LostRoom",
                            {.give = [](const PurchaseItem&, const std::string&) -> std::vector<ResData> {
                                throw std::runtime_error("there is no such room");
                            }}};

TEST_F(PurchaseTest, WhatCantBeDeliveredCostsOnlyItself) {
    // The exception costs only the extra delivery. The diamonds come, and the purchase ends, so
    // the next start doesn't run into the same failure again.
    EXPECT_EQ(Bought("gems", "LostRoom 5"), "yes");
    EXPECT_TRUE(Comes([this] { return IsOver(); }));
    EXPECT_EQ(Errors(), "a delivery failed: there is no such room");
    Begin();
    ComeHome();
    EXPECT_EQ(Diamonds(), 60);
}

// What can't be proved is never taken for something that he has, and never given away.
TEST_F(PurchaseTest, APurchaseWithoutANameStaysOpen) {
    // Neither this record nor the purchase below has a transaction. Two empty names must not count
    // as equal, or the purchase would look as if he had it already.
    Manager().GetStorage<StorageMain>()->IAPData.IAPRecords.Add()->ProductID = "gems";  // By an older game.
    StoreProduct nameless = *Iap().GetProduct("gems");
    nameless.receipt = "paid";
    // Pending tells the store to keep the purchase. The receipt is filled in, so the missing name
    // is the only reason.
    EXPECT_EQ(Iap().ProcessPurchase(nameless), IAPStoreListener::Result::Pending);
    shop.CheckUnfulfilledPayments();
    Settles();
    EXPECT_EQ(Errors(), "IAPManager: verify purchase productId gems failed ! check arguments");
    EXPECT_EQ(Diamonds(), 0);
}

// Only a damaged book has a payment without the store's name for it.
TEST_F(PurchaseTest, ANamelessPaymentIsNeitherGivenNorInTheWay) {
    for (const PaymentStatus status : {PaymentStatus::BEFORE_VERIFIED, PaymentStatus::VERIFIED}) {
        const int before = Diamonds();
        // Has a receipt and a number, but no transaction. Even the status VERIFIED doesn't make
        // the game give it.
        PaymentBook().Put({.PaymentId = "7", .ProductId = "gems", .Status = int(status), .Receipt = "paid"});
        Begin();
        ComeHome();
        EXPECT_EQ(Diamonds(), before);
        EXPECT_EQ(Bought(), "yes");
        // The book must be empty at the end, so the nameless entry has to be gone too and not only
        // the new one.
        EXPECT_TRUE(Comes([this] { return IsOver(); }));
        EXPECT_EQ(Diamonds(), before + 60);
    }
    EXPECT_EQ(store->Purchases().size(), 2u);
}

TEST_F(PurchaseTest, WhatWouldBringNothingIsntSold) {
    Routines routines;
    for (const auto& [product, delivery] : {std::pair("club", Delivery()), {"gems", Delivery{"Gold", "7"}}}) {
        std::string answer;
        // The check belongs to the shop: bought straight from the manager, as other tests do, the
        // club is sold. The refusal comes before the call returns, and the store is never asked.
        shop.PurchaseItem(
            product, [&](bool isPaid, const std::string&) { answer = isPaid ? "paid" : "refused"; },
            delivery);
        EXPECT_EQ(answer, "refused") << product;
        EXPECT_THAT(Errors(), HasSubstr(std::string(product) + " would bring nothing"));
    }
    EXPECT_TRUE(store->Purchases().empty());
    // A name can have only one rule, and "LostRoom" is taken above.
    EXPECT_THROW(DeliveryRule("LostRoom", {}), std::logic_error) << "which one would he get?";
}

TEST_F(PurchaseTest, APaymentThatWaitsIsToldOnceAMinuteUntilTheStoreThinksOtherwise) {
    store->behaviour.LocalStoreMood = StoreMood::DeliversLater;
    Buy();
    EXPECT_TRUE(Comes([this] { return !store->Purchases().empty(); }));
    Begin();
    std::string told;
    EventManager::Instance().Subscribe<UnfulfilledPaymentPending>(Bound(
        &Manager(), [&](const UnfulfilledPaymentPending& event) { told += event.data->ProductId + " "; }));
    // Two full minutes and a little more, hence two messages.
    Wait(121);
    EXPECT_EQ(told, "gems gems ");
    server.Misbehave({.status = 500}, 1, "CListUnfulfilledPayments");
    ComeHome();
    Wait(60);
    EXPECT_EQ(told, "gems gems gems ") << "the server can't say yet which one it is";
    // Now the server knows the payment and calls it pending, which ends the messages. The faults
    // are used up by the time of the last ComeHome, and the diamonds arrive.
    server.Misbehave({.code = PAYMENT_VERIFY_PURCHASE_PENDING}, 4, "CVerifyPayment");
    ComeHome();
    Wait(60);
    EXPECT_EQ(told, "gems gems gems ");
    ComeHome();
    EXPECT_EQ(Diamonds(), 60);
}

TEST_F(PurchaseTest, OthersHearOfRealMoneyWhateverTheServerCallsThePrice) {
    Routines routines;
    std::vector<std::string> calls;
    auto network =
        std::make_unique<LocalSocialNetwork>([&](const std::string& call) { calls.push_back(call); });
    network->Initialize({}, {});
    SDK::Instance().socialNetwork = std::move(network);
    EXPECT_TRUE(Comes([] { return SDK::Instance().socialNetwork->IsInitialized(); }));
    EXPECT_EQ(Bought(), "yes");
    EXPECT_THAT(calls, Each(Not(HasSubstr("LogPurchase")))) << "a purchase for trial";
    SVerifyPayment real;
    // An answer without the mark of a trial, whose price is no number. What is reported is then
    // the store's own price, 0.99.
    real.mutable_payment()->set_price_u_s("a lot");
    server.Misbehave({.code = SUCCESS, .message = real.SerializeAsString()}, 1, "CVerifyPayment");
    EXPECT_EQ(Bought(), "yes");
    EXPECT_THAT(calls, testing::Contains(HasSubstr("LogPurchase 0.99 USD")));
    EXPECT_EQ(Errors(), "IAPManager: \"a lot\" is no price");
    EXPECT_EQ(Common().RevenueUSDCents, 99u);
    // The trial counts as a purchase but brings no money: two purchases, 99 cents.
    EXPECT_EQ(Common().RevenueCount, 2u);
    // The network holds a callback that writes into the local list of calls, and the singleton
    // outlives this test.
    SDK::Instance().socialNetwork.reset();
}

// An update of the tables can arrive while the server thinks.
TEST_F(PurchaseTest, AProductThatIsSoldNoMoreWaitsUntilItIsKnownAgain) {
    // The lost verdict gives time to change the tables between the payment and the next attempt to
    // verify it.
    server.Misbehave({.isLost = true}, 1, "CVerifyPayment");
    Buy();
    ASSERT_TRUE(IsAsked("CVerifyPayment"));
    Sell("pearls");
    shop.Init();
    EXPECT_TRUE(Comes([this] { return heard == "ProductUnavailable"; })) << heard;
    // The buyer hears that the product is unavailable, but the payment is kept. Once the tables
    // know "gems" again, the next start can give it.
    EXPECT_EQ(Errors(), "gems is paid, and nobody knows what it is");
    EXPECT_EQ(Diamonds(), 0);
    Sell("gems");
    Begin();
    ComeHome();
    EXPECT_EQ(Diamonds(), 60);
}

// As long as nothing can be saved, the store has to remember it.
TEST_F(PurchaseTest, AFullDiskKeepsThePurchaseOpen) {
    // Writing beyond the limit would otherwise end the process by this signal. When it is ignored,
    // the write just fails, like on a full disk.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit unlimited{};
    getrlimit(RLIMIT_FSIZE, &unlimited);
    // Only the soft limit goes to 0. The hard one stays, so that the process may raise the limit
    // again below.
    const rlimit full{0, unlimited.rlim_max};
    Iap().PurchaseProduct(
        "gems",
        [&](bool, const std::string&, auto&, auto) {
            heard = "yes";
            // Set inside the answer, after the goods are given and before the purchase is
            // confirmed. So it is exactly this progress that can't be saved.
            setrlimit(RLIMIT_FSIZE, &full);
        },
        "", "");
    EXPECT_TRUE(Comes([this] { return heard == "yes"; }));
    Settles();
    EXPECT_TRUE(store->Purchases().front().isOpen);
    // The limit holds for the whole process. Once it is lifted the purchase ends by itself,
    // without a restart or a second delivery.
    setrlimit(RLIMIT_FSIZE, &unlimited);
    EXPECT_TRUE(Comes([this] { return IsOver(); }));
    EXPECT_EQ(Diamonds(), 60);
    Forgive(HasSubstr("the preferences can't be written"));
}

TEST_F(PurchaseTest, ALostOrDamagedBookLosesNothing) {
    // "" stands for a book that is deleted, the other for one that can't be read.
    for (const char* book : {"", "nonsense"}) {
        const int before = Diamonds();
        store->behaviour.LocalStoreMood = StoreMood::DeliversLater;
        Buy();
        Comes([this] { return !IsOver(); });
        Settles();
        Iap().StopWaiting();
        *book ? Preferences::SetText(PaymentBook::UNFULFILLED_PAYMENTS_KEY, book)
              : Preferences::Delete(PaymentBook::UNFULFILLED_PAYMENTS_KEY);
        Begin();
        // A missing book is normal, as on a new device, and isn't reported. In both cases the
        // store still has the purchase open and tells it again.
        EXPECT_EQ(Errors(), *book ? "IAPManager: the book of unfinished payments is damaged" : "");
        ComeHome();
        EXPECT_EQ(Diamonds() - before, 60);
    }
}

TEST_F(PurchaseTest, WhatIsBoughtForGoodCanBeRestored) {
    Buy("no_ads");
    EXPECT_TRUE(Comes([this] { return heard == "yes" && IsOver(); }));
    // Turns the answer into one text: the first product or "nothing", with an addition if the
    // check wasn't complete.
    const auto restored = [] {
        std::string answer;
        Iap().RestorePurchases([&](const std::vector<std::string>& products, bool isComplete) {
            answer = (products.empty() ? "nothing" : products.front()) + (isComplete ? "" : ", perhaps more");
        });
        EXPECT_TRUE(Comes([&] { return !answer.empty(); }));
        return answer;
    };
    server.Misbehave({.status = 500}, 1, "CCheckSubPayments");
    EXPECT_EQ(restored(), "nothing, perhaps more");
    // A check that failed doesn't count as done, so an empty list isn't mistaken for proof that he
    // owns nothing.
    EXPECT_FALSE(Iap().DidCheckSubscribeState());
    EXPECT_EQ(restored(), "no_ads");
    EXPECT_TRUE(Iap().DidCheckSubscribeState());

    EXPECT_FALSE(Iap().IsSubscribed("club"));
    Buy("club");
    EXPECT_TRUE(Comes([this] { return heard == "yes" && IsOver(); }));
    EXPECT_TRUE(Iap().IsSubscribed("club"));
    EXPECT_GT(Iap().GetRemainingTime("club"), 0);
    EXPECT_EQ(Iap().GetOwnedProductsFormatString(), "club : SUBSCRIPTION\nno_ads : NONCONSUMABLE\n");
    // This failure comes after a check that succeeded. It makes the answer incomplete, but takes
    // away nothing.
    server.Misbehave({.status = 500}, 1, "CCheckSubPayments");
    EXPECT_THAT(restored(), HasSubstr(", perhaps more")) << "what is confirmed counts";
}

// On a new device the store may have no receipts, and the server knows it all the same.
TEST_F(PurchaseTest, WhatTheServerKnowsStaysWithoutReceipts) {
    Buy("club");
    EXPECT_TRUE(Comes([this] { return heard == "yes" && IsOver(); }));
    std::filesystem::remove(folder / "store.json");
    Begin();
    std::vector<std::string> known;
    const IAPManager::Checked hear = [&](const std::vector<std::string>& products, bool) {
        known = products;
    };
    Iap().CheckSubscriptionAndNonConsumableState(true, hear);
    EXPECT_TRUE(Comes([&] { return !known.empty(); }));
    EXPECT_THAT(known, testing::ElementsAre("club"));
    known.clear();
    Iap().RestorePurchases(hear);
    // No wait is needed, the answer has come before RestorePurchases returns.
    EXPECT_THAT(known, testing::ElementsAre("club"));
    // The same callback is called again, now with an empty list, since the store reports that
    // restoring has failed.
    Iap().OnTransactionsRestored(false);
    EXPECT_THAT(known, testing::IsEmpty());
}

// Another device of his, with the same store and other progress.
TEST_F(PurchaseTest, WhatAnotherDeviceHasBoughtForGoodIsHisHereToo) {
    Routines routines;
    const std::string other = Manager().ToJson();
    const PurchaseItem& noAds = *IapDataConfigManager::Instance().GetPurchaseItem("no_ads");
    const auto isFree = [] { return UserData::Instance().GetRes(ResourceId::RemoveAd) > 0; };
    Buy("no_ads");
    EXPECT_TRUE(Comes([this] { return heard == "yes" && IsOver(); }));
    // The older progress doesn't hold the removed ads, while the purchase itself is over and known
    // to the store.
    EXPECT_TRUE(Manager().ReplaceTree(other, Manager().LocalVersion + 100));
    EXPECT_FALSE(isFree());

    std::string answer;
    // Instead of a second payment the shop finds that he owns it and gives it to this progress.
    // The store's list stays at one.
    shop.PurchaseItem("no_ads", [&](bool isHis, const std::string&) { answer = isHis ? "his" : "refused"; });
    EXPECT_TRUE(Comes([&] { return !answer.empty(); })) << Errors();
    EXPECT_EQ(answer, "his");
    EXPECT_TRUE(isFree());
    EXPECT_EQ(store->Purchases().size(), 1u);

    EXPECT_TRUE(Manager().ReplaceTree(other, Manager().LocalVersion + 100));
    Begin();
    // Owning and having are two things: right after the start it is known as his, but the progress
    // gets it only when he comes home.
    EXPECT_TRUE(shop.HoldsForGood(noAds));
    ComeHome();
    EXPECT_TRUE(Comes(isFree)) << "also when he doesn't try to buy it";
    Forgive(HasSubstr("cannot find window resource"));
    Forgive(HasSubstr("GetLocalString error"));  // There are no windows here to tell him.
}

TEST_F(PurchaseTest, NoLineOfTheLogHoldsReceiptOrToken) {
    Buy();
    EXPECT_TRUE(Comes([this] { return heard == "yes" && IsOver(); }));
    Begin();
    const std::vector<std::string> lines = Lines();
    // Without this the checks below would also pass on a log that says nothing about purchases.
    EXPECT_THAT(lines, testing::Contains(HasSubstr("gems")));
    for (const std::string& secret : {std::string("Payload"), AccountManager::Instance().token})
        EXPECT_THAT(lines, Each(Not(HasSubstr(secret))));
}

// One book has stored payments 1 and 2, the other holds 3 and 4. After loading, the second answers
// for all three products, and for "gems", which both have, it gives 1 with its text. "pearls" is
// in neither and gives two empty texts, hence the lone colon.
TEST(PaymentBookTest, WhatIsStoredIsAddedToWhatIsThere) {
    ProvideKey();
    PaymentBook earlier, book;
    earlier.Put({.PaymentId = "1", .ProductId = "gems", .UserData = "Card 7"});
    earlier.Put({.PaymentId = "2", .ProductId = "club"});
    Preferences::Delete(PaymentBook::UNFULFILLED_PAYMENTS_KEY);
    book.Put({.PaymentId = "3", .ProductId = "gems"});
    book.Put({.PaymentId = "4", .ProductId = "no_ads"});
    earlier.SaveUnfulfilledPayments();
    book.LoadUnfulfilledPayments();
    std::string payments;
    for (const char* product : {"gems", "club", "no_ads", "pearls"})
        payments += book.GetPaymentId(product) + ":" + book.GetUserData(product) + " ";
    EXPECT_EQ(payments, "1:Card 7 2: 4: : ");
}

TEST(IAPUtilsTest, ACurrencyWithoutARateShowsDollarsWithItsSign) {
    IAPUtils::LearnCurrency({.isoCurrencyCode = "XAF", .localizedPriceString = "FCFA 600"});
    // The sign comes from the store's text, the number stays as it is in dollars, with a comma for
    // thousands and two decimals.
    EXPECT_EQ(IAPUtils::GetLocalizedPriceString(1234.5), "FCFA1,234.50");
}

TEST(IAPUtilsTest, ThinksInThePlayersCurrency) {
    EXPECT_EQ(IAPUtils::GetLocalizedPriceString(4.99), "US$4.99");
    IAPUtils::LearnCurrency({.isoCurrencyCode = "IDR", .localizedPriceString = "Rp 15.000"});
    // That is about 10,505 to the dollar. Only the sign "Rp" is taken from the store's text, not
    // its way of writing numbers.
    EXPECT_EQ(IAPUtils::GetLocalizedPriceString(0.99), "Rp10,400.34");
    IAPUtils::LearnCurrency({.isoCurrencyCode = "EUR", .localizedPriceString = "4,99 €"});
    EXPECT_EQ(IAPUtils::GetLocalizedPriceString(0.99), "Rp10,400.34") << "the first one counts";
    // The pattern decides the form. A comma before two digits marks decimals, so 8.317 is rounded
    // to 8,32, and 11.5 is filled up to 11.50. A comma before three digits, as in 1,200, parts
    // thousands: the result then has no decimals, and the comma isn't repeated.
    EXPECT_EQ(IAPUtils::WriteLike("4,99 €", 8.317), "8,32 €");
    EXPECT_EQ(IAPUtils::WriteLike("US$0.99", 11.5), "US$11.50");
    EXPECT_EQ(IAPUtils::WriteLike("¥1,200", 2000), "¥2000");
}

}  // namespace
