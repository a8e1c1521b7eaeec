/*
 * Leads a purchase from the player's wish to its close at the store. Buy prepares it with the
 * server, notes it in the book and asks the store, which answers through ProcessPurchase or
 * OnPurchaseFailed. Settle then verifies, gives the goods, waits for the disk, closes and reports.
 * Whoever waits is in sale_, and the one who empties it makes the single callback, so a routine
 * compares sale_ with its own sale after a wait. settling_ keeps two routines off the same
 * product, and book entries are looked up anew after waits, as they may have changed.
 */
#include "shop/iap/IAPManager.h"

#include <fmt/format.h>

#include <cmath>
#include <stdexcept>
#include <utility>

#include "network/BIManager.h"
#include "protocol/bi.pb.h"
#include "protocol/payment.pb.h"
#include "shop/PurchaseSubSystem.h"
#include "shop/iap/PurchaseReport.h"
#include "shop/iap/ServerReply.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageCommon.h"
#include "util/DebugUtil.h"
#include "util/StringUtils.h"
#include "util/Utils.h"

using namespace QuorraKit::Network::API::Protocol;
using Steps = BiEventCommon;
using Reason = StoreFailureReason;

namespace {

// Keeps others away from a product as long as its purchase is on its way.
class Mark {
public:
    // The set must outlive the Mark. In a routine the Mark goes with the routine's frame, so the
    // product is free again after any co_return, and also when the routine is ended from outside.
    Mark(std::set<std::string>& products, std::string product)
        : products_(products), product_(std::move(product)) {
        products_.insert(product_);
    }
    ~Mark() { products_.erase(product_); }
    // A copy would free the product at its own end, while the first one still holds it.
    Mark(const Mark&) = delete;

private:
    std::set<std::string>& products_;
    const std::string product_;
};

// "4.99" dollars; nothing for anything else.
int CentsIn(const std::string& price) {
    // Stays negative when nothing can be read, so that bad text and negative prices end in the
    // same branch.
    float dollars = -1;
    try {
        dollars = StringUtils::Parse<float>(price);
    } catch (const std::exception&) {
    }
    // 4.99 as a float times 100 lies just below 499, and cutting it off would give 498. The upper
    // limit keeps the product within an int; NaN fails both comparisons.
    if (dollars >= 0 && dollars < 1e6) return int(std::nearbyint(dollars * 100));
    DebugUtil::LogError("IAPManager: \"{0}\" is no price", price);
    return 0;
}

// Whether the server says by this that nothing more will come of a payment.
bool IsFinal(int code) {
    // Rests on the order of the codes: both ends count, and so does whatever the protocol puts
    // between them. Verify and Fulfill give a payment up by this.
    return code >= PAYMENT_NOT_EXISTS_ERROR && code <= PAYMENT_VERIFY_PURCHASE_CANCELED;
}

PurchaseSubSystem& Goods() { return PurchaseSubSystem::Instance(); }

}  // namespace

IAPManager::IAPManager(std::unique_ptr<IAPStore> store) : store_(std::move(store)) {
    routines_.Start(KeepTrying());
}

// ---- Buying ----

void IAPManager::PurchaseProduct(const std::string& productId, PurchaseResult callback,
                                 const std::string& attribution, const std::string& userData) {
    PurchaseReport::Send(Steps::IAP_STEP_START, {.product = productId});
    const auto product = GetProduct(productId);
    // Runs within this call alone, hence the references. It leaves sale_ as it is, so a refused
    // second wish doesn't disturb the purchase that is on.
    const auto refuse = [&](Reason reason) { callback(false, productId, {}, reason); };
    if (!IsInitialized()) {
        DebugUtil::Log("IAPManager: PurchaseProduct {0} failed. Not initialized.", productId);
        return refuse(Reason::PurchasingUnavailable);
    }
    // Putting a new sale over the old one would lose the first caller's callback.
    if (isPurchaseInProgress()) return refuse(Reason::DuplicateTransaction);
    if (!product || !product->availableToPurchase) {
        DebugUtil::Log(
            "IAPManager: PurchaseProduct: FAILED. Not purchasing product, either is not found or is "
            "not available for purchase productId = {0}",
            productId);
        return refuse(Reason::ProductUnavailable);
    }
    // A new object for each try. The routines compare the pointer and not the product, so what is
    // left of an old try can't end a new one for the same product.
    sale_ = std::make_shared<Sale>(Sale{productId, attribution, std::move(callback)});
    routines_.Start(LosePatience(sale_));
    routines_.Start(Buy(sale_, userData));
}

