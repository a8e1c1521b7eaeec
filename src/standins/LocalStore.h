#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>

#include "engine/objects/Ref.h"
#include "engine/time/Routine.h"
#include "plugins/IAPStore.h"

enum class StoreMood {
    Sells,
    Refuses,        // Everything.
    IsSilent,       // Says nothing, and charges nothing.
    DeliversTwice,  // One purchase.
    DeliversLater   // At the next start.
};
NAMES(StoreMood, Sells, Refuses, IsSilent, DeliversTwice, DeliversLater)

// A store for those who develop or try out the game. It behaves like one outside of it, and charges nothing:
// what it has sold lies in a file of its own, where a killed game, and even one whose progress was deleted,
// find it again. "Settings/LocalStore" says how it behaves.
class LocalStore : public IAPStore, public Object {
public:
    struct Behaviour {
        StoreMood LocalStoreMood = StoreMood::Sells;
        bool LocalStoreAsks = true;              // The player, each time.
        std::string LocalStoreCurrency = "USD";  // Or "EUR", "JPY".
        StoreFailureReason LocalStoreFailure = StoreFailureReason::PaymentDeclined;
        FIELDS(Behaviour, LocalStoreMood, LocalStoreAsks, LocalStoreCurrency, LocalStoreFailure)
    };
    static Behaviour behaviour;  // Can be changed while the game runs.

    // What a product costs, in dollars.
    using Price = std::function<double(const std::string& productId)>;
    LocalStore(std::filesystem::path file, Price price);

    // Everything that was ever paid here, and whether it is still open.
    struct Purchase {
        std::string transaction, product;
        int type = 0;
        std::int64_t time = 0;  // Unix milliseconds.
        bool isOpen = true;
        FIELDS(Purchase, transaction, product, type, time, isOpen)
    };

    void Initialize(const std::vector<Definition>& products, IAPStoreListener& listener) override;
    std::vector<StoreProduct> Products() const override;
    void InitiatePurchase(const std::string& productId) override;
    void ConfirmPendingPurchase(const StoreProduct& purchase) override;
    std::string LastErrorCode() const override { return "none"; }
    std::string LastFailureDescription() const override { return "the local store"; }
    std::optional<SubscriptionInfo> Subscription(const StoreProduct& product) const override;

    // ---- Spare: the game does without these ----

    const std::vector<Purchase>& Purchases() const { return purchases_; }

private:
    Routine Begin();
    Routine Answer(std::string productId);
    void Ask(const StoreProduct& product);
    void Pay(const std::string& productId);
    void Deliver(const Purchase& purchase);
    void Fail(const std::string& productId, StoreFailureReason reason);
    StoreProduct Describe(const Definition& definition) const;
    std::string PriceText(double price) const;
    std::string ReceiptOf(const Purchase& purchase) const;
    // The one that is open or lasts.
    const Purchase* Find(const std::string& productId) const;
    void Save() const;

    const std::filesystem::path file_;
    const Price price_;
    std::vector<Definition> products_;
    std::vector<Purchase> purchases_;
    IAPStoreListener* listener_ = nullptr;
    RoutineList routines_;
};
