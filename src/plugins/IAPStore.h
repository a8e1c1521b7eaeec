#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Fields.h"

// What can be bought again and again, once, or for some time.
enum class EProductType { UNKNOWN = -1, CONSUMABLE, NONCONSUMABLE, SUBSCRIPTION };

// Why a purchase came to nothing.
enum class StoreFailureReason {
    PurchasingUnavailable,
    ExistingPurchasePending,
    ProductUnavailable,
    SignatureInvalid,
    UserCancelled,
    PaymentDeclined,
    DuplicateTransaction,
    Unknown
};
NAMES(StoreFailureReason, PurchasingUnavailable, ExistingPurchasePending, ProductUnavailable,
      SignatureInvalid, UserCancelled, PaymentDeclined, DuplicateTransaction, Unknown)
std::string_view NameOf(StoreFailureReason reason);

// Why a store couldn't begin.
enum class StoreInitFailure { PurchasingUnavailable, NoProductsAvailable, AppNotKnown };
std::string_view NameOf(StoreInitFailure reason);

// A product as the store knows it, and the player's purchase of it, if there is one.
struct StoreProduct {
    std::string id;
    EProductType type = EProductType::CONSUMABLE;
    bool availableToPurchase = true;
    // Both empty without a purchase. The receipt proves that it was paid, so no log tells it.
    std::string transactionID, receipt;
    double localizedPrice = 0;
    std::string isoCurrencyCode;       // "EUR"
    std::string localizedPriceString;  // As the store writes it: "4,99 €"
    std::string title, description;
};

// What a store knows of a subscription.
struct SubscriptionInfo {
    bool isSubscribed = false, isExpired = false;
    std::string expireDate, freeTrialPeriod, subscriptionPeriod;
    double remainingTime = 0;  // Milliseconds.
};

// Hears the store, on the main thread.
class IAPStoreListener {
public:
    virtual ~IAPStoreListener() = default;

    virtual void OnInitialized() = 0;
    virtual void OnInitializeFailed(StoreInitFailure reason, const std::string& message) = 0;
    // The player has paid. Complete closes the purchase; a pending one is delivered at each start until
    // somebody confirms it.
    enum class Result { Complete, Pending };
    virtual Result ProcessPurchase(const StoreProduct& purchase) = 0;
    virtual void OnPurchaseFailed(const StoreProduct& product, StoreFailureReason reason) = 0;
    // Somebody else has to agree first. What is bought then is delivered like anything else.
    virtual void OnDeferred(const StoreProduct& product) = 0;
    // The store has delivered again what the player owns, or couldn't.
    virtual void OnTransactionsRestored(bool success) = 0;
};

// A shop outside the game, where players pay with money.
class IAPStore {
public:
    virtual ~IAPStore() = default;

    struct Definition {
        std::string id;
        EProductType type;
    };
    // Tells the store what is sold. The listener hears whether it can begin, and then what was left open.
    virtual void Initialize(const std::vector<Definition>& products, IAPStoreListener& listener) = 0;
    // Everything that it knows of; empty until it has begun.
    virtual std::vector<StoreProduct> Products() const = 0;
    // Asks the player to pay. The listener hears how that ends, unless the store stays silent.
    virtual void InitiatePurchase(const std::string& productId) = 0;
    // Closes a purchase for good. Of what can be bought again the store keeps nothing.
    virtual void ConfirmPendingPurchase(const StoreProduct& purchase) = 0;

    // The store's own words for the last failure.
    virtual std::string LastErrorCode() const = 0;
    virtual std::string LastFailureDescription() const = 0;
    // None for a product that is no subscription of the player's.
    virtual std::optional<SubscriptionInfo> Subscription(const StoreProduct& product) const = 0;
};

// ---- Spare: the game does without these ----

std::string_view NameOf(EProductType type);