// A store may never answer, and the window that waits for it can go before that, with its scene.
Routine IAPManager::LosePatience(std::shared_ptr<Sale> sale) {
    // If a sale ends after 10 seconds and another begins at 20, the first timer finds a different
    // sale_ at 50 and does nothing. The second sale has its own, until 70.
    co_await RealSeconds(patience);
    if (sale_ == sale) StopWaiting();
}

// Whoever waits may give up at any moment: then the store isn't asked any more.
Routine IAPManager::Buy(std::shared_ptr<Sale> sale, std::string userData) {
    const std::string id = sale->product;
    // Settle may have given the goods to this very sale, as GiveGoods looks at the product. Then
    // sale_ is empty, and nothing new is bought.
    co_await While([this, id] { return settling_.contains(id); });  // The end of that may be the answer.
    if (sale_ != sale) co_return;
    while (const auto open = OpenPurchase(id)) {  // An old one may hide another that he has just paid for.
        // Asked before Settle, which changes the answer. If the player had nothing for the old
        // purchase, settling it was this sale's answer, and Buy ends. If he had the goods, it was
        // only closed at the store, and the loop looks for the next one.
        const bool isGiven = Goods().HasRecord(open->transactionID);
        co_await Settle(*open, false);
        if (!isGiven || sale_ != sale) co_return;
    }
    // A fulfilled entry is removed, and the buying goes on. One that remains would be overwritten
    // by the new payment, so the sale ends instead.
    if (book_.Find(id) && !book_.Find(id)->Receipt.empty()) {  // Only the server hasn't heard the end of it.
        co_await Fulfill(id);
        if (sale_ == sale && book_.Find(id)) EndSale(id, Reason::ProductUnavailable);
    }
    if (sale_ != sale) co_return;

    CPreparePayment request;
    request.set_product_id(id);
    const auto reply = Ask<SPreparePayment>(request);
    co_await Answered(reply);
    const std::string& number = reply->answer.payment().payment_id();
    // An answer without a number counts as a failure, because the server verifies by that number.
    const bool isPrepared = reply->IsDone() && !number.empty();
    PurchaseReport::Send(
        Steps::IAP_STEP_PREPARE,
        {.product = id, .payment = isPrepared ? number : "", .data = isPrepared ? "success" : reply->reason});
    if (sale_ != sale) co_return;
    if (!isPrepared) {
        DebugUtil::LogWarning("IAPManager: prepare purchase failed with errno = {0} errmsg = {1}",
                              int(reply->code), reply->reason);
        EndSale(id, Reason::ProductUnavailable);
        co_return;
    }
    // In the book before the store is asked: a purchase that arrives after the game was killed
    // finds its number and its UserData there.
    book_.Put({.PaymentId = number, .ProductId = id, .UserData = userData});
    PurchaseReport::Send(Steps::IAP_STEP_INITIATE, {.product = id});
    // Set before the call: an answer from within it would otherwise count as belonging to an
    // earlier try.
    sale->isAsked = true;
    store_->InitiatePurchase(id);
}

// sale_ is emptied before the callback runs, so the callback may start the next purchase at once.
// A wait for another product isn't touched.
void IAPManager::EndSale(const std::string& productId, Reason reason) {
    if (sale_ && sale_->product == productId)
        std::exchange(sale_, nullptr)->callback(false, productId, {}, reason);
}

