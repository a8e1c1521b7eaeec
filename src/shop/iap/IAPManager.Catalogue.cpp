// How the store begins, and what it knows of.

#include <fmt/format.h>

#include <algorithm>

#include "core/events/EventManager.h"
#include "core/events/SDKEvents.h"
#include "network/APIManager.h"
#include "protocol/bi.pb.h"
#include "shop/iap/IAPManager.h"
#include "shop/iap/IAPUtils.h"
#include "shop/iap/PurchaseReport.h"
#include "util/DebugUtil.h"

using Steps = QuorraKit::Network::API::Protocol::BiEventCommon;

// A store that couldn't begin is asked again as soon as there is a network. Once a minute it is said that
// something is still to be handed over.
Routine IAPManager::KeepTrying() {
    // Twelve rounds of 5 seconds make up the minute between two notices.
    constexpr int noticeEvery = 12;
    for (int round = 1;; ++round) {
        co_await Seconds(5);
        // An attempt that still runs isn't disturbed; OnInitializeFailed clears its flag, and the
        // next round may try again. Before Init has filled the list the count is 0, and nothing
        // happens.
        if (!IsInitialized() && !isInitializing_ && CountProducts(EProductType::CONSUMABLE) > 0 &&
            APIManager::Instance().HasNetwork()) {
            DebugUtil::Log("IAPManager: Re Init in IAPManager Coroutine");
            Begin();
        }
        if (round % noticeEvery) continue;
        for (const auto& [id, payment] : book_.All()) {
            if (!payment.pending) continue;
            // The event carries a copy, so a listener can keep it whatever becomes of the entry in
            // the book.
            EventManager::Instance()
                .Trigger<UnfulfilledPaymentPending>()
                .Data(std::make_shared<const UnfulfilledPayment>(payment))
                .Trigger();
            // One notice is enough, however many payments are pending.
            break;
        }
    }
}

void IAPManager::Init(std::vector<std::string> consumableProductIds,
                      std::vector<std::string> nonconsumableProductIds,
                      std::vector<std::string> subProductIds) {
    // Once the store has begun, its list of products stays. Until then a further call replaces the
    // list as a whole.
    if (IsInitialized()) return;
    products_.clear();
    const auto add = [this](const std::vector<std::string>& ids, EProductType type) {
        for (const std::string& id : ids) products_.push_back({id, type});
    };
    add(consumableProductIds, EProductType::CONSUMABLE);
    add(nonconsumableProductIds, EProductType::NONCONSUMABLE);
    add(subProductIds, EProductType::SUBSCRIPTION);
    Begin();
}

std::ptrdiff_t IAPManager::CountProducts(EProductType type) const {
    return std::ranges::count(products_, type, &IAPStore::Definition::type);
}

void IAPManager::Begin() {
    // An old purchase may come at once, and has to find its entry.
    book_.LoadUnfulfilledPayments();
    PurchaseReport::Send(
        Steps::IAP_STEP_INITIALIZE,
        {.data = fmt::format("consumableProductIdsCount = {} nonconsumableProductIdsCount = {}",
                             CountProducts(EProductType::CONSUMABLE),
                             CountProducts(EProductType::NONCONSUMABLE))});
    // Without consumables the store isn't asked, even if there are other products. KeepTrying
    // makes the same test and so doesn't come back to it.
    if (CountProducts(EProductType::CONSUMABLE) == 0) return;
    // Set before the call, because the store may answer from within it. Set afterwards, the flag
    // would outlast the answer and keep KeepTrying from another attempt.
    isInitializing_ = true;
    store_->Initialize(products_, *this);
}

void IAPManager::OnInitialized() {
    isInitializing_ = false;
    // Has to be set before the event below, as listeners who ask for products get none until
    // IsInitialized is true.
    isInitialized_ = true;
    for (const StoreProduct& product : store_->Products()) {
        // The store may list products that Init wasn't given; their receipts don't make them owned
        // here.
        const bool isSold = GetProductTypeByProductId(product.id) != EProductType::UNKNOWN;
        if (isSold && !product.receipt.empty()) owned_.insert(product.id);
        IAPUtils::LearnCurrency(product);
        DebugUtil::Log("IAPManager: {0} costs {1}", product.id, product.localizedPriceString);
    }
    EventManager::Instance().Trigger<IAPInitialized>().Trigger();
    PurchaseReport::Send(Steps::IAP_STEP_INITIALIZE_SUCCESS, {});
}

void IAPManager::OnInitializeFailed(StoreInitFailure reason, const std::string& message) {
    isInitializing_ = false;
    DebugUtil::LogWarning("IAPManager: OnInitializeFailed. Reason: {0}. Message: {1}", NameOf(reason),
                          message);
    PurchaseReport::Send(Steps::IAP_STEP_INITIALIZE_FAILURE,
                         {.data = std::string(NameOf(reason)) + (message.empty() ? "" : " " + message)});
}

std::vector<StoreProduct> IAPManager::GetAllProductInfo() const {
    // Before the store has begun there is simply an empty list, so GetProduct finds nothing then
    // either.
    return IsInitialized() ? store_->Products() : std::vector<StoreProduct>();
}

std::optional<StoreProduct> IAPManager::GetProduct(const std::string& productId) const {
    // The list is a copy that lives as long as the loop, so moving an entry out of it takes
    // nothing from the store.
    for (StoreProduct& product : GetAllProductInfo())
        if (product.id == productId) return std::move(product);
    return {};
}

EProductType IAPManager::GetProductTypeByProductId(const std::string& productId) const {
    // Searches the list given to Init and not the store's, so it answers even before the store has
    // begun.
    const auto product = std::ranges::find(products_, productId, &IAPStore::Definition::id);
    return product == products_.end() ? EProductType::UNKNOWN : product->type;
}
