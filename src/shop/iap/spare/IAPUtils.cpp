/*
 * Turns a dollar price into text for the player: converts it by RateOf, rounds to two decimals,
 * groups the thousands and puts the symbol in front.
 */
#include "shop/iap/IAPUtils.h"

#include <fmt/format.h>

#include "util/DebugUtil.h"

double IAPUtils::GetLocalizedPrice(double priceInUSD) {
    if (const double rate = RateOf(DeviceCurrencyCode); rate > 0) return rate * priceInUSD;
    DebugUtil::LogWarning("当前货币不存在于兑换表: currency : {0}, it has no rate of exchange",
                          DeviceCurrencyCode);
    return priceInUSD;
}

// "12,345.60"
static std::string Grouped(double number) {
    std::string text = fmt::format("{:.2f}", number);
    // From right to left, so a new comma never shifts the places still to come.
    for (int at = int(text.size()) - 6; at > 0; at -= 3) text.insert(std::size_t(at), ",");
    return text;
}

std::string IAPUtils::GetLocalizedPriceString(double priceInUSD) {
    const std::string price = DeviceCurrencySymbol + Grouped(GetLocalizedPrice(priceInUSD));
    DebugUtil::Log("货币转换: 当前国家{0}", DeviceCurrencyCode);
    DebugUtil::Log("货币转换: 转换后价格{0}", price);
    return price;
}