// Before the store is asked nothing can have been paid, and the reason says so. Afterwards the
// money may be gone already, so the caller hears of a pending purchase. The routines aren't
// stopped; they notice it by sale_.
void IAPManager::StopWaiting() {
    if (sale_)
        EndSale(std::string(sale_->product),
                sale_->isAsked ? Reason::ExistingPurchasePending : Reason::ProductUnavailable);
}

// ---- The store's answers ----

// What comes before the store was asked belongs to an earlier try.
bool IAPManager::IsAwaited(const std::string& productId) const {
    return sale_ && sale_->isAsked && sale_->product == productId;
}

// What is bought once, and isn't in the book, comes back by restoring.
IAPStoreListener::Result IAPManager::ProcessPurchase(const StoreProduct& purchase) {
    const std::string& id = purchase.id;
    const EProductType type = GetProductTypeByProductId(id);
    if (type != EProductType::UNKNOWN) owned_.insert(id);
    PurchaseReport::Send(Steps::IAP_STEP_CALLBACK,
                         {.product = id, .data = purchase.receipt, .transaction = purchase.transactionID});
    UnfulfilledPayment* entry = book_.Find(id);
    // Answered with Complete, the store has nothing left open, and the server isn't asked here. A
    // consumable without an entry goes on, and FindNumber gets it a number.
    if (!entry && (type == EProductType::NONCONSUMABLE || type == EProductType::SUBSCRIPTION)) {
        PurchaseReport::Send(Steps::IAP_STEP_CALLBACK, {.product = id, .data = "purchase_not_in_progress"});
        return Result::Complete;
    }
    // Kept even when the goods were given before: a game killed between the saving and Close gets
    // the purchase again, and it still has to be closed.
    delivered_[purchase.transactionID] = purchase;
    const bool isNew = !Goods().HasRecord(purchase.transactionID);
    const bool isExpected = isNew && IsAwaited(id);
    // The entry takes this purchase if it has no receipt yet or names the same transaction.
    // Otherwise it holds another paid one, whose receipt would be lost. It is saved at once,
    // before the server is asked.
    if (isNew && entry && (entry->Receipt.empty() || entry->TransactionId == purchase.transactionID)) {
        entry->TransactionId = purchase.transactionID;
        entry->Receipt = purchase.receipt;
        entry->pending = !isExpected;
        book_.SaveUnfulfilledPayments();
    }
    // Whoever waits is served directly. Anything else goes to Recover, but not before the home has
    // looked for the first time; until then it stays in delivered_.
    if (isExpected && !settling_.contains(id))
        routines_.Start(Settle(purchase, true));
    else if (hasLooked_ && !recovery_.IsRunning())
        recovery_ = routines_.Start(Recover());
    // Pending keeps the purchase open at the store until Close confirms it.
    return Result::Pending;
}

