#pragma once

#include <string>
#include <vector>

#include "shop/IapDataConfigManager.h"
#include "shop/PurchaseSubSystem.h"
#include "support/Videos.h"

// A store where everything costs 1.99, and purchases end when a test says so.
class Store : public Instead<PurchaseSubSystem> {
public:
    bool HasStore() override { return true; }
    std::string GetLocalizePrice(const std::string&) override { return "$1.99"; }
    void PurchaseItem(const std::string& product, Callback<bool, const std::string&> callback,
                      const Delivery& delivery) override {
        asked.push_back(product);
        answer = [=](bool isPaid, const std::string& name) {
            const auto* item = IapDataConfigManager::Instance().GetPurchaseItem(name);
            if (!isPaid) return callback(false, name);
            delivery.Give(*item);
            delivery.Show(*item, [=] { callback(true, name); });
        };
    }

    std::vector<std::string> asked;
    Callback<bool, const std::string&> answer;
};
