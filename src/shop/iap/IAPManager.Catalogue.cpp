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

static bool Has(const std::vector<std::string>& ids, const std::string& id) {
    return std::ranges::find(ids, id) != ids.end();
}

// A store that couldn't begin is asked again as soon as there is a network. Once a minute it is said that
// something is still to be handed over.
Routine IAPManager::KeepTrying() {
    constexpr int noticeEvery = 12;
    for (int round = 1;; ++round) {
        co_await Seconds(5);
        if (!IsInitialized() && !isInitializing_ && !consumableProductIds_.empty() &&
            APIManager::Instance().HasNetwork()) {
            DebugUtil::Log("IAPManager: Re Init in IAPManager Coroutine");
            Init(consumableProductIds_, nonconsumableProductIds_, subProductIds_);
        }
        if (round % noticeEvery) continue;
        for (const auto& [id, payment] : book_.All()) {
            if (!payment.pending) continue;
            EventManager::Instance()
                .Trigger<UnfulfilledPaymentPending>()
                .Data(std::make_shared<const UnfulfilledPayment>(payment))
                .Trigger();
            break;
        }
    }
}

void IAPManager::Init(std::vector<std::string> consumableProductIds,
                      std::vector<std::string> nonconsumableProductIds,
                      std::vector<std::string> subProductIds) {
    if (IsInitialized()) return;
    consumableProductIds_ = std::move(consumableProductIds);
    nonconsumableProductIds_ = std::move(nonconsumableProductIds);
    subProductIds_ = std::move(subProductIds);
    // An old purchase may come at once, and has to find its entry.
    book_.LoadUnfulfilledPayments();
    PurchaseReport::Send(
        Steps::IAP_STEP_INITIALIZE,
        {.data = fmt::format("consumableProductIdsCount = {} nonconsumableProductIdsCount = {}",
                             consumableProductIds_.size(), nonconsumableProductIds_.size())});
    if (consumableProductIds_.empty()) return;
    std::vector<IAPStore::Definition> products;
    const auto add = [&](const std::vector<std::string>& ids, EProductType type) {
        for (const std::string& id : ids) products.push_back({id, type});
    };
    add(consumableProductIds_, EProductType::CONSUMABLE);
    add(nonconsumableProductIds_, EProductType::NONCONSUMABLE);
    add(subProductIds_, EProductType::SUBSCRIPTION);
    isInitializing_ = true;
    store_->Initialize(products, *this);
}

void IAPManager::OnInitialized() {
    isInitializing_ = false;
    isInitialized_ = true;
    for (const StoreProduct& product : store_->Products()) {
        if (auto* owned = OwnedOf(GetProductTypeByProductId(product.id)))
            (*owned)[product.id] = !product.receipt.empty();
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
    return IsInitialized() ? store_->Products() : std::vector<StoreProduct>();
}

std::optional<StoreProduct> IAPManager::GetProduct(const std::string& productId) const {
    for (StoreProduct& product : GetAllProductInfo())
        if (product.id == productId) return std::move(product);
    return {};
}

EProductType IAPManager::GetProductTypeByProductId(const std::string& productId) const {
    if (Has(consumableProductIds_, productId)) return EProductType::CONSUMABLE;
    if (Has(nonconsumableProductIds_, productId)) return EProductType::NONCONSUMABLE;
    return Has(subProductIds_, productId) ? EProductType::SUBSCRIPTION : EProductType::UNKNOWN;
}
