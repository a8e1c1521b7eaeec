/*
 * Names product types from a table that begins at -1.
 */
#include "plugins/IAPStore.h"

std::string_view NameOf(EProductType type) {
    constexpr std::string_view names[] = {"UNKNOWN", "CONSUMABLE", "NONCONSUMABLE", "SUBSCRIPTION"};
    return names[int(type) + 1];
}
