#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <vector>

#include "engine/objects/Callback.h"
#include "framework/SubSystem.h"
#include "shop/Delivery.h"
#include "ui/popups/WaitingHold.h"

struct UnfulfilledPayment;
enum class StoreFailureReason;

// Buys products in the store and hands over what was paid for. What the windows of a level ask can be
// answered by another subsystem in its place: virtual.
class PurchaseSubSystem : public GlobalSystem<PurchaseSubSystem> {
public:
    // The tables have been read: the store hears what is sold.
    void Init();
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
    virtual std::string GetLocalizePrice(const std::string& product);
    // What it cost before a discount of so many per cent.
    virtual std::string GetLocalizedPriceString(const std::string& product, int reverse_discount);
    // Whether the player has ever paid for it, and for anything.
    bool HasBoughtProduct(const std::string& product) const;
    // Whether it is bought once, and the store has it for the player already: another device has bought it.
    bool HoldsForGood(const ::PurchaseItem& item) const;
    bool IsPlayerPaid() const;
    // Hands over what was paid for when the game ended too early.
    void CheckUnfulfilledPayments();
    // Shows something that has come that way, and that the player hasn't seen. False when there is nothing.
    bool ShowRecovered(Callback<> seen);
    // Whether something is sold for good; then it comes back on a new device. Without `isAsked` an empty
    // answer isn't shown: nobody had a question.
    bool CanRestorePurchase();
    void RestorePurchaseItems(bool isAsked = true, Callback<const std::vector<std::string>&> restored = {});

    // ---- For the IAPManager ----

    bool IsSold(const std::string& product) const;
    int CentsOf(const std::string& product) const;
    Delivery DeliveryOf(const std::string& product) const;
    // Whether the player has got what he has paid for with this transaction of the store's.
    bool HasRecord(const std::string& transaction) const;
    // Gives all that a payment brings, and writes the record. What came with the product is left to be shown.
    Delivery Give(const UnfulfilledPayment& payment);
    // Nobody waits for what has just been given.
    void ShowLater(const std::string& product, const Delivery& delivery);

    // ---- PurchaseSubSystem.Card.cpp: coupons, and the membership card ----

    // A coupon makes the next purchase in the diamond shop bring more, and ends after some time. Those that
    // have ended count until UpdateShopCoupon.
    void AddShopCoupon(int count, int seconds);
    void UpdateShopCoupon();
    void CostShopCoupon();  // The one that ends first.
    bool HasShopCoupon() const { return ShopCouponCount() > 0; }
    int ShopCouponCount() const;
    // When the next one ends, by GetUTCTime; and what is left until then: "--:--" for none.
    std::int64_t GetMinShopCouponTime() const;
    std::string GetShopCouponMinExpireTime() const;
    // Whether the shop should say that one ends soon; and the home, which does so once in a while.
    bool IsShopCouponNearExpired() const;
    bool ShouldShowLobbyCouponNearExpired();

    // Whether there are cards, whether the player can buy one, and whether the home leads to them.
    bool HasMasterCard() const;
    virtual bool IsMasterCardOpen() { return HasStore() && HasMasterCard(); }
    bool IsGlobalShowMasterCardAtLobby() const;
    // Whether the player's card runs. It takes all advertising away.
    virtual bool IsMasterCardUser();
    // Whether advertising stays away without a card, too.
    bool IsFreeOfAdsForGood() const;
    // Makes the player's card last longer, or gives him one, with its coupons.
    void GiveMasterCard(int days, int coupon_count, int coupon_time);
    void ExtendMasterCardTime(int days);
    // A video for the card was watched. The last one of several brings a day.
    void CountMasterCardVideo();
    // Takes back what an expired card gave.
    void CheckMasterCard();
    // The first card of each length costs less.
    bool HasBought7DaysMasterCard() const;
    bool HasBought30DaysMasterCard() const;
    // What is left of it: "2D", "05h07m", "12:34"; and in days, the last one included.
    std::string GetMasterCardCountDownTimeString();
    int GetMasterCardExpireTimeByDay();
    // Whether it ends soon; and whether the home may say so now, which it does once in a while.
    bool ShowMasterCardExpireTip();
    bool IsInMasterCardExpireTipCD();
    // Whether the card still brings coins for a win today, and the coins: the wins that were left before.
    virtual bool ShouldGiveMasterCardCoin();
    virtual int GiveMasterCardLevelCoin();

private:
    void OnPurchased(bool isPaid, const std::string& product, const Delivery& delivery,
                     StoreFailureReason reason, const Callback<bool, const std::string&>& callback);
    void OnRestored(const std::vector<std::string>& products, bool isComplete, bool isAsked);
    void RestoreFreedomFromAds();

    // What the player has got while nobody waited for it, and hasn't seen yet.
    struct Gain {
        std::string product;
        Delivery delivery;
    };
    std::deque<Gain> unseen_;
    WaitingHold waiting_;  // The player has asked for something, and sees that it is under way.
};
