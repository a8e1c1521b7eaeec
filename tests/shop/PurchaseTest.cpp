#include <gmock/gmock.h>
#include <sys/resource.h>

#include <csignal>
#include <filesystem>

#include "ads/AdSubSystem.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/system/Log.h"
#include "network/account/AccountManager.h"
#include "plugins/SDK.h"
#include "plugins/local/LocalStore.h"
#include "shop/IapDataConfigManager.h"
#include "shop/PurchaseSubSystem.h"
#include "shop/iap/IAPManager.h"
#include "shop/iap/IAPUtils.h"
#include "shop/packs/PackGroupSubSystem.h"
#include "storage/resources/DiamondModel.h"
#include "storage/resources/UserData.h"
#include "support/Server.h"
#include "util/Utils.h"

namespace {

using testing::Each;
using testing::HasSubstr;
using testing::Not;

// A player with a store and a server, who buys 60 diamonds for 0.99.
class PurchaseTest : public ServerTest {
protected:
    PurchaseTest() {
        shop.ToGlobal();
        purse_.ToGlobal();
        ads_.ToGlobal();
        offers_.ToGlobal();
        Sell("gems");
        Begin();
    }
    ~PurchaseTest() override { SDK::Instance().iapManager.reset(); }

    // What can be bought from now on: diamonds under this name, and two other things.
    static void Sell(const std::string& gems) {
        Resources::SetSource([gems](const std::string& path, ResourceKind) -> std::optional<std::string> {
            if (path == "Configs/Home/iapdata")
                return R"({"all": [{"id": 1, "price": 0.99, "bundleItemList": [101],
                                    "bundleItemCountList": [60], "product_id": ")" +
                       gems + R"("},
                                   {"id": 2, "product_id": "no_ads", "price": 3, "purchaseType": 1,
                                    "bundleItemList": [700], "bundleItemCountList": [1]},
                                   {"id": 3, "product_id": "club", "price": 5, "purchaseType": 2}]})";
            if (path == "Settings/LocalStore") return R"({"LocalStoreAsks": false})";
            if (path.ends_with("activitydata")) return "{}";
            return KeyFile(path);
        });
        IapDataConfigManager::Instance().InitConfigs();
    }

    // Starts the game, also after a kill: nobody has said goodbye.
    void Begin() {
        SDK::Instance().iapManager.reset();
        Restart();
        auto own =
            std::make_unique<LocalStore>(folder / "store.json", [](const std::string&) { return 0.99; });
        store = own.get();
        SDK::Instance().iapManager = std::make_unique<IAPManager>(std::move(own));
        shop.Init();
        AccountManager::Instance().Login([](bool) {});
        ASSERT_TRUE(Comes([] { return Iap().IsInitialized() && AccountManager::Instance().HasLogin(); }));
    }
    // The home looks for news, and whatever is open comes to its end.
    void ComeHome() {
        shop.CheckUnfulfilledPayments();
        Comes([this] { return IsOver(); }, 2);
    }
    bool IsOver() const {
        return std::ranges::none_of(store->Purchases(), &LocalStore::Purchase::isOpen) &&
               Utils::ReadFromLocal(PaymentBook::UNFULFILLED_PAYMENTS_KEY, "{}") == "{}";
    }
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

    PurchaseSubSystem shop;
    LocalStore* store = nullptr;
    std::string heard;

private:
    UserData purse_;
    AdSubSystem ads_;
    PackGroupSubSystem offers_;
};

TEST_F(PurchaseTest, WhatIsPaidArrivesOnceWhateverGoesWrong) {
    using Mood = StoreMood;
    const GameServer::Fault silence{.isLost = true}, pending{.code = 68}, refusal{.code = 66},
        broken{.status = 500};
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
        const int before = Diamonds();
        if (test.times) server.Misbehave(test.fault, test.times, test.request);
        store->behaviour.LocalStoreMood = test.mood;
        Buy();
        Comes([this] { return !heard.empty(); }, *test.heard ? 10 : 1);
        if (!*test.heard) {
            EXPECT_EQ(heard, "");
            Iap().StopWaiting();
        }
        const bool isAsked = std::string_view(test.request) != "CPreparePayment";
        EXPECT_EQ(heard, *test.heard ? test.heard
                         : isAsked   ? "ExistingPurchasePending"
                                     : "ProductUnavailable");
        EXPECT_EQ(Diamonds() - before, test.now);
        Comes([this] { return IsOver(); }, 1);

        Begin();
        ComeHome();
        EXPECT_EQ(Diamonds() - before, test.later);
        EXPECT_TRUE(std::ranges::none_of(store->Purchases(), &LocalStore::Purchase::isOpen));
        Buy();
        EXPECT_TRUE(Comes([this] { return heard == "yes"; })) << "and he can go on buying: " << heard;
        EXPECT_EQ(Diamonds() - before, test.later + 60);
        EXPECT_TRUE(Comes([this] { return IsOver(); }));
        EXPECT_EQ(DiamondModel::Instance().DiamondNumber() - before, test.later + 60);
        Errors();
    }
}

