#pragma once

#include <string>

#include "engine/system/Pending.h"
#include "framework/SubSystem.h"

// Buys products in the store and hands over what was paid for.
class PurchaseSubSystem : public GlobalSystem<PurchaseSubSystem> {
public:
    void Init() { Pending("PurchaseSubSystem::Init"); }
    void OpenShopPanel() { Pending("PurchaseSubSystem::OpenShopPanel"); }
    bool CanRestorePurchase() { return Pending("PurchaseSubSystem::CanRestorePurchase", false); }
    void RestorePurchaseItems() { Pending("PurchaseSubSystem::RestorePurchaseItems"); }

    // ---- Coupons, and the membership card ----

    // Whether he has one, and when the next one ends: "--:--" for none.
    bool HasShopCoupon() { return Pending("PurchaseSubSystem::HasShopCoupon", false); }
    std::string GetShopCouponMinExpireTime() {
        return Pending("PurchaseSubSystem::GetShopCouponMinExpireTime", std::string("--:--"));
    }
    // Whether the home should say that one ends soon; that is asked for once in a while.
    bool ShouldShowLobbyCouponNearExpired() {
        return Pending("PurchaseSubSystem::ShouldShowLobbyCouponNearExpired", false);
    }
    // Takes back what an expired card gave.
    void CheckMasterCard() { Pending("PurchaseSubSystem::CheckMasterCard"); }
    // Whether there are cards, with a button at home; and whether he has one.
    bool HasMasterCard() { return Pending("PurchaseSubSystem::HasMasterCard", false); }
    bool IsMasterCardUser() { return Pending("PurchaseSubSystem::IsMasterCardUser", false); }
    // How long his card still lasts; empty unless it ends soon.
    std::string GetMasterCardExpireTip() {
        return Pending("PurchaseSubSystem::GetMasterCardExpireTip", std::string());
    }
};
