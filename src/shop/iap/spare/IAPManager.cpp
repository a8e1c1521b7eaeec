/*
 * Answers questions about owned products and subscriptions by a lookup at each call; without an
 * available subscription the remaining time is 0 and IsSubscribed is false.
 */
#include "shop/iap/IAPManager.h"

#include <fmt/format.h>

std::string IAPManager::GetOwnedProductsFormatString() const {
    std::string text;
    for (const auto& [id, type] : GetOwnedProducts()) text += fmt::format("{} : {}\n", id, NameOf(type));
    return text;
}

double IAPManager::GetRemainingTime(const std::string& productId) const {
    const auto info = GetAvailableSubscriptionInfo(productId);
    return info ? info->remainingTime : 0;
}

bool IAPManager::IsSubscribed(const std::string& productId) const {
    return GetAvailableSubscriptionInfo(productId).has_value();
}
