#pragma once

#include <string>
#include <vector>

#include "shop/PurchaseSubSystem.h"
#include "support/Videos.h"

// A store where everything costs 1.99, and purchases end when a test says so.
class Store : public Instead<PurchaseSubSystem> {
public:
    bool HasStore() override { return true; }
    std::string GetLocalizedPriceString(const std::string&, bool) override { return "$1.99"; }
    void PurchaseItem(const std::string& product, Callback<bool, const std::string&> callback,
                      bool) override {
        asked.push_back(product);
        answer = std::move(callback);
    }

    std::vector<std::string> asked;
    Callback<bool, const std::string&> answer;
};
