/*
 * Lists the furniture that the current room sells, split into offers and places already obtained.
 * Refresh builds both groups from nothing, on opening and again after each purchase, so a place
 * moves from one group to the other as soon as it is bought. An offer either starts a payment
 * through FurnitureShop or, when an activity supplies a function for it, hands the sale to that
 * function.
 */
#include "deco/furnitureshop/UIFurnitureShopPanelController.h"

#include "activity/ActivitySubSystem.h"
#include "assets/ResourcesManager.h"
#include "deco/furnitureshop/FurnitureShop.h"
#include "engine/ui/Image.h"
#include "home/rooms/PlaceName.h"
#include "home/rooms/RoomManager.h"
#include "shop/IapDataConfigManager.h"
#include "storage/StorageManager.h"
#include "storage/records/StorageMain.h"
#include "storage/resources/Reward.h"
#include "ui/UIManager.h"
#include "ui/UINameConst.h"
#include "ui/popups/UIUtils.h"
#include "util/CommonUtils.h"

namespace {

REGISTER_WINDOW(UIFurnitureShopPanelController);

constexpr const char* BigPath = "Prefabs/UI/Shop/ShopFurnitureBigItem";
constexpr const char* SmallPath = "Prefabs/UI/Shop/ShopFurnitureSmallItem";

}  // namespace

UIFurnitureShopPanelController* UIFurnitureShopPanelController::Instance() {
    return UIManager::Instance().GetOpenedWindowByPath<UIFurnitureShopPanelController>(
        UINameConst::UIFurnitureShop);
}

void UIFurnitureShopPanelController::PrivateAwake() { BindWayOut("Root/ButtonClose"); }

void UIFurnitureShopPanelController::OnOpenWindow(const Args&) { Refresh(); }

void UIFurnitureShopPanelController::Refresh() {
    const Room* room = RoomManager::Instance().CurrentInRoom();
    // Also reached after a purchase, when the player may be in no room or in one that sells
    // nothing; the window then closes itself.
    if (!room || !room->Data().HasFurnitureShop()) return CloseWindowWithinUIMgr(true);
    // Kept for each room by its resource id, and set anew by each Refresh, not only by the first.
    StorageManager::Instance().GetStorage<StorageMain>()->HomeData.RoomFurnitureShopPopupTime.Set(
        room->ResId(), CommonUtils::GetCurTime());
    SceneObject* content = GetItem("Root/UI/Scroll View/Viewport/Content");
    SceneObject* offers = GetItem("ShopFurnitureBigItemGroup", content);
    SceneObject* obtained = GetItem("ShopFurnitureSmallItemGroup", content);
    if (!offers || !obtained) return;
    // The cards of the last Refresh have to go first, or each place would be listed twice after a
    // purchase.
    for (SceneObject* group : {offers, obtained}) group->DestroyChildren();
    for (const auto& [place, isObtained] : room->GetFurnitureShopItems()) {
        if (isObtained)
            ShowObtained(*obtained, *room, *place);
        else
            ShowOffer(*offers, *room, *place);
    }
    // A group without cards is hidden whole. The same line brings it back when a later Refresh
    // fills it, as with the first place obtained.
    for (SceneObject* group : {offers, obtained}) group->SetActive(group->ChildCount() > 0);
}

void UIFurnitureShopPanelController::ShowObtained(SceneObject& group, const Room& room,
                                                  const FurnitureShopItem& place) {
    // The small card carries only the picture; it has no price and nothing to tap.
    const SceneObject* card = ResourcesManager::Instance().LoadTemplate(SmallPath, &group);
    if (card) UIUtils::ShowPicture(card->GetAt<Image>("Mask/Icon"), PlaceIn(room.Id(), place.node_id));
}

void UIFurnitureShopPanelController::ShowOffer(SceneObject& group, const Room& room,
                                               const FurnitureShopItem& place) {
    const SceneObject* card = ResourcesManager::Instance().LoadTemplate(BigPath, &group);
    const PurchaseItem* product = IapDataConfigManager::Instance().GetPurchaseItem(place.purchase_item);
    if (!card || !product) return;
    // Here the sale needs the store's own product id, as Price and Buy ask the store with it. The
    // place's purchase_item only leads to the product in our tables.
    const FurnitureSale sale{room.Id(), place.node_id, place.bonus, product->product_id};
    sale.ShowOn(*card);
    SetText("Name", PlaceName(place.node_id), card);

    // The function is empty when no activity has a say in this room. It decides which of the two
    // buttons is seen, so there is exactly one way to the place.
    const auto get = ActivitySubSystem::Instance().GetCurRoomFurnitureShopBuyFunc();
    CommonUtils::SetVisible(GetItem("ButtonGroup/ButtonGet", card), bool(get));
    CommonUtils::SetVisible(GetItem("ButtonGroup/ButtonBuy", card), !get);
    // Returns before price and payment are bound, so an activity's place can't be paid for by this
    // card. Function and sale are copied into the handler, as both locals are gone when the player
    // taps.
    if (get)
        return void(BindEvent(
            "ButtonGroup/ButtonGet", [get, sale] { get(sale); }, card));
    SetText("ButtonGroup/ButtonBuy/Text", sale.Price(), card);
    BindEvent("ButtonGroup/ButtonBuy",
              Bound(this,
                    [this, sale] {
                        // The payment may end after the window has closed, so the callback is
                        // bound to the window like the tap itself. Refresh replaces all cards,
                        // this one included, which is why the handler keeps its own copy of the
                        // sale and no pointer to the card.
                        FurnitureShop::Buy(sale, Bound(this, &UIFurnitureShopPanelController::Refresh));
                    }),
              card);
}
