// What a killed game, a silent server or a slow store has left open.

#include <utility>

#include "protocol/payment.pb.h"
#include "shop/PurchaseSubSystem.h"
#include "shop/iap/IAPManager.h"
#include "shop/iap/ServerReply.h"
#include "util/DebugUtil.h"

using namespace QuorraKit::Network::API::Protocol;

// Finishes payments that were paid for but not brought to their end. Recover gives way to a sale
// that is on, settles the open purchases one by one, and at last reports those that lack only the
// server's word. FindNumber serves Settle: it finds the payment number without which nothing can
// be verified. Clearing tried_ gives each transaction a new chance, also in a Recover that is
// still running, and hasLooked_ lets ProcessPurchase start one for late deliveries.
void IAPManager::CheckUnfulfilledPayments() {
    hasLooked_ = true;
    tried_.clear();
    if (!recovery_.IsRunning()) recovery_ = routines_.Start(Recover());
}

// Looks only into the book. A receipt with one of these two states means paid but not yet
// verified; a payment that the server has refused for good no longer counts.
bool IAPManager::IsProductAlreadyOwned(const std::string& productId) const {
    const UnfulfilledPayment* entry = book_.Find(productId);
    return entry && !entry->Receipt.empty() &&
           (entry->Is(PaymentStatus::PREPARED) || entry->Is(PaymentStatus::BEFORE_VERIFIED));
}

// One after the other. Whoever buys something now comes first.
Routine IAPManager::Recover() {
    // For a delivered T2 whose product has an unfinished T1 in the book, T1 comes first and T2
    // after it. OpenPurchase finds at least the delivered purchase itself, so its result can be
    // read unasked. A product that is being settled isn't marked as tried and keeps its turn.
    const auto next = [this]() -> std::optional<StoreProduct> {
        // Begins anew at each call: Settle erases from delivered_ and the store adds to it, so no
        // iterator may live through a wait.
        for (const auto& [transaction, purchase] : delivered_)
            for (const StoreProduct& each : {*OpenPurchase(purchase.id), purchase})
                if (!settling_.contains(each.id) && tried_.insert(each.transactionID).second) return each;
        return {};
    };
    co_await While([this] { return isPurchaseInProgress(); });
    while (const auto purchase = next()) {
        DebugUtil::Log("{0} is paid and still open: another try", purchase->id);
        co_await Settle(*purchase, false);
        co_await While([this] { return isPurchaseInProgress(); });
    }
    // Collected first, because Fulfill removes entries from the book that the loop walks through.
    // These have their goods and are closed at the store; what is still in delivered_ is left to
    // Settle.
    std::vector<std::string> given;
    for (const auto& [id, entry] : book_.All())
        if (entry.Is(PaymentStatus::VERIFIED) && !settling_.contains(id) &&
            PurchaseSubSystem::Instance().HasRecord(entry.TransactionId) &&
            !delivered_.contains(entry.TransactionId))
            given.push_back(id);
    for (const std::string& id : given) co_await Fulfill(id);
}

std::optional<StoreProduct> IAPManager::OpenPurchase(const std::string& productId) const {
    const UnfulfilledPayment* entry = book_.Find(productId);
    const bool isPaid = entry && !entry->Receipt.empty() && !entry->TransactionId.empty();
    if (isPaid && !PurchaseSubSystem::Instance().HasRecord(entry->TransactionId)) {
        // Built from the book, so that it works before the store has delivered anything.
        // Transaction and receipt are replaced, as those in the catalogue may be of another
        // purchase.
        StoreProduct purchase = GetProduct(productId).value_or(StoreProduct{.id = productId});
        purchase.transactionID = entry->TransactionId;
        purchase.receipt = entry->Receipt;
        return purchase;
    }
    for (const auto& [transaction, purchase] : delivered_)
        if (purchase.id == productId) return purchase;
    return {};
}

// The server may have verified this purchase before, under a number that this device has lost, or that
// belongs to another player by now.
Routine IAPManager::FindNumber(StoreProduct purchase, std::shared_ptr<bool> isFound) {
    // isFound is set after the last step alone. Each earlier return leaves it as it was, and
    // Settle then keeps the purchase open.
    const UnfulfilledPayment* entry = book_.Find(purchase.id);
    const bool isOthers =
        entry && !entry->TransactionId.empty() && entry->TransactionId != purchase.transactionID;
    if (isOthers) {  // One that is over, or that comes first.
        // The book has one place for a product. With T1 in it and T2 to be settled, T1 must be
        // given and fulfilled before T2 may have the place.
        if (!PurchaseSubSystem::Instance().HasRecord(entry->TransactionId)) co_return;
        co_await Fulfill(purchase.id);
        if (book_.Find(purchase.id)) co_return;
    }
    const auto list = Ask<SListUnfulfilledPayments>(CListUnfulfilledPayments());
    co_await Answered(list);
    if (!list->IsDone())
        co_return DebugUtil::LogWarning("unfulfilled payments: {0} {1}", ErrorCode_Name(list->code),
                                        list->reason);

    entry = book_.Find(purchase.id);
    std::string number, unused;
    // A number that already names this transaction wins. Otherwise one without a transaction is
    // taken, best the one in the book: with P2 there, a list of P1, P2, P3 ends at P2; without an
    // entry it ends at P3.
    for (const Payment& payment : list->answer.payments()) {
        if (payment.product_id().empty() || payment.payment_id().empty())
            DebugUtil::LogWarning("the server has a payment without a number or a product");
        if (payment.product_id() != purchase.id || payment.payment_id().empty()) continue;
        if (payment.transaction_id() == purchase.transactionID) number = payment.payment_id();
        const bool isKnown = entry && !unused.empty() && unused == entry->PaymentId;
        if (payment.transaction_id().empty() && !isKnown) unused = payment.payment_id();
    }
    if (number.empty()) number = unused;
    if (number.empty()) {
        CPreparePayment request;
        request.set_product_id(purchase.id);
        const auto reply = Ask<SPreparePayment>(request);
        co_await Answered(reply);
        if (reply->IsDone()) number = reply->answer.payment().payment_id();
    }
    if (number.empty()) co_return;

    entry = book_.Find(purchase.id);
    // Looked up again after the waits. An existing entry keeps its UserData; a new one gets what
    // the shop's table brings for the product.
    UnfulfilledPayment payment =
        entry
            ? *entry
            : UnfulfilledPayment{.ProductId = purchase.id,
                                 .UserData = PurchaseSubSystem::Instance().DeliveryOf(purchase.id).ToText()};
    payment.PaymentId = number;
    payment.TransactionId = purchase.transactionID;
    payment.Receipt = purchase.receipt;
    book_.Put(std::move(payment));
    *isFound = true;
}
