#pragma once

#include "engine/system/Pending.h"
#include "framework/SubSystem.h"

// Buys products in the store and hands over what was paid for.
class PurchaseSubSystem : public GlobalSystem<PurchaseSubSystem> {
public:
    void Init() { Pending("PurchaseSubSystem::Init"); }
    void OpenShopPanel() { Pending("PurchaseSubSystem::OpenShopPanel"); }
};