// A duplicate is a purchase that is still open. It may be one that the player has nothing for yet.
void IAPManager::OnPurchaseFailed(const StoreProduct& product, Reason reason) {
    std::string text = fmt::format("OnPurchaseFailed product = {} reason = {} error_code = {}", product.id,
                                   NameOf(reason), store_->LastErrorCode());
    if (const std::string description = store_->LastFailureDescription(); !description.empty())
        text += " description = " + description;
    if (reason == Reason::UserCancelled)
        DebugUtil::Log("{0}", text);
    else
        DebugUtil::LogWarning("{0}", text);
    PurchaseReport::Send(Steps::IAP_STEP_FAILURE,
                         {.product = product.id,
                          .data = std::string(NameOf(reason)) + (reason == Reason::Unknown ? text : "")});
    // The report above goes out in any case. From here on it is about the one who waits, and if
    // the product is being settled, Settle brings his answer.
    if (!IsAwaited(product.id) || settling_.contains(product.id)) return;
    const auto known = GetProduct(product.id);
    // A consumable that still has a receipt was bought and not yet closed at the store.
    const bool isOpen = known && known->type == EProductType::CONSUMABLE && !known->receipt.empty();
    if (reason == Reason::DuplicateTransaction && isOpen) {
        delivered_[known->transactionID] = *known;
        // With a record, the sale ends with a no, and Settle merely closes the old purchase.
        // Without one the sale stays, and Settle can still answer it with the goods.
        if (Goods().HasRecord(known->transactionID)) {  // The player has it, and only the store doesn't know.
            PurchaseReport::Send(Steps::IAP_STEP_FAILURE,
                                 {.product = product.id, .data = "duplicate_transaction_not_owned_confirm"});
            EndSale(product.id, reason);
        }
        routines_.Start(Settle(*known, false));
    } else {
        EndSale(product.id, reason);
    }
}

// It comes when somebody else has agreed, such as a parent, or never.
void IAPManager::OnDeferred(const StoreProduct& product) {
    // The sale isn't ended here: it waits on until LosePatience, and a consent that comes later
    // arrives through ProcessPurchase like any other delivery.
    DebugUtil::Log("Purchase deferred: {0}", product.id);
    BIManager::Instance().SendException(std::runtime_error("a purchase waits for somebody's consent"));
}

// ---- From the store's delivery to its end ----

// What isn't stays open at the store: a later table may know it again.
bool IAPManager::IsKnown(const std::string& id) {
    // A no also ends the sale. Settle asks again after its waits, before it gives anything.
    if (Goods().IsSold(id)) return true;
    DebugUtil::LogError("{0} is paid, and nobody knows what it is", id);
    PurchaseReport::Send(Steps::IAP_STEP_FAILURE, {.product = id, .data = "not_available_to_purchase"});
    EndSale(id, Reason::ProductUnavailable);
    return false;
}

// Can be called again for the same purchase at any stage: a record of the transaction skips the
// giving, and a verified entry skips the server. The purchase comes by value, as its place in
// delivered_ may be gone after a wait.
Routine IAPManager::Settle(StoreProduct purchase, bool isExpected) {
    const std::string id = purchase.id;
    const Mark mark(settling_, id);
    if (!IsKnown(id)) co_return;
    if (!Goods().HasRecord(purchase.transactionID)) {
        const UnfulfilledPayment* entry = book_.Find(id);
        // Verified but without a record: the server has agreed, and the player's progress doesn't
        // have the goods. They are given without asking again, at the price in the shop's table.
        const bool isVerified =
            entry && entry->TransactionId == purchase.transactionID && entry->Is(PaymentStatus::VERIFIED);
        const auto verdict = std::make_shared<Verdict>();
        if (isVerified)
            verdict->cents = Goods().CentsOf(id);
        else {
            // Shared, because a Routine hands no result back. If no number is found, the verdict
            // stays as it began, neither verified nor final.
            const auto isReady = std::make_shared<bool>(isExpected);
            if (!isExpected) co_await FindNumber(purchase, isReady);
            if (*isReady) co_await Verify(purchase, verdict);
        }
        // Without a final word the purchase stays open at the store, for a later try. With one,
        // the entry is removed and the store closes the purchase, though no goods were given.
        if (!isVerified && !verdict->isVerified) {
            EndSale(id, verdict->reason);
            if (!verdict->isFinal) co_return;
            co_await Fulfill(id);
            Close(purchase);
            co_return;
        }
        if (!IsKnown(id)) co_return;  // Other tables may have come meanwhile.
        GiveGoods(purchase, verdict->cents);
    }
    // The store may forget the purchase when nothing else can. Other progress may have taken the place of
    // what has just been saved.
    while (true) {
        // The flag is shared, since the callback may come when this routine has ended. Usually one
        // round is enough. If the record is missing after the saving, the goods are given into the
        // present progress, and that has to be saved too before the store may forget the purchase.
        const auto isSaved = std::make_shared<bool>(false);
        StorageManager::Instance().AfterSaved([isSaved] { *isSaved = true; });
        co_await Until([isSaved] { return *isSaved; });
        if (Goods().HasRecord(purchase.transactionID)) break;
        if (!IsKnown(id)) co_return;
        GiveGoods(purchase, Goods().CentsOf(id));
    }
    Close(purchase);
    const UnfulfilledPayment* entry = book_.Find(id);  // The entry may be that of a new purchase.
    if (entry && entry->TransactionId == purchase.transactionID) co_await Fulfill(id);
}

