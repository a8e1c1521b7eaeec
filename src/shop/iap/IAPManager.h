#pragma once

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/objects/Callback.h"
#include "engine/time/Routine.h"
#include "plugins/IAPStore.h"
#include "shop/iap/PaymentBook.h"

struct Delivery;

// Stands between the game, the store and the server, so that whoever has paid gets his goods, once:
//
//  1. The server prepares the payment, and the book has an entry for it. Only then the store is asked.
//  2. What the store delivers stays open there, and comes again at each start, until step 5.
//  3. The server verifies it.
//  4. One call gives the goods, together with a record that names the store's transaction.
//  5. When that is on the disk, the store may close the purchase, and the server hears that it is fulfilled.
//
// A killed game goes on at the next look of the home for news, from whatever it finds:
// CheckUnfulfilledPayments.
//
// Nobody here hears of a refund: the player keeps the goods.
class IAPManager : public Object, public IAPStoreListener {
public:
    // How a purchase has ended, and what has come with the product.
    using PurchaseResult =
        Callback<bool, const std::string& /*productId*/, const Delivery&, StoreFailureReason>;

    explicit IAPManager(std::unique_ptr<IAPStore> store);

    // ---- Buying: IAPManager.cpp ----

    // Calls back once. By the time that it says yes, the goods are the player's. A product that he has paid
    // for already is finished, and not bought again.
    void PurchaseProduct(const std::string& productId, PurchaseResult callback,
                         const std::string& attribution, const std::string& userData);
    // Whether somebody waits for a purchase. There is one at a time.
    bool isPurchaseInProgress() const { return sale_ != nullptr; }
    // Nobody waits any longer: the caller hears no, and what still arrives is handed over like a payment of
    // an earlier start. After so many seconds that happens by itself.
    void StopWaiting();
    static constexpr float patience = 50;

    // ---- What was left open: IAPManager.Recovery.cpp ----

    // Takes up each unfinished payment once, from now on also those that the store delivers late.
    void CheckUnfulfilledPayments();
    // Whether the player has paid for it in the store, and has nothing for it yet.
    bool IsProductAlreadyOwned(const std::string& productId) const;

    // ---- Start-up and catalogue: IAPManager.Catalogue.cpp ----

    // Tells the store what is sold; later calls change nothing once it has begun.
    void Init(std::vector<std::string> consumableProductIds, std::vector<std::string> nonconsumableProductIds,
              std::vector<std::string> subProductIds);
    bool IsInitialized() const { return isInitialized_; }
    // Everything that the store knows of; empty until it has begun.
    std::vector<StoreProduct> GetAllProductInfo() const;
    std::optional<StoreProduct> GetProduct(const std::string& productId) const;
    EProductType GetProductTypeByProductId(const std::string& productId) const;

    // ---- What the player owns in the store: IAPManager.Owned.cpp ----

    std::map<std::string, EProductType> GetOwnedProducts() const;
    bool HasOwnedProduct(const std::string& productId) const;
    // Subscriptions that run, and whatever is bought once.
    std::vector<StoreProduct> GetAvailableSubscriptionAndNonConsumableProducts() const;
    // Whether the store can tell how long a subscription with this receipt lasts.
    static bool CheckIfProductIsAvailableForSubscriptionManager(const std::string& receipt);
    std::optional<SubscriptionInfo> GetAvailableSubscriptionInfo(const std::string& productId) const;

    // What the server confirms, and whether it has answered everything that it was asked.
    using Checked = Callback<const std::vector<std::string>& /*productIds*/, bool>;
    // Asks for each purchase that lasts, or, without receipts, for all that the server knows.
    void CheckSubscriptionAndNonConsumableState(bool ignoreReceipt, Checked checkCompleted);
    // Without a callback the last one hears it once more.
    void RestorePurchases(Checked restoreCompleted = {});

    // ---- Called by the store ----

    void OnInitialized() override;
    void OnInitializeFailed(StoreInitFailure reason, const std::string& message) override;
    Result ProcessPurchase(const StoreProduct& purchase) override;
    void OnPurchaseFailed(const StoreProduct& product, StoreFailureReason reason) override;
    void OnDeferred(const StoreProduct& product) override;
    // Of a store that restores by itself.
    void OnTransactionsRestored(bool success) override;

    // ---- Spare: the game does without these ----

    std::string GetOwnedProductsFormatString() const;
    double GetRemainingTime(const std::string& productId) const;  // Milliseconds.
    bool IsSubscribed(const std::string& productId) const;
    bool DidCheckSubscribeState() const { return didCheckSubscribeState_; }

private:
    // Whoever waits for a purchase.
    struct Sale {
        std::string product, attribution;
        PurchaseResult callback;
        bool isAsked = false;  // The store: from then on the player may have paid.
    };
    // What the server says of a payment.
    struct Verdict {
        bool isVerified = false, isFinal = false;
        StoreFailureReason reason = StoreFailureReason::Unknown;
        int cents = 0;
    };

    Routine Buy(std::shared_ptr<Sale> sale, std::string userData);
    Routine LosePatience(std::shared_ptr<Sale> sale);
    // Whether somebody waits for the store's answer about this product.
    bool IsAwaited(const std::string& productId) const;
    // The one who waits for this product hears that it doesn't come.
    void EndSale(const std::string& productId, StoreFailureReason reason);
    // Whether the table still knows what the product brings. Where it doesn't, nobody waits any longer.
    bool IsKnown(const std::string& id);
    // Leads a delivered purchase to its end. `isExpected`: the book has the right number for it.
    Routine Settle(StoreProduct purchase, bool isExpected);
    Routine FindNumber(StoreProduct purchase, std::shared_ptr<bool> isFound);
    Routine Verify(StoreProduct purchase, std::shared_ptr<Verdict> verdict);
    void SetPending(const std::string& productId, bool isPending);
    void GiveGoods(const StoreProduct& purchase, int cents);
    void Close(const StoreProduct& purchase);
    Routine Fulfill(std::string productId);

    Routine Recover();
    // A purchase of this product that is paid and not finished. The one in the book comes first: as long as
    // it is open, no other one gets a number.
    std::optional<StoreProduct> OpenPurchase(const std::string& productId) const;

    Routine KeepTrying();
    void Begin();
    std::ptrdiff_t CountProducts(EProductType type) const;

    const std::unique_ptr<IAPStore> store_;
    PaymentBook book_;
    std::shared_ptr<Sale> sale_;
    std::map<std::string, StoreProduct> delivered_;  // Open purchases, by the store's transaction.
    std::set<std::string> settling_;                 // Products whose purchase is on its way.
    std::set<std::string> tried_;                    // Transactions, in this visit.
    bool hasLooked_ = false;                         // The home has looked for news.

    bool isInitialized_ = false, isInitializing_ = false;
    std::vector<IAPStore::Definition> products_;  // What is sold.
    std::set<std::string> owned_;                 // What the player has of it, by the store.
    std::vector<std::string> checkProductIds_;
    Checked restoreCompleted_;
    bool didCheckSubscribeState_ = false, isCheckRequestLocked_ = false;

    RoutineHandle recovery_;
    RoutineList routines_;  // Ends first: routines use everything above.
};
