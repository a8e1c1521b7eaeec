#pragma once

#include <string>

struct StoreProduct;

// What a price in dollars is about in the player's own currency. The store tells which that is; until then it
// is the dollar.
class IAPUtils {
public:
    // Another amount, written as the store writes this price: "4,99 €" and 8.32 make "8,32 €".
    static std::string WriteLike(const std::string& price, double amount);
    // Takes the currency from the store's first product.
    static void LearnCurrency(const StoreProduct& product);

    // How much of a currency one dollar is; 0 for an unknown one.
    static double RateOf(const std::string& currency);

    inline static std::string DeviceCurrencyCode = "USD", DeviceCurrencySymbol = "US$";
    inline static bool Has_Inited = false;

    // ---- Spare: the game does without these ----

    static double GetLocalizedPrice(double priceInUSD);
    static std::string GetLocalizedPriceString(double priceInUSD);  // "€3.74"
};
