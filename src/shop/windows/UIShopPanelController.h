#pragma once

#include <memory>
#include <string>

#include "ui/HomeWindow.h"

class UINumberText;
struct ShopDataJson;

// The stall that sells diamonds. Whoever has a coupon sees what his next pack brings with it, and what it
// would bring without.
class UIShopPanelController : public HomeWindow {
public:
    ~UIShopPanelController() override;

    // Runs when the player leaves, and hears whether he has bought something.
    Callback<bool> CloseHandler;

private:
    void PrivateAwake() override;
    void OnOpenWindow(const Args& objs) override;
    void OnCloseWindow(bool destroy) override;

    void ShowPacks();
    void ShowPack(SceneObject& card, const ShopDataJson& row);
    void OnShopItemClicked(const Ref<SceneObject>& card, const std::string& product);
    void OnPurchaseEnd(const Ref<SceneObject>& card, bool suc, const std::string& pid);
    void CountDiamonds();
    void FlyDiamonds(const SceneObject& card);
    Routine KeepCouponUpToDate();
    void UpdateCoupon();

    std::unique_ptr<UINumberText> m_DiamondText_;
    bool sellsWithCoupon_ = false;  // The cards keep what they promise, even if the coupon ends meanwhile.
    bool HasBoughtProduct_ = false;
};
