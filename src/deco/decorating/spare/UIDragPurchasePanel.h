#pragma once

#include "deco/decorating/UINodePurcharsePanel.h"

// The other way to buy a place: its furniture waits towards the middle of the screen, and the player drags it
// into the circle. Let go anywhere else, it returns.
class UIDragPurchasePanel : public UINodePurcharsePanel {
public:
    explicit UIDragPurchasePanel(SceneObject* root);

    void Open(const RoomNode& node, Callback<> buy) override;
    void SetOffset() override;

private:
    SceneObject* WhereCoinsGo() const override;
    void OnEndDrag(bool isInCircle);
    void ShowFurniture(bool isShown);
};
