/*
 * Keeps the unfinished payments in memory by product id and mirrors them to local storage.
 * LoadUnfulfilledPayments merges the stored book in; Put and Remove change the map and write the
 * whole of it back at once. An entry changed through the pointer from Find reaches storage only
 * with the next SaveUnfulfilledPayments.
 */
#include "shop/iap/PaymentBook.h"

#include <exception>

#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "util/DebugUtil.h"
#include "util/Utils.h"

// What is wrong with the text stays in it: the reason would quote from it.
void PaymentBook::LoadUnfulfilledPayments() {
    if (!Preferences::Has(UNFULFILLED_PAYMENTS_KEY)) return;
    try {
        const std::string text = Utils::ReadFromLocal(UNFULFILLED_PAYMENTS_KEY, "");
        if (text.empty()) return;
        // The whole text is parsed before the first entry is taken over, so a damaged one can't
        // leave half a book. A stored entry replaces one with the same id.
        for (const auto& [id, payment] : Json::Read<OrderedMap<UnfulfilledPayment>>(text))
            payments_[id] = payment;
        DebugUtil::Log("IAPManager: LoadUnfulfilledPayments : {0}", payments_.size());
    } catch (const std::exception&) {
        DebugUtil::LogError("IAPManager: the book of unfinished payments is damaged");
    }
}

void PaymentBook::SaveUnfulfilledPayments() const {
    Utils::SaveToLocal(UNFULFILLED_PAYMENTS_KEY, Json::Write(payments_));
    for (const auto& [id, payment] : payments_)
        DebugUtil::Log("IAPManager: SaveUnfulfilledPayments : {0}, status {1}, a receipt of {2} letters", id,
                       payment.Status, payment.Receipt.size());
}

UnfulfilledPayment* PaymentBook::Find(const std::string& productId) {
    auto found = payments_.find(productId);
    return found == payments_.end() ? nullptr : &found.value();
}

const UnfulfilledPayment* PaymentBook::Find(const std::string& productId) const {
    const auto found = payments_.find(productId);
    return found == payments_.end() ? nullptr : &found->second;
}

UnfulfilledPayment& PaymentBook::Put(UnfulfilledPayment payment) {
    // The key is read here, before the move below may empty the payment.
    UnfulfilledPayment& place = payments_[payment.ProductId];
    place = std::move(payment);
    SaveUnfulfilledPayments();
    return place;
}

void PaymentBook::Remove(const std::string& productId) {
    payments_.erase(productId);
    SaveUnfulfilledPayments();
}
