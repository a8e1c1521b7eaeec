#pragma once

#include <string>

#include "engine/objects/Callback.h"
#include "engine/system/Pending.h"
#include "framework/SubSystem.h"
#include "shop/Delivery.h"

// Buys products in the store and hands over what was paid for. What the windows of a level ask can be
// answered by another subsystem in its place: virtual.
class PurchaseSubSystem : public GlobalSystem<PurchaseSubSystem> {
public:
    void Init() { Pending("PurchaseSubSystem::Init"); }
    // Whether anything can be bought for money here. The answer stays the same as long as the game runs, so
    // it doesn't tell whether the network is there now.
    virtual bool HasStore();
    // Shows where there are diamonds; `closed` runs when the player comes back, and hears whether he has
    // bought some.
    virtual void OpenShopPanel(Callback<bool> closed = {});
    // Buys a product. What it brings is the player's, and shown to him, by the time the callback hears that
    // it was paid; that comes once, with the product's name.
    virtual void PurchaseItem(const std::string& product, Callback<bool, const std::string&> callback,
                              const Delivery& delivery = {});
    // What a button says that buys it, in the player's currency.
    virtual std::string GetLocalizePrice(const std::string& product) {
        return Pending("PurchaseSubSystem::GetLocalizePrice", std::string());
    }
    // What it cost before a discount of so many per cent.
    virtual std::string GetLocalizedPriceString(const std::string& product, int reverse_discount) {
        return Pending("PurchaseSubSystem::GetLocalizedPriceString", std::string());
    }
    // Whether the player has ever paid for it, and for anything.
    bool HasBoughtProduct(const std::string& product) const;
    bool IsPlayerPaid() const;
    // Hands over what was paid for when the game ended too early.
    void CheckUnfulfilledPayments() { Pending("PurchaseSubSystem::CheckUnfulfilledPayments"); }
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
    virtual bool IsMasterCardUser() { return Pending("PurchaseSubSystem::IsMasterCardUser", false); }
    // Whether he can buy one.
    virtual bool IsMasterCardOpen() {
        return HasStore() && Pending("PurchaseSubSystem::IsMasterCardOpen", false);
    }
    // Whether his card still brings coins for a win today, and the coins: the wins that were left before.
    virtual bool ShouldGiveMasterCardCoin() {
        return Pending("PurchaseSubSystem::ShouldGiveMasterCardCoin", false);
    }
    virtual int GiveMasterCardLevelCoin() { return Pending("PurchaseSubSystem::GiveMasterCardLevelCoin", 0); }
    // How long his card still lasts; empty unless it ends soon.
    std::string GetMasterCardExpireTip() {
        return Pending("PurchaseSubSystem::GetMasterCardExpireTip", std::string());
    }
};
