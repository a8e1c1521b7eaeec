/*
 * Sells products without a payment and keeps the purchases in a JSON file. InitiatePurchase starts
 * Answer, which a frame later checks the request and the mood and goes on to Ask, Pay or Fail. Pay
 * writes the purchase down as open before Deliver hands it to the listener, and it stays open
 * until ConfirmPendingPurchase closes it. Begin delivers at the next start whatever is still open.
 * Initialize has to come first, since buying uses its products and listener.
 */
#include "standins/LocalStore.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "config/localization/LocalizationManager.h"
#include "engine/data/FileReader.h"
#include "engine/data/FileWriter.h"
#include "engine/data/Json.h"
#include "engine/data/Settings.h"
#include "shop/iap/IAPUtils.h"
#include "ui/popups/NoticeController.h"
#include "util/CommonUtils.h"
#include "util/DebugUtil.h"
#include "util/Utils.h"

namespace {

// A receipt, and the texts in it.
struct Receipt {
    std::string Store = "GooglePlay", TransactionID, Payload;
    FIELDS(Receipt, Store, TransactionID, Payload)
};
struct Payload {
    std::string json;
    FIELDS(Payload, json)
};
struct Content {
    std::string orderId, productId, priceInUSD, developerPayload;
    FIELDS(Content, orderId, productId, priceInUSD, developerPayload)
};
constexpr const char* trial = R"({"is_free_trial":false,"has_introductory_price_trial":false})";

constexpr double subscriptionTime = 30.0 * 24 * 60 * 60 * 1000;  // Milliseconds.

}  // namespace

LocalStore::Behaviour LocalStore::behaviour;

LocalStore::LocalStore(std::filesystem::path file, Price price)
    : file_(std::move(file)), price_(std::move(price)) {
    behaviour = Settings::Read<Behaviour>("Settings/LocalStore");
    const auto text = FileReader::Read(file_);
    if (!text) return;
    try {
        purchases_ = Json::Read<std::vector<Purchase>>(*text);
    } catch (const std::exception& error) {
        DebugUtil::LogError("{0}: {1}", file_.string(), error.what());
    }
}

void LocalStore::Save() const { FileWriter::Replace(file_, Json::Write(purchases_)); }

// A confirmed consumable isn't found, so it can be bought again; any other type is found for good,
// and Answer then reports a duplicate.
const LocalStore::Purchase* LocalStore::Find(const std::string& productId) const {
    const auto found = std::ranges::find_if(purchases_, [&](const Purchase& purchase) {
        return purchase.product == productId &&
               (purchase.isOpen || purchase.type != int(EProductType::CONSUMABLE));
    });
    return found == purchases_.end() ? nullptr : &*found;
}

// ---- Products ----

std::string LocalStore::PriceText(double price) const {
    if (behaviour.LocalStoreCurrency == "JPY") return fmt::format("¥{:.0f}", price);
    if (behaviour.LocalStoreCurrency != "EUR") return fmt::format("${:.2f}", price);
    std::string text = fmt::format("{:.2f} €", price);
    return text.replace(text.find('.'), 1, ",");
}

StoreProduct LocalStore::Describe(const Definition& definition) const {
    StoreProduct product{.id = definition.id, .type = definition.type, .title = definition.id};
    // Rounds to the currency's smallest unit, so that number and text agree: 4.99 dollars at a
    // rate of 0.92 are 4.5908, times 100 and a half more 459.58, cut to 459, thus 4.59. Yen have
    // no decimals.
    const int digits = behaviour.LocalStoreCurrency == "JPY" ? 1 : 100;
    const double exact = price_(product.id) * IAPUtils::RateOf(behaviour.LocalStoreCurrency);
    product.localizedPrice = double(std::int64_t(exact * digits + 0.5)) / digits;
    product.isoCurrencyCode = behaviour.LocalStoreCurrency;
    product.localizedPriceString = PriceText(product.localizedPrice);
    if (const Purchase* purchase = Find(product.id)) {
        product.transactionID = purchase->transaction;
        product.receipt = ReceiptOf(*purchase);
    }
    return product;
}

std::vector<StoreProduct> LocalStore::Products() const {
    std::vector<StoreProduct> products;
    for (const Definition& definition : products_) products.push_back(Describe(definition));
    return products;
}

// The texts nest: Payload holds JSON, its json field holds that of Content, and developerPayload
// is JSON once more. Whoever reads it has to parse level by level.
std::string LocalStore::ReceiptOf(const Purchase& purchase) const {
    const Content content{purchase.transaction, purchase.product,
                          fmt::format("{:.2f}", price_(purchase.product)), trial};
    const Payload payload{Json::Write(content)};
    return Json::Write(Receipt{.TransactionID = purchase.transaction, .Payload = Json::Write(payload)});
}