// Asks the server up to four times, and stops at a yes or a final no. Two silent replies and then
// a success make three requests. An early return leaves the verdict untouched, so the purchase
// stays open.
Routine IAPManager::Verify(StoreProduct purchase, std::shared_ptr<Verdict> verdict) {
    UnfulfilledPayment* entry = book_.Find(purchase.id);
    if (!entry || purchase.transactionID.empty() || purchase.receipt.empty()) {
        DebugUtil::LogError("IAPManager: verify purchase productId {0} failed ! check arguments",
                            purchase.id);
        co_return;
    }
    entry->TransactionId = purchase.transactionID;
    entry->Receipt = purchase.receipt;
    // Saved before the question, so that a game killed during the wait still has the receipt and
    // the transaction.
    entry->Status = int(PaymentStatus::BEFORE_VERIFIED);
    book_.SaveUnfulfilledPayments();

    CVerifyPayment request;
    request.set_payment_id(entry->PaymentId);
    request.set_transaction_id(purchase.transactionID);
    request.set_receipt(purchase.receipt);
    request.set_iso_currency_code(purchase.isoCurrencyCode);
    request.set_localized_price(fmt::format("{}", purchase.localizedPrice));
    // An old purchase that nobody waits for goes without attribution.
    if (sale_ && sale_->product == purchase.id) request.set_attribution(sale_->attribution);
    for (int left = 4; left > 0 && !verdict->isVerified && !verdict->isFinal; --left) {
        const auto reply = Ask<SVerifyPayment>(request);
        co_await Answered(reply);
        const Payment& payment = reply->answer.payment();
        const std::string result = !reply->IsDone()         ? reply->reason
                                   : payment.is_duplicate() ? "duplicate"
                                                            : "success";
        PurchaseReport::Send(Steps::IAP_STEP_VERIFY,
                             {purchase.id, request.payment_id(), result, purchase.transactionID});
        if (payment.is_duplicate()) DebugUtil::LogWarning("{0} was verified before", purchase.id);
        // A duplicate counts as verified too. Whether the player has the goods already is decided
        // by the record, which Settle has asked before.
        verdict->isVerified = reply->IsDone();
        if (reply->IsDone()) {
            verdict->cents = CentsIn(payment.price_u_s());
            PurchaseReport::TellOthers(purchase, payment);
        } else if (reply->code == PAYMENT_VERIFY_PURCHASE_PENDING) {
            verdict->reason = Reason::ExistingPurchasePending;
            SetPending(purchase.id, false);  // The store has only heard of it.
        } else if (IsFinal(reply->code)) {
            verdict->isFinal = true;
            verdict->reason = reply->code == PAYMENT_VERIFY_PURCHASE_CANCELED ? Reason::UserCancelled
                                                                              : Reason::PaymentDeclined;
        }
    }
    // Found anew after the waits. The failure is saved so that Fulfill removes the entry even if
    // the server doesn't answer it.
    entry = book_.Find(purchase.id);
    if (!entry || !verdict->isFinal) co_return;
    entry->Status = int(PaymentStatus::VERIFYFAILED);
    book_.SaveUnfulfilledPayments();
}