TEST_F(PurchaseTest, ASecondTapBuysNothing) {
    Buy();
    std::string second;
    Iap().PurchaseProduct(
        "gems", [&](bool, const std::string&, auto&, StoreFailureReason reason) { second = NameOf(reason); },
        "", "");
    EXPECT_EQ(second, "DuplicateTransaction");
    EXPECT_TRUE(Comes([this] { return heard == "yes" && IsOver(); }));
    EXPECT_EQ(store->Purchases().size(), 1);
    EXPECT_EQ(Diamonds(), 60);
}

TEST_F(PurchaseTest, AStoreThatNeverAnswersKeepsNobodyFromBuying) {
    store->behaviour.LocalStoreMood = StoreMood::IsSilent;
    Buy();
    Comes([] { return false; }, 1);
    EXPECT_EQ(heard, "");
    Frame(IAPManager::patience);
    EXPECT_EQ(heard, "ExistingPurchasePending");
    store->behaviour.LocalStoreMood = StoreMood::Sells;
    Buy();
    EXPECT_TRUE(Comes([this] { return heard == "yes" && IsOver(); })) << heard;
}

// A store that says everything twice, and the second time much too late.
TEST_F(PurchaseTest, AnOldPurchaseDoesntTakeTheNewOnesPlace) {
    Buy();
    EXPECT_TRUE(Comes([this] { return heard == "yes" && IsOver(); }));
    StoreProduct old = *Iap().GetProduct("gems");
    old.transactionID = store->Purchases().front().transaction;
    old.receipt = "old";
    store->behaviour.LocalStoreMood = StoreMood::DeliversLater;
    Buy("gems", "Nothing more");
    EXPECT_TRUE(Comes([this] { return store->Purchases().size() == 2; }));
    Iap().ProcessPurchase(old);
    Comes([] { return false; }, 1);
    EXPECT_EQ(heard, "");
    Begin();
    ComeHome();
    EXPECT_EQ(Diamonds(), 120);
    EXPECT_EQ(Errors(), "gems: nobody knows how to give \"Nothing\"") << "it has kept what came with it";
}

// The store forgets a purchase only when the progress that holds it can't be lost any more.
TEST_F(PurchaseTest, OtherProgressGetsItToo) {
    const std::string other = Manager().ToJson();
    Iap().PurchaseProduct(
        "gems",
        [&](bool, const std::string&, auto&, auto) {
            EXPECT_EQ(Diamonds(), 60);
            EXPECT_TRUE(Manager().ReplaceTree(other, Manager().LocalVersion + 100));
            EXPECT_EQ(Diamonds(), 0);
        },
        "", "");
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
    server.Misbehave({.status = 500}, 100, "CFulfillPayment");
    Buy();
    EXPECT_TRUE(Comes([this] { return heard == "yes" && !store->Purchases().back().isOpen; }));
    shop.CheckUnfulfilledPayments();
    Comes([] { return false; }, 1);
    EXPECT_EQ(Diamonds(), 120);

    Iap().ProcessPurchase(old);
    Frame();
    EXPECT_TRUE(Manager().ReplaceTree(other, Manager().LocalVersion + 100));
    Comes([] { return false; }, 2);
    EXPECT_EQ(Diamonds(), 60);
    Errors();
}

// An update of the tables can arrive while the server thinks.
TEST_F(PurchaseTest, AProductThatIsSoldNoMoreWaitsUntilItIsKnownAgain) {
    server.Misbehave({.isLost = true}, 1, "CVerifyPayment");
    Buy();
    bool isAsked = false;
    ASSERT_TRUE(
        Comes([&] { return isAsked |= std::ranges::count(server.Requests(), "CVerifyPayment") > 0; }));
    Sell("pearls");
    shop.Init();
    EXPECT_TRUE(Comes([this] { return heard == "ProductUnavailable"; })) << heard;
    EXPECT_EQ(Errors(), "gems is paid, and nobody knows what it is");
    EXPECT_EQ(Diamonds(), 0);
    Sell("gems");
    Begin();
    ComeHome();
    EXPECT_EQ(Diamonds(), 60);
}

// As long as nothing can be saved, the store has to remember it.
TEST_F(PurchaseTest, AFullDiskKeepsThePurchaseOpen) {
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit unlimited{};
    getrlimit(RLIMIT_FSIZE, &unlimited);
    const rlimit full{0, unlimited.rlim_max};
    Iap().PurchaseProduct(
        "gems",
        [&](bool, const std::string&, auto&, auto) {
            heard = "yes";
            setrlimit(RLIMIT_FSIZE, &full);
        },
        "", "");
    EXPECT_TRUE(Comes([this] { return heard == "yes"; }));
    Comes([] { return false; }, 1);
    EXPECT_TRUE(store->Purchases().front().isOpen);
    setrlimit(RLIMIT_FSIZE, &unlimited);
    EXPECT_TRUE(Comes([this] { return IsOver(); }));
    EXPECT_EQ(Diamonds(), 60);
    Errors();
}