std::optional<SubscriptionInfo> LocalStore::Subscription(const StoreProduct& product) const {
    const Purchase* purchase = Find(product.id);
    if (!purchase || purchase->type != int(EProductType::SUBSCRIPTION)) return {};
    // Ten days after buying, twenty days or 1728000000 ms are left. At exactly thirty days it
    // counts as expired, and the remaining time never falls below zero.
    const double left = double(purchase->time) + subscriptionTime - double(Utils::TotalMilliseconds());
    return SubscriptionInfo{
        .isSubscribed = true, .isExpired = left <= 0, .remainingTime = std::max(0.0, left)};
}

// ---- Buying ----

void LocalStore::Initialize(const std::vector<Definition>& products, IAPStoreListener& listener) {
    products_ = products;
    // Only the address is kept, so the listener has to outlive the store's routines.
    listener_ = &listener;
    routines_.Start(Begin());
}

Routine LocalStore::Begin() {
    co_await NextFrame();
    listener_->OnInitialized();
    // Walks a copy, because Deliver can change purchases_ through the listener.
    for (const Purchase& purchase : std::vector(purchases_))
        if (purchase.isOpen) Deliver(purchase);
}

void LocalStore::InitiatePurchase(const std::string& productId) { routines_.Start(Answer(productId)); }

// The id comes by value, as the routine still needs it when its caller is gone. The order of the
// checks matters: an unknown or already owned product fails for that reason in every mood.
Routine LocalStore::Answer(std::string productId) {
    co_await NextFrame();
    const auto product = std::ranges::find(products_, productId, &Definition::id);
    if (product == products_.end())
        Fail(productId, StoreFailureReason::ProductUnavailable);
    else if (Find(productId))
        Fail(productId, StoreFailureReason::DuplicateTransaction);
    else if (behaviour.LocalStoreMood == StoreMood::Refuses)
        Fail(productId, behaviour.LocalStoreFailure);
    else if (behaviour.LocalStoreMood == StoreMood::IsSilent)
        co_return;
    else if (behaviour.LocalStoreAsks)
        Ask(Describe(*product));
    else
        Pay(productId);
}

void LocalStore::Ask(const StoreProduct& product) {
    const auto& texts = LocalizationManager::Instance();
    NoticeUIData question;
    question.DescString =
        texts.GetLocalizedStringWithFormat("&key.UI_trial_purchase", product.localizedPriceString);
    question.OKButtonText = texts.GetLocalizedString("&key.UI_button_yes");
    question.HasCancelButton = question.IsHighSortingOrder = true;
    question.OKCallback = Bound(this, [this, id = product.id] { Pay(id); });
    question.CancelCallback =
        Bound(this, [this, id = product.id] { Fail(id, StoreFailureReason::UserCancelled); });
    CommonUtils::OpenCommonConfirmWindow(question);
}

void LocalStore::Pay(const std::string& productId) {
    const auto product = std::ranges::find(products_, productId, &Definition::id);
    const std::int64_t now = Utils::TotalMilliseconds();
    // The list never shrinks, so its size tells apart two purchases of the same millisecond, as in
    // "LOCAL.1700000000000.3". Saved before the listener hears of it, the purchase survives a game
    // that is killed during delivery.
    purchases_.push_back(
        {fmt::format("LOCAL.{}.{}", now, purchases_.size()), productId, int(product->type), now});
    Save();
    const Purchase purchase = purchases_.back();
    if (behaviour.LocalStoreMood == StoreMood::DeliversLater)
        return listener_->OnDeferred(Describe(*product));
    Deliver(purchase);
    // The same transaction again, by which the listener can tell that it's no second purchase.
    if (behaviour.LocalStoreMood == StoreMood::DeliversTwice) Deliver(purchase);
}

void LocalStore::Deliver(const Purchase& purchase) {
    StoreProduct product = Describe({purchase.product, EProductType(purchase.type)});
    // Set here once more, because Describe finds no consumable that is closed already, as in a
    // second delivery, and could find another purchase of the same product.
    product.transactionID = purchase.transaction;
    product.receipt = ReceiptOf(purchase);
    if (listener_->ProcessPurchase(product) == IAPStoreListener::Result::Complete)
        ConfirmPendingPurchase(product);
}

void LocalStore::Fail(const std::string& productId, StoreFailureReason reason) {
    listener_->OnPurchaseFailed(Describe({productId, EProductType::CONSUMABLE}), reason);
}

void LocalStore::ConfirmPendingPurchase(const StoreProduct& purchase) {
    // Goes by transaction, as one product can have several. The purchase is closed but not
    // removed: Find still needs those that last. Confirming it twice changes nothing more.
    const auto found = std::ranges::find(purchases_, purchase.transactionID, &Purchase::transaction);
    if (found == purchases_.end()) return;
    found->isOpen = false;
    Save();
}
