#pragma once

#include "deco/furnitureshop/FurnitureShop.h"
#include "ui/UIWindow.h"

// A place of the burrow that the shop sells as well: the player can buy it, or look for it in his eggs.
class UIFurnitureShopBuyPopupController : public UIWindowController {
public:
    static void Show(const FurnitureSale& sale);

private:
    void PrivateAwake() override;
    static void RefreshShop();
    static void GoToEggs();

    FurnitureSale sale_;
};
