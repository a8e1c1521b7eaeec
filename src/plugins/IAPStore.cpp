/*
 * Finds the names of store failures by the enum's value, so names and enumerators must keep the
 * same order.
 */
#include "plugins/IAPStore.h"

std::string_view NameOf(StoreFailureReason reason) { return StoreFailureReasonNames[int(reason)]; }

std::string_view NameOf(StoreInitFailure reason) {
    constexpr std::string_view names[] = {"PurchasingUnavailable", "NoProductsAvailable", "AppNotKnown"};
    return names[int(reason)];
}
