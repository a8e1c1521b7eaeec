/*
 * Offers a piece of furniture in two ways: to buy it, or to look for it in the eggs. Show fills
 * the window from a sale and keeps a copy of it for the buy button. After a purchase the popup
 * closes and the shop is drawn anew; the way to the eggs closes the popup, then the shop, and then
 * opens the window of the event.
 */
#include "activity/easter/UIFurnitureShopBuyPopupController.h"

#include "activity/ActivitySubSystem.h"
#include "activity/easter/ActivityEaster2022.h"
#include "deco/furnitureshop/UIFurnitureShopPanelController.h"
#include "ui/UIManager.h"

namespace {

REGISTER_WINDOW(UIFurnitureShopBuyPopupController);

}  // namespace

void UIFurnitureShopBuyPopupController::Show(const FurnitureSale& sale) {
    auto* window = UIManager::Instance().OpenActivityWindow<UIFurnitureShopBuyPopupController>(
        "Easter/UIFurnitureShopBuyPopup");
    if (!window) return;
    window->sale_ = sale;
    sale.ShowOn(*window->GetItem("Root"));
    window->SetText("Root/IconGroup/ButtonBuy/Text", sale.Price());
}

void UIFurnitureShopBuyPopupController::PrivateAwake() {
    for (const char* button : {"", "Root/ButtonClose"})
        BindWayOut(button, Bound(this, [this] { CloseWindowWithinUIMgr(true); }), false);
    BindEvent("Root/IconGroup/ButtonBuy", Bound(this, [this] {
                  FurnitureShop::Buy(sale_,
                                     Bound(this, [this] { CloseWindowWithinUIMgr(true, RefreshShop); }));
              }));
    BindEvent("Root/BottomGroup/ButtonGo", Bound(this, [this] { CloseWindowWithinUIMgr(true, GoToEggs); }));
}

void UIFurnitureShopBuyPopupController::RefreshShop() {
    if (auto* shop = UIFurnitureShopPanelController::Instance()) shop->Refresh();
}

void UIFurnitureShopBuyPopupController::GoToEggs() {
    // The event is looked up only when the shop has closed, as it may be over by then.
    const auto open = [] {
        if (auto* event = ActivitySubSystem::Instance().GetActivity<ActivityEaster2022>())
            event->OnClickEgg();
    };
    if (auto* shop = UIFurnitureShopPanelController::Instance()) shop->ClosePanel(open);
}
