#pragma once

#include <string>

#include "engine/data/OrderedMap.h"

// How far a payment is, as this device knows it. The server counts otherwise.
enum class PaymentStatus {
    PREPARED,         // The server expects it.
    BEFORE_VERIFIED,  // The player has paid, and the server is asked whether that is so.
    VERIFIED,         // The player did pay, and has his goods.
    VERIFYFAILED,     // The server says no.
    FULFILLED
};

// A purchase between the first request and the last answer.
struct UnfulfilledPayment {
    std::string PaymentId;  // The server's.
    std::string ProductId;
    std::string TransactionId;  // The store's.
    int Status = int(PaymentStatus::PREPARED);
    std::string Receipt;
    std::string UserData;  // What comes with the product: a Delivery.
    bool pending = false;  // The store has delivered it when nobody was waiting.
    FIELDS(UnfulfilledPayment, PaymentId, ProductId, TransactionId, Status, Receipt, UserData, pending)

    bool Is(PaymentStatus status) const { return Status == int(status); }
};

// The payments that aren't finished, one for each product at most. It outlives a killed game. Receipts are as
// good as money, so it is stored enciphered, and the log hears of no more than their length.
class PaymentBook {
public:
    static constexpr const char* UNFULFILLED_PAYMENTS_KEY = "unfulfilled_payments";

    // Adds what is stored to what is there. A book that can't be read changes nothing.
    void LoadUnfulfilledPayments();
    // After every change.
    void SaveUnfulfilledPayments() const;

    // None when there is none; good until the next Put or Remove.
    UnfulfilledPayment* Find(const std::string& productId);
    const UnfulfilledPayment* Find(const std::string& productId) const;
    // Both save.
    UnfulfilledPayment& Put(UnfulfilledPayment payment);
    void Remove(const std::string& productId);

    const OrderedMap<UnfulfilledPayment>& All() const { return payments_; }

    // ---- Spare: the game does without these ----

    // Its number at the server, and what comes with the product; empty without an entry.
    std::string GetPaymentId(const std::string& productId) const;
    std::string GetUserData(const std::string& productId) const;

private:
    OrderedMap<UnfulfilledPayment> payments_;
};
