// What the store says that the player has, and what the server thinks of it.

#include <algorithm>

#include "engine/data/Json.h"
#include "protocol/payment.pb.h"
#include "shop/iap/IAPManager.h"
#include "shop/iap/ServerReply.h"
#include "util/DebugUtil.h"

using namespace QuorraKit::Network::API::Protocol;

// Tells what the player has by the store's account, and asks the server to confirm what lasts.
// GetOwnedProducts builds its map anew from owned_ at every call. For the check by receipt, the
// catalogue is cut down to products with a receipt that last, subscriptions having to pass a
// reading of the receipt and the store's own answer. The server's confirmation then goes to
// checkProductIds_, which also serves as the answer when no request can be made.
std::map<std::string, EProductType> IAPManager::GetOwnedProducts() const {
    std::map<std::string, EProductType> owned;
    for (const std::string& id : owned_) owned[id] = GetProductTypeByProductId(id);
    return owned;
}

bool IAPManager::HasOwnedProduct(const std::string& productId) const {
    return GetOwnedProducts().contains(productId);
}

// ---- Subscriptions ----

namespace {

// The parts of a receipt that are looked at. Each is a text with the next one in it.
struct ReceiptText {
    std::string Store, Payload;
    FIELDS(ReceiptText, Store, Payload)
};
struct PayloadText {
    std::string json;
    FIELDS(PayloadText, json)
};
struct PurchaseText {
    std::string developerPayload;
    FIELDS(PurchaseText, developerPayload)
};
struct TrialText {
    // Optional, because the check below asks whether both are there, not what they say: two values
    // of false pass.
    std::optional<bool> is_free_trial, has_introductory_price_trial;
    FIELDS(TrialText, is_free_trial, has_introductory_price_trial)
};

}  // namespace

// Opens the receipt from the outside in. An exception at any layer ends as false, so a caller
// needs no handling for a damaged receipt.
bool IAPManager::CheckIfProductIsAvailableForSubscriptionManager(const std::string& receipt) {
    try {
        const auto envelope = Json::Read<ReceiptText>(receipt);
        if (envelope.Payload.empty()) return false;
        if (envelope.Store == "GooglePlay") {
            // The inner Read comes first: Payload gives json, and json gives the developerPayload
            // that is read next.
            const auto purchase = Json::Read<PurchaseText>(Json::Read<PayloadText>(envelope.Payload).json);
            const auto trial = Json::Read<TrialText>(purchase.developerPayload);
            return trial.is_free_trial && trial.has_introductory_price_trial;
        }
        return envelope.Store == "AppleAppStore" || envelope.Store == "AmazonApps" ||
               envelope.Store == "MacAppStore";
    } catch (const std::exception&) {
        return false;
    }
}

// Asks the store last, after the catalogue, the type and the receipt have agreed. A result that
// isn't empty is therefore a subscription that runs now.
std::optional<SubscriptionInfo> IAPManager::GetAvailableSubscriptionInfo(const std::string& productId) const {
    const auto product = GetProduct(productId);
    if (!product || product->type != EProductType::SUBSCRIPTION ||
        !CheckIfProductIsAvailableForSubscriptionManager(product->receipt))
        return {};
    auto info = store_->Subscription(*product);
    if (!info || !info->isSubscribed || info->isExpired) return {};
    DebugUtil::Log("IAPManager: ExpireDate = {0}, FreeTrialPerio = {1}, SubscriptionPeriod = {2}",
                   info->expireDate, info->freeTrialPeriod, info->subscriptionPeriod);
    return info;
}

std::vector<StoreProduct> IAPManager::GetAvailableSubscriptionAndNonConsumableProducts() const {
    std::vector<StoreProduct> products = GetAllProductInfo();
    // True means that the product goes. One that is bought once stays by its type alone, without a
    // question about subscriptions, but it too needs a receipt. A consumable goes, since
    // GetAvailableSubscriptionInfo gives nothing for its type.
    std::erase_if(products, [this](const StoreProduct& product) {
        const bool lasts = product.type == EProductType::NONCONSUMABLE ||
                           GetAvailableSubscriptionInfo(product.id).has_value();
        return product.receipt.empty() || !lasts;
    });
    return products;
}

// ---- Restoring ----

