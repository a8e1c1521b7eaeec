/*
 * Shows prices made from the configured dollars and holds a purchase open until the test calls
 * answer. PurchaseItem notes the product and puts the rest of the purchase into that function, so
 * a further purchase replaces an answer that wasn't given yet.
 */
#pragma once

#include <fmt/format.h>

#include <cmath>
#include <string>
#include <vector>

#include "shop/IapDataConfigManager.h"
#include "shop/PurchaseSubSystem.h"
#include "storage/resources/UserData.h"
#include "support/Global.h"

// A store that shows its prices in one of three currencies, and where purchases end when a test says so.
class Store : public Global<PurchaseSubSystem> {
public:
    bool HasStore() override { return true; }
    std::string GetLocalizePrice(const std::string& product) override {
        return GetLocalizedPriceString(product, 0);
    }
    std::string GetLocalizedPriceString(const std::string& product, int reverse_discount) override {
        // Works back from a discounted price to the full one: 199 cents at 20 percent off give
        // 19900 / 80 = 248, the fraction cut off. The discount has to stay below 100.
        const long cents = CentsOf(product) * 100 / (100 - reverse_discount);
        if (currency == "yen") return fmt::format("¥{}", cents * 3 / 2);
        if (currency == "euros") return fmt::format("{},{:02} €", cents / 100, cents % 100);
        return fmt::format("${}.{:02}", cents / 100, cents % 100);
    }
    void PurchaseItem(const std::string& product, Callback<bool, const std::string&> callback,
                      const Delivery& delivery) override {
        asked.push_back(product);
        // Captured by value, as the answer comes after this call has returned. What is delivered
        // goes by the name given to the answer, which for a paid one has to be in the
        // configuration.
        answer = [=](bool isPaid, const std::string& name) {
            const auto* item = IapDataConfigManager::Instance().GetPurchaseItem(name);
            if (!isPaid) return callback(false, name);
            // The captured delivery is const inside the lambda, so a copy does the giving.
            Delivery brought = delivery;
            brought.Give(*item);
            brought.Show(*item, [=] { callback(true, name); });
        };
    }

    std::string currency = "dollars";
    std::vector<std::string> asked;
    Callback<bool, const std::string&> answer;

private:
    static long CentsOf(const std::string& product) {
        const auto* item = IapDataConfigManager::Instance().GetPurchaseItem(product);
        // Rounded, because a price like 19.99 times 100 can end just below 1999 and would lose a
        // cent. An unknown product costs 199 cents.
        return std::lround(item ? item->priceInUSD * 100 : 199);
    }
};