TEST_F(PurchaseTest, ALostOrDamagedBookLosesNothing) {
    for (const char* book : {"", "nonsense"}) {
        const int before = Diamonds();
        store->behaviour.LocalStoreMood = StoreMood::DeliversLater;
        Buy();
        Comes([this] { return !IsOver(); });
        Comes([] { return false; }, 1);
        Iap().StopWaiting();
        *book ? Preferences::SetText(PaymentBook::UNFULFILLED_PAYMENTS_KEY, book)
              : Preferences::Delete(PaymentBook::UNFULFILLED_PAYMENTS_KEY);
        Begin();
        EXPECT_EQ(Errors().empty(), !*book);
        ComeHome();
        EXPECT_EQ(Diamonds() - before, 60);
    }
}

TEST_F(PurchaseTest, WhatIsBoughtForGoodCanBeRestored) {
    Buy("no_ads");
    EXPECT_TRUE(Comes([this] { return heard == "yes" && IsOver(); }));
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
    EXPECT_EQ(restored(), "no_ads");

    EXPECT_FALSE(Iap().IsSubscribed("club"));
    Buy("club");
    EXPECT_TRUE(Comes([this] { return heard == "yes" && IsOver(); }));
    EXPECT_TRUE(Iap().IsSubscribed("club"));
    EXPECT_GT(Iap().GetRemainingTime("club"), 0);
    EXPECT_EQ(Iap().GetOwnedProductsFormatString(), "club : SUBSCRIPTION\nno_ads : NONCONSUMABLE\n");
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
    EXPECT_THAT(known, testing::ElementsAre("club"));
    Iap().OnTransactionsRestored(false);
    EXPECT_THAT(known, testing::IsEmpty());
}

// Another device of his, with the same store and other progress.
TEST_F(PurchaseTest, WhatAnotherDeviceHasBoughtForGoodIsHisHereToo) {
    const std::string other = Manager().ToJson();
    const PurchaseItem& noAds = *IapDataConfigManager::Instance().GetPurchaseItem("no_ads");
    const auto isFree = [] { return UserData::Instance().GetRes(ResourceId::RemoveAd) > 0; };
    Buy("no_ads");
    EXPECT_TRUE(Comes([this] { return heard == "yes" && IsOver(); }));
    EXPECT_TRUE(Manager().ReplaceTree(other, Manager().LocalVersion + 100));
    EXPECT_FALSE(isFree());

    std::string answer;
    shop.PurchaseItem("no_ads", [&](bool isHis, const std::string&) { answer = isHis ? "his" : "refused"; });
    EXPECT_TRUE(Comes([&] { return !answer.empty(); })) << Errors();
    EXPECT_EQ(answer, "his");
    EXPECT_TRUE(isFree());
    EXPECT_EQ(store->Purchases().size(), 1u);

    EXPECT_TRUE(Manager().ReplaceTree(other, Manager().LocalVersion + 100));
    Begin();
    EXPECT_TRUE(shop.HoldsForGood(noAds));
    ComeHome();
    EXPECT_TRUE(Comes(isFree)) << "also when he doesn't try to buy it";
    Errors();  // There are no windows here to tell him.
}

TEST_F(PurchaseTest, NoLineOfTheLogHoldsReceiptOrToken) {
    std::vector<std::string> lines;
    const auto handler = Log::SetHandler([&](LogLevel, const std::string& line) { lines.push_back(line); });
    Buy();
    EXPECT_TRUE(Comes([this] { return heard == "yes" && IsOver(); }));
    Begin();
    Log::SetHandler(handler);
    EXPECT_THAT(lines, testing::Contains(HasSubstr("gems")));
    for (const std::string& secret : {std::string("Payload"), AccountManager::Instance().token})
        EXPECT_THAT(lines, Each(Not(HasSubstr(secret))));
}

TEST(IAPUtilsTest, ThinksInThePlayersCurrency) {
    EXPECT_EQ(IAPUtils::GetLocalizedPriceString(4.99), "US$4.99");
    IAPUtils::LearnCurrency({.isoCurrencyCode = "IDR", .localizedPriceString = "Rp 15.000"});
    EXPECT_EQ(IAPUtils::GetLocalizedPriceString(0.99), "Rp10,400.34");
    IAPUtils::LearnCurrency({.isoCurrencyCode = "EUR", .localizedPriceString = "4,99 €"});
    EXPECT_EQ(IAPUtils::GetLocalizedPriceString(0.99), "Rp10,400.34") << "the first one counts";
    EXPECT_EQ(IAPUtils::WriteLike("4,99 €", 8.317), "8,32 €");
    EXPECT_EQ(IAPUtils::WriteLike("US$0.99", 11.5), "US$11.50");
    EXPECT_EQ(IAPUtils::WriteLike("¥1,200", 2000), "¥2000");
}

}  // namespace
