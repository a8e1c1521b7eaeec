#pragma once

#include "deco/furnitureshop/FurnitureShop.h"
#include "ui/UIWindow.h"

// Shows the player what he has bought, and leads him back. All of it is his already.
class UIFurnitureGetRewardController : public UIWindowController {
public:
    // Calls back when the player has seen it, or at once when there is no window.
    static void Show(const FurnitureSale& sale, Callback<> closed);

private:
    void PrivateAwake() override;
    void OnAppearAnimFinished() override { Start(ShowExtras()); }
    Routine ShowExtras();
    void Leave();

    FurnitureSale sale_;
    Callback<> closed_;
    bool canClick_ = false;
};
