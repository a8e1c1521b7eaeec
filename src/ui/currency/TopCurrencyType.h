#pragma once

// The slots of the currency bar, and sets of them.
enum class TopCurrencyType {
    None = 0,
    Energy = 1,
    Coin = 2,
    Diamond = 4,
    Item = 8,            // The place that everything else flies to.
    ChristmasBell = 16,  // The currency of an event.
    All = -1
};

constexpr TopCurrencyType operator|(TopCurrencyType a, TopCurrencyType b) {
    return TopCurrencyType(int(a) | int(b));
}
constexpr TopCurrencyType operator-(TopCurrencyType a, TopCurrencyType b) {
    return TopCurrencyType(int(a) & ~int(b));
}
// Whether all of `some` are in `all`.
constexpr bool Holds(TopCurrencyType all, TopCurrencyType some) {
    return (int(all) & int(some)) == int(some);
}