void IAPManager::SetPending(const std::string& productId, bool isPending) {
    UnfulfilledPayment* entry = book_.Find(productId);
    if (!entry || entry->pending == isPending) return;
    entry->pending = isPending;
    book_.SaveUnfulfilledPayments();
}

// All in one call, so that a killed game finds either everything or nothing of it.
void IAPManager::GiveGoods(const StoreProduct& purchase, int cents) {
    UnfulfilledPayment* entry = book_.Find(purchase.id);
    // An entry of another transaction lends neither its UserData nor its place: it would be marked
    // as verified though the server hasn't seen it.
    if (entry && entry->TransactionId != purchase.transactionID) entry = nullptr;  // Another purchase.
    const UnfulfilledPayment payment =
        entry ? *entry
              : UnfulfilledPayment{.ProductId = purchase.id,
                                   .TransactionId = purchase.transactionID,
                                   .UserData = Goods().DeliveryOf(purchase.id).ToText()};
    // No wait may come between here and the end, or a save could catch the goods without the
    // revenue.
    const Delivery delivery = Goods().Give(payment);
    if (const auto common = StorageManager::Instance().GetStorage<StorageCommon>()) {
        common->RevenueUSDCents += std::uint64_t(cents);
        common->ActiveData.ActiveRevenueUSDCents += std::uint64_t(cents);
        common->LastRevenueTime = std::uint64_t(Utils::TotalMilliseconds());
        common->RevenueCount += 1;
    }
    if (entry) {
        entry->Status = int(PaymentStatus::VERIFIED);
        book_.SaveUnfulfilledPayments();
    }
    // Last, so that the callback finds everything in place. The product decides and not the
    // transaction: an older purchase may answer whoever waits now. If nobody does, the goods are
    // shown later.
    if (sale_ && sale_->product == purchase.id)
        std::exchange(sale_, nullptr)->callback(true, purchase.id, delivery, Reason::Unknown);
    else
        Goods().ShowLater(purchase.id, delivery);
}

void IAPManager::Close(const StoreProduct& purchase) {
    // Call it when the goods are saved or the server has refused for good, since the store won't
    // bring the purchase again. A consumable leaves owned_, as it is used up and can be bought
    // anew; the others stay.
    store_->ConfirmPendingPurchase(purchase);
    delivered_.erase(purchase.transactionID);
    if (GetProductTypeByProductId(purchase.id) == EProductType::CONSUMABLE) owned_.erase(purchase.id);
}

// The entry stays until the server has heard of it, or knows better.
Routine IAPManager::Fulfill(std::string productId) {
    const UnfulfilledPayment* entry = book_.Find(productId);
    if (!entry) co_return;
    // A copy, because the entry may be replaced or removed during the wait.
    const UnfulfilledPayment payment = *entry;
    CFulfillPayment request;
    request.set_payment_id(payment.PaymentId);
    const auto reply = Ask<SFulfillPayment>(request);
    co_await Answered(reply);
    PurchaseReport::Send(Steps::IAP_STEP_FULFILL,
                         {productId, payment.PaymentId, reply->IsDone() ? "success" : reply->reason,
                          payment.TransactionId.empty() ? "null" : payment.TransactionId});
    if (!reply->IsDone())
        DebugUtil::Log("IAPManager: fulfill purchase productId {0} failed with errno = {1} errmsg = {2}",
                       productId, int(reply->code), reply->reason);
    // A failed verification is over whatever the server replies. Otherwise a lost answer keeps the
    // entry, and Recover or the next Buy asks again.
    const bool isOver = reply->IsDone() || payment.Is(PaymentStatus::VERIFYFAILED) || IsFinal(reply->code);
    entry = book_.Find(productId);
    // If P1 was reported and a new purchase has meanwhile put P2 in its place, P2 must stay.
    if (isOver && entry && entry->PaymentId == payment.PaymentId) book_.Remove(productId);
}
