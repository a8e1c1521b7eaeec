#pragma once

#include "ui/HomeWindow.h"

class Room;
struct FurnitureSale;
struct FurnitureShopItem;
struct ResData;

// The places that the room on screen sells: what the player lacks with its price, and what he has beside it.
// While such a room is that of an event, the event says first how the place can be won.
class UIFurnitureShopPanelController : public HomeWindow {
public:
    // The shop while it is open, or none.
    static UIFurnitureShopPanelController* Instance();
    void Refresh();
    // Closes it for what the player wants to see next.
    void ClosePanel(Callback<> next) { CloseWindowWithinUIMgr(true, std::move(next)); }

private:
    void PrivateAwake() override;
    void OnOpenWindow(const Args& objs) override;
    static void ShowObtained(SceneObject& group, const Room& room, const FurnitureShopItem& place);
    void ShowOffer(SceneObject& group, const Room& room, const FurnitureShopItem& place);
};
