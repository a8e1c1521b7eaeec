#pragma once

#include "deco/furnitureshop/FurnitureShop.h"
#include "ui/HomeWindow.h"

// Shows the player what he has bought, and leads him back: to the shop, or to the bubble of his new place.
// All of it is his already.
class UIFurnitureGetRewardController : public HomeWindow {
public:
    // Calls back when the player has seen it, or at once when there is no window.
    static void Show(const FurnitureSale& sale, Callback<> closed);

private:
    bool NeedsRoom() const override { return false; }
    void PrivateAwake() override;
    void OnAppearAnimFinished() override { Start(ShowExtras()); }
    void SayWhere() const;
    Routine ShowExtras();
    void Leave();

    FurnitureSale sale_;
    Callback<> closed_;
    bool canClick_ = false;
};
