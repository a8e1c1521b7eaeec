/*
 * Reads single fields of an entry through the const Find and returns copies, which outlive later
 * changes to the book.
 */
#include "shop/iap/PaymentBook.h"

std::string PaymentBook::GetPaymentId(const std::string& productId) const {
    const UnfulfilledPayment* payment = Find(productId);
    return payment ? payment->PaymentId : "";
}
std::string PaymentBook::GetUserData(const std::string& productId) const {
    const UnfulfilledPayment* payment = Find(productId);
    return payment ? payment->UserData : "";
}