static void AddLive(std::vector<std::string>& ids, const std::string& id) {
    if (std::ranges::find(ids, id) == ids.end()) ids.push_back(id);
}

static bool IsLive(const SCheckSubPayments::SubscriptionResult& result) {
    return !result.product_id().empty() && result.remaining_time() != 0;
}

// What is confirmed counts, whatever else has failed.
static Routine AskForEach(std::vector<StoreProduct> products, Callback<std::vector<std::string>, bool> over) {
    // The requests are all made before the first wait. replies[i] belongs to products[i], so the
    // two must keep the same order. The products come by value, because the routine outlives the
    // call that started it.
    std::vector<std::shared_ptr<ServerReply<SCheckSubPayments>>> replies;
    for (const StoreProduct& product : products) {
        CCheckSubPayments request;
        request.set_product_id(product.id);
        request.set_receipt(product.receipt);
        request.set_purchase_type(product.type == EProductType::NONCONSUMABLE
                                      ? CCheckSubPayments::NONCONSUMABLE
                                      : CCheckSubPayments::SUBSCRIPTION);
        replies.push_back(Ask<SCheckSubPayments>(request));
    }
    std::vector<std::string> confirmed;
    bool isComplete = true;
    for (std::size_t i = 0; i < replies.size(); ++i) {
        co_await Answered(replies[i]);
        // One failure is remembered to the end, but the loop goes on. If the second of three
        // fails, the first and the third can still be confirmed, and the caller hears false.
        isComplete = isComplete && replies[i]->IsDone();
        // One live result is enough. What is noted is the id that was asked for; AskForAll, which
        // asks for no product by name, takes the ids from the answer.
        if (std::ranges::any_of(replies[i]->answer.subscriptions(), IsLive))
            AddLive(confirmed, products[i].id);
    }
    over(confirmed, isComplete);
}

static Routine AskForAll(Callback<std::vector<std::string>, bool> over) {
    const auto reply = Ask<SCheckSubPayments>(CCheckSubPayments());
    co_await Answered(reply);
    std::vector<std::string> confirmed;
    for (const auto& result : reply->answer.subscriptions())
        if (IsLive(result)) AddLive(confirmed, result.product_id());
    over(confirmed, reply->IsDone());
}

void IAPManager::CheckSubscriptionAndNonConsumableState(bool ignoreReceipt, Checked checkCompleted) {
    const bool hasNetwork = APIManager::Instance().HasNetwork();
    // Without network, or while a request for everything is on its way, the caller gets the list
    // of the last check at once.
    if (!hasNetwork || isCheckRequestLocked_) return checkCompleted(checkProductIds_, hasNetwork);
    const auto over = [this, checkCompleted](std::vector<std::string> confirmed, bool isComplete) {
        isCheckRequestLocked_ = false;
        didCheckSubscribeState_ = isComplete;
        // A failed check that confirms nothing leaves the old list: {a} stays {a}. A complete one
        // that confirms nothing empties it.
        if (isComplete || !confirmed.empty()) checkProductIds_ = std::move(confirmed);
        checkCompleted(checkProductIds_, isComplete);
    };
    const auto products = GetAvailableSubscriptionAndNonConsumableProducts();
    // No receipt means no question for the server: the check counts as done, and the list stays as
    // it was.
    if (!ignoreReceipt && products.empty()) {
        didCheckSubscribeState_ = true;
        return checkCompleted(checkProductIds_, true);
    }
    // Set before the start, because `over` takes it back. A check by receipt locks nothing, so
    // several of them may run at once.
    isCheckRequestLocked_ = ignoreReceipt;
    routines_.Start(ignoreReceipt ? AskForAll(over) : AskForEach(products, over));
}

void IAPManager::RestorePurchases(Checked restoreCompleted) {
    // The callback is kept after its use, since OnTransactionsRestored may also come from the
    // store itself.
    if (restoreCompleted) restoreCompleted_ = std::move(restoreCompleted);
    OnTransactionsRestored(true);
}

// What it has delivered counts when the server confirms it.
void IAPManager::OnTransactionsRestored(bool success) {
    if (success) return CheckSubscriptionAndNonConsumableState(false, restoreCompleted_);
    DebugUtil::LogWarning("IAPManager: the store couldn't restore anything");
    restoreCompleted_({}, false);
}
