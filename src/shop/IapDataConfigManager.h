#pragma once

#include <string>

#include "engine/system/Pending.h"
#include "framework/Singleton.h"

// Something that is sold for money.
struct PurchaseItemJson {
    std::string product_id;  // Its name in the store.
};

// The shop's tables: products, their contents, offers.
class IapDataConfigManager : public Singleton<IapDataConfigManager> {
public:
    void InitConfigs() { Pending("IapDataConfigManager::InitConfigs"); }
    // None when there is no such thing.
    const PurchaseItemJson* GetPurchaseItem(int id) const {
        return Pending("IapDataConfigManager::GetPurchaseItem", nullptr);
    }

private:
    friend class Singleton<IapDataConfigManager>;
};
