/*
 * Logs a spend as given, then stores it in the event with negative amounts raised to 0.
 */
#include "core/events/SDKEvents.h"

#include <algorithm>

#include "util/DebugUtil.h"

AdsOnCurrencySpend& AdsOnCurrencySpend::Data(std::string currency, int spent) {
    DebugUtil::Log("AdsOnCurrencySpend : {0} {1}", currency, spent);
    name = std::move(currency);
    cut = std::max(spent, 0);
    return *this;
}
